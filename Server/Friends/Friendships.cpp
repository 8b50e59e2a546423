/*
 * Changes how the caller and one other player are linked. Calls that need both sides go through
 * WithOther into Pair::With, which locks the two rows and hands over how the players stand. The
 * checks then run on that state, and they refuse before any link is written, so a refusal leaves
 * the links as they were. Unblock needs no pair, as it removes a single row of the caller's own.
 */
#include "Server/Friends/Friendships.h"

#include "Server/Friends/Pair.h"

namespace quenrel::server {

namespace {

constexpr int kMostFriends = 200, kMostSentRequests = 100, kMostBlocks = 200;

void WithOther(const Call& call, const std::function<void(const Pair&)>& work) {
    Pair::With(call, call.data.Text("otherUid"), {Refused::NotFound, "there is no such player"}, work);
}

// An empty `mine` is unequal to any kind, so having no link is refused as well.
void Expect(const Pair& pair, Link::Kind kind) {
    if (pair.mine != kind) throw Refusal{Refused::NotFound, "there is no such request or friend"};
}

void ExpectAnother(const Pair& pair) {
    if (pair.other == pair.me) throw Refusal{Refused::InvalidArgument, "that is you"};
}

void ExpectRoomForFriend(const Pair& pair, PlayerId player) {
    if (pair.Count(player, Link::Friend) >= kMostFriends) throw Refusal{Refused::ResourceExhausted, "too many friends"};
}

void Befriend(const Pair& pair) {
    // Both are counted before Set writes: a player with 199 friends gets the 200th, and if either
    // has 200 nothing changes. The locks of Pair::With keep the counts true until then.
    for (const PlayerId player : {pair.me, pair.other}) ExpectRoomForFriend(pair, player);
    pair.Set(Link::Friend, Link::Friend);
}

void End(const Call& call, Link::Kind kind) {
    WithOther(call, [&](const Pair& pair) {
        Expect(pair, kind);
        pair.Part();
    });
}

}  // namespace

void SendRequest(const Call& call) {
    call.Spend(call.limits.requests);
    WithOther(call, [](const Pair& pair) {
        ExpectAnother(pair);
        if (pair.mine == Link::Blocked || pair.theirs == Link::Blocked) {
            throw Refusal{Refused::FailedPrecondition, "this player can't be asked"};
        }
        if (pair.mine == Link::Friend) throw Refusal{Refused::AlreadyExists, "already friends"};  // the game reads this
        if (pair.mine == Link::Outgoing) throw Refusal{Refused::AlreadyExists, "the request was sent before"};
        // Each has now asked the other, which is as good as accepting.
        if (pair.mine == Link::Incoming) return Befriend(pair);
        ExpectRoomForFriend(pair, pair.me);
        if (pair.Count(pair.me, Link::Outgoing) >= kMostSentRequests) {
            throw Refusal{Refused::ResourceExhausted, "too many requests are open"};
        }
        pair.Set(Link::Outgoing, Link::Incoming);
    });
}

void AcceptIncoming(const Call& call) {
    WithOther(call, [](const Pair& pair) {
        Expect(pair, Link::Incoming);
        Befriend(pair);
    });
}

void DeclineIncoming(const Call& call) { End(call, Link::Incoming); }
void CancelOutgoing(const Call& call) { End(call, Link::Outgoing); }
void RemoveFriend(const Call& call) { End(call, Link::Friend); }

void Block(const Call& call) {
    call.Spend(call.limits.blocks);
    WithOther(call, [&](const Pair& pair) {
        ExpectAnother(pair);
        // A repeated block passes even at 200, since it adds no row.
        if (pair.mine != Link::Blocked && pair.Count(pair.me, Link::Blocked) >= kMostBlocks) {
            throw Refusal{Refused::ResourceExhausted, "too many players are blocked"};
        }
        pair.Part();
        // Part has cleared other kinds from the caller's side, so a conflict can only be an older
        // block, which keeps its `since`.
        call.database.Run(
            "INSERT INTO links (player, other, kind, since) VALUES ($1, $2, $3, $4) ON CONFLICT DO NOTHING",
            {pair.me, pair.other, Link::Blocked, call.Seconds()});
    });
}

void Unblock(const Call& call) {
    // The kind is asked for too, or a friendship or request would lose one of its two rows.
    // Finding nothing to delete is no error.
    call.database.Run(
        "DELETE FROM links WHERE player = $1 AND other = (SELECT id FROM players WHERE uid = $2) AND kind = $3",
        {call.me.id, call.data.Text("otherUid"), Link::Blocked});
}

}  // namespace quenrel::server
