/*
 * Runs work on two players under locks and holds the SQL for what is between them. A friendship or
 * a request is two mirrored rows, one for each side, which Set writes and Part deletes together; a
 * block stands on one side alone. The kinds are read once, before the work, and don't follow what
 * it writes.
 */
#include "Server/Friends/Pair.h"

namespace quenrel::server {

void Pair::With(const Call& call, const std::string& otherUid, const Refusal& nobody,
                const std::function<void(const Pair&)>& work) {
    IDatabase& database = call.database;
    const PlayerId me = call.me.id;
    const std::optional<PlayerId> other = database.Number("SELECT id FROM players WHERE uid = $1", {otherUid});
    if (!other) throw nobody;
    InTransaction(database, [&] {
        // Writing a row locks it. Always in one order, so that two servers never wait for each other.
        for (const PlayerId id : {std::min(me, *other), std::max(me, *other)}) {
            // Players 7 and 3 are locked as 3, then 7, whichever of them calls.
            database.Run("UPDATE players SET seen = seen WHERE id = $1", {id});
        }
        // Read only after both locks, or another server could change the kinds while this one
        // waits.
        constexpr Sql kKind = "SELECT kind FROM links WHERE player = $1 AND other = $2";
        work({call, me, *other, database.Number(kKind, {me, *other}), database.Number(kKind, {*other, me})});
    });
}

void Pair::Set(Link::Kind toMe, Link::Kind toOther) const {
    // Overwrites whatever row is there, even a block, so callers must rule that out first.
    // Accepting a request replaces its `since` with the time of the friendship.
    call.database.Run(R"(INSERT INTO links (player, other, kind, since) VALUES ($1, $2, $3, $5), ($2, $1, $4, $5)
                         ON CONFLICT (player, other) DO UPDATE SET kind = excluded.kind, since = excluded.since)",
                      {me, other, toMe, toOther, call.Seconds()});
}

void Pair::Part() const {
    for (const auto& [one, two] : {std::pair(me, other), std::pair(other, me)}) {
        call.database.Run("DELETE FROM links WHERE player = $1 AND other = $2 AND kind <> $3",
                          {one, two, Link::Blocked});
        call.database.Run("DELETE FROM invitations WHERE receiver = $1 AND sender = $2", {one, two});
    }
}

int64_t Pair::Count(PlayerId player, Link::Kind kind) const {
    return *call.database.Number("SELECT COUNT(*) FROM links WHERE player = $1 AND kind = $2", {player, kind});
}

}  // namespace quenrel::server
