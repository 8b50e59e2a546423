/*
 * Creates, renews, checks and deletes the accounts that players sign in with. A new account gets a
 * refresh token, which can be exchanged for further id tokens, and requests then carry an id token
 * as their bearer. The database receives hashes of both kinds, so a lookup hashes what the caller
 * sent and compares that. Times here are in seconds, except that renewal takes milliseconds for
 * its rate limit.
 */
#include "Server/Accounts/Accounts.h"

#include <fmt/format.h>
#include <strings.h>

#include "Engine/Base/Text.h"
#include "Server/Accounts/Secrets.h"
#include "Server/Common/Refusal.h"

namespace quenrel::server {

namespace {

constexpr UnixSeconds kIdTokenLife = 3600;

// Six characters out of 32 make about a billion codes. One draw in 1024 starts with JQ and is
// drawn again: JQAB23 typed alone would shrink to AB23.
std::string NewFriendCode() {
    for (;;) {
        // Children read codes out to each other, and O and 0, I and 1 look alike.
        const std::string six = RandomText(6, "ABCDEFGHJKLMNPQRSTUVWXYZ23456789");
        // Typed without the prefix, such a code would lose these two to the game's input field.
        if (!six.starts_with("JQ")) return "JQ-" + six;
    }
}

// The members that both answers have.
std::string IssueIdToken(IDatabase& database, const Player& player, UnixSeconds now) {
    const std::string token = NewToken();
    database.Run("INSERT INTO id_tokens (hash, player, expires) VALUES ($1, $2, $3)",
                 {HashOf(token), player.id, now + kIdTokenLife});
    return fmt::format(R"("uid":"{}","idToken":"{}","expiresIn":{})", player.uid, token, kIdTokenLife);
}

Player FindOrRefuse(IDatabase& database, Sql sql, SqlValues values) {
    Player player;
    // Both queries must select id, uid and seen in this order, as the columns are read by
    // position.
    const auto read = [&](const IRow& row) { player = {row.Number(0), std::string(row.Text(1)), row.Number(2)}; };
    if (!database.Each(sql, values, read)) throw Refusal{Refused::Unauthenticated, "the token is unknown or too old"};
    return player;
}

}  // namespace

std::string CreateAccount(IDatabase& database, UnixSeconds now) {
    const std::string refreshToken = NewToken();
    std::string members;
    InTransaction(database, [&] {
        Player player;
        // A clash of id, uid or code inserts no row, so Run gives 0 and the loop draws new ones.
        // The refresh token stays the same throughout.
        do {
            player = {RandomBelow(INT32_MAX), NewId()};
        } while (
            !database.Run("INSERT INTO players (id, uid, code, refresh_hash, seen) VALUES ($1, $2, $3, $4, $5) ON "
                          "CONFLICT DO NOTHING",
                          {player.id, player.uid, NewFriendCode(), HashOf(refreshToken), now}));
        // Within the transaction, so that no account is left without its first id token.
        members = IssueIdToken(database, player, now);
    });
    return fmt::format(R"({{{},"refreshToken":"{}"}})", members, refreshToken);
}

std::string RenewIdToken(IDatabase& database, Limits& limits, const Payload& body, UnixMillis now) {
    const Player player = FindOrRefuse(database, "SELECT id, uid, seen FROM players WHERE refresh_hash = $1",
                                       {HashOf(body.Text("refreshToken"))});
    // Counted by player, so the refresh token has to be looked up first.
    Spend(limits.idTokens, player.uid, now);
    return "{" + IssueIdToken(database, player, now / kSecond) + "}";
}

std::string_view BearerOf(const Request& request) {
    constexpr std::string_view kScheme = "Bearer ";
    // A header shorter than the scheme differs from it, so substr can't start past the end.
    // "bearer  abc " gives "abc", a view into the request that must not outlive it.
    if (strncasecmp(request.authorization.c_str(), kScheme.data(), kScheme.size()) != 0) return "";
    return Trim(std::string_view(request.authorization).substr(kScheme.size()));
}

Player Authenticate(IDatabase& database, const Request& request, UnixSeconds now) {
    return FindOrRefuse(
        database, "SELECT id, uid, seen FROM id_tokens JOIN players ON id = player WHERE hash = $1 AND expires > $2",
        {HashOf(BearerOf(request)), now});
}

// Several statements that belong together: the caller wraps them in a transaction.
void DeleteAccount(IDatabase& database, PlayerId player) {
    database.Run("DELETE FROM id_tokens WHERE player = $1", {player});
    database.Run("DELETE FROM devices WHERE player = $1", {player});
    database.Run("DELETE FROM invitations WHERE receiver = $1 OR sender = $1", {player});
    database.Run("DELETE FROM links WHERE player = $1 OR other = $1", {player});
    database.Run("DELETE FROM players WHERE id = $1", {player});
}

void ForgetExpiredIdTokens(IDatabase& database, UnixSeconds now) {
    // Some at a time: after a long pause all of them would hold up the requests.
    database.Run("DELETE FROM id_tokens WHERE hash IN (SELECT hash FROM id_tokens WHERE expires <= $1 LIMIT 5000)",
                 {now});
}

}  // namespace quenrel::server
