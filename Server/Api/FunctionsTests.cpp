// Accounts, functions and push, on both databases.
#include <gmock/gmock.h>

#include "Server/Testing/TestPostgres.h"
#include "Server/Testing/TestServer.h"

namespace quenrel::server {
namespace {

using testing::HasSubstr;
using testing::MatchesRegex;

// Drives accounts, friendships, invitations and push messages through the server's own calls, once
// on SQLite and once on PostgreSQL. Each test gets three fresh accounts and a clock that it moves
// by hand: Pass moves the time and lets the server do its waiting work, such as answering polls
// and clearing expired rows, while adding to now moves the time alone. Where the answers show too
// little, a test looks into the database or changes it directly. Invitations need a friendship and
// pushes need a registered device, so those tests set these up first.
const std::string kDevice(32, 'a'), kOtherDevice(40, 'B');
const json kInvited = json::parse(R"({"messages": [{"data": {"type": "game_invite"}}]})");

class Functions : public testing::TestWithParam<bool>, public TestServer {
protected:
    // The base class is built before the members, so the database has to be chosen here: the
    // accounts below already sign up with the running server.
    Functions() : TestServer(GetParam() ? TestPostgres::Emptied().Url() : "") {}

    // Takes the id out of an invitation as a list returned it, so that a test can keep an old
    // invitation and answer it after it was replaced, used or has expired.
    std::string Respond(const Account& caller, const json& invitation, const char* response = "accepted") {
        return Call(caller, "friends_respondGameInvite",
                    {{"inviteId", invitation.at("inviteId")}, {"response", response}})
            .Outcome();
    }
    // The middle of the function's name comes from the caller: "register" gives
    // friends_registerPushToken, "unregister" gives friends_unregisterPushToken.
    std::string WithDevice(const Account& caller, const std::string& what, const std::string& device) {
        return Call(caller, "friends_" + what + "PushToken", {{"token", device}}).Outcome();
    }
    // The result is dereferenced unchecked, so the statement must return a row with a number. An
    // UPDATE qualifies only with a RETURNING clause.
    int64_t Count(Sql sql) const { return *Database()->Number(sql); }

    Account anna = SignUp(), ben = SignUp(), cleo = SignUp();
};

INSTANTIATE_TEST_SUITE_P(Sqlite, Functions, testing::Values(false));
INSTANTIATE_TEST_SUITE_P(PostgresTogether, Functions, testing::Values(true));

// At 59 minutes the first token still works beside the renewed one, and the restart shows that
// neither token lives only in memory. At exactly 60 minutes the first is refused.
TEST_P(Functions, AnIdTokenLastsAnHourAndTheRefreshTokenGivesMore) {
    EXPECT_THAT(anna.uid, MatchesRegex("[A-Za-z0-9]{28}"));
    Restart();
    Pass(59 * kMinute);
    const json renewed = Post("/v1/auth/token", json{{"refreshToken", anna.refreshToken}}.dump()).Json();
    EXPECT_EQ(renewed.at("uid"), anna.uid);
    EXPECT_EQ(renewed.at("expiresIn"), 3600);
    EXPECT_EQ(Call(anna, "friends_touchPresence").Result(), json::object());

    // Only the clock moves here, so the token must be refused for its age, whether or not its row
    // is still there. Pass(0) then lets the server clear up: the tokens from the three sign-ups go
    // and the renewed one stays, which makes the count 1.
    now += kMinute;
    EXPECT_EQ(Call(anna, "friends_touchPresence").Outcome(), "401 unauthenticated");
    Pass(0);
    EXPECT_EQ(Count("SELECT COUNT(*) FROM id_tokens"), 1);
    EXPECT_EQ(Call({anna.uid, renewed.at("idToken")}, "friends_touchPresence").Outcome(), "ok");

    // The two kinds of token can't stand in for each other, in either direction.
    EXPECT_EQ(Call({anna.uid, anna.refreshToken}, "friends_touchPresence").Outcome(), "401 unauthenticated");
    EXPECT_EQ(Post("/v1/auth/token", json{{"refreshToken", renewed.at("idToken")}}.dump()).status, 401);
    EXPECT_EQ(Post("/v1/auth/token", "{}").status, 400);  // 401 would cost the player the account
}

TEST_P(Functions, RefuseWhatIsNotAsAgreed) {
    // The object counts as one level and the arrays supply the rest, so deep(28) is an object
    // around 27 nested arrays.
    const auto deep = [](size_t depth) {
        return R"({"a":)" + std::string(depth - 1, '[') + std::string(depth - 1, ']') + "}";
    };
    // The braces, quotes, key and colon take 8 bytes, so the text is exactly as long as asked:
    // sized(8192) holds 8184 times x.
    const auto sized = [](size_t size) { return R"({"a":")" + std::string(size - 8, 'x') + R"("})"; };
    // Starts from a valid invitation to ben and changes a single field, so a refusal can only come
    // from that field.
    const auto invitation = [&](const char* key, const json& value) {
        json changed = InvitationTo(ben);
        changed[key] = value;
        return changed;
    };
    // Each face takes four bytes in UTF-8, so the 32 make 128 bytes. That they pass as a name
    // while one more letter does not shows that the bound counts characters, not bytes.
    std::string faces;
    for (int i = 0; i < 32; ++i) faces += "😀";
    const std::string invalid = "400 invalid-argument";
    // Limits stand in pairs, the last value that passes beside the first that fails. The uid with
    // a zero byte must not be cut down to cleo's valid uid, and the avatar that closes its object
    // early must not add an isOnline field of its own to the entry. Unblocking someone unknown is
    // "ok", since there is nothing to undo, while blocking them is "404 not-found".
    const std::tuple<std::string, json, std::string> cases[] = {
        {"friends_fetchSnapshot", {{"uid", ben.uid}}, "403 permission-denied"},
        {"friends_fetchSnapshot", {{"uid", 7}}, invalid},
        {"friends_nothing", json::object(), "404 not-found"},
        {"friends_sendRequest", json::object(), invalid},
        {"friends_sendRequest", {{"otherUid", nullptr}}, invalid},
        {"friends_sendRequest", {{"otherUid", anna.uid}}, invalid},
        {"friends_sendRequest", {{"otherUid", cleo.uid + '\0' + "x"}}, invalid},
        {"friends_sendRequest", {{"otherUid", "' OR 1=1 --"}}, "404 not-found"},
        {"friends_block", {{"otherUid", anna.uid}}, invalid},
        {"friends_block", {{"otherUid", ""}}, "404 not-found"},
        {"friends_unblock", {{"otherUid", "nobody"}}, "ok"},
        {"friends_updateMyPublicProfile", {{"displayName", ""}}, "ok"},
        {"friends_updateMyPublicProfile", {{"displayName", faces}}, "ok"},
        {"friends_updateMyPublicProfile", {{"displayName", faces + "x"}}, invalid},
        {"friends_updateMyPublicProfile", {{"displayName", "a\nb"}}, invalid},
        {"friends_updateMyPublicProfile", {{"displayName", "\u3164"}}, invalid},
        {"friends_setCustomDisplayName", {{"displayName", "a\u0085b"}}, invalid},
        {"friends_setCustomDisplayName", {{"displayName", " "}}, invalid},
        {"avatar_saveCurrent", {{"avatarJson", sized(8192)}}, "ok"},
        {"avatar_saveCurrent", {{"avatarJson", sized(8193)}}, invalid},
        {"avatar_saveCurrent", {{"avatarJson", deep(28)}}, "ok"},
        {"avatar_saveCurrent", {{"avatarJson", deep(29)}}, invalid},  // these would spoil every friend's list
        {"avatar_saveCurrent", {{"avatarJson", R"({},"isOnline":{})"}}, invalid},
        {"avatar_saveCurrent", {{"avatarJson", R"({"a":"\ud800"})"}}, invalid},
        {"avatar_saveCurrent", {{"avatarJson", "[]"}}, invalid},
        {"friends_sendGameInvite", invitation("roomName", std::string(256, 'r')), "ok"},
        {"friends_sendGameInvite", invitation("invitePassword", std::string(257, 'p')), invalid},
        {"friends_sendGameInvite", invitation("drawingId", ""), "ok"},
        {"friends_sendGameInvite", invitation("drawingId", "Bär's Fest"), "ok"},
        {"friends_sendGameInvite", invitation("drawingId", "../Ship"), invalid},
        {"friends_sendGameInvite", invitation("inviteCode", ""), invalid},
        {"friends_sendGameInvite", invitation("targetUid", cleo.uid), "403 permission-denied"},
        {"friends_sendGameInvite", invitation("targetUid", "nobody"), "403 permission-denied"},
        {"friends_respondGameInvite", {{"inviteId", "x"}, {"response", "maybe"}}, invalid},
    };
    // The invitations to ben that should be "ok" need this friendship. Cleo is left out, so that
    // inviting her is refused just like inviting nobody.
    Befriend(anna, ben);
    for (const auto& [function, data, outcome] : cases) {
        // The data is cut to 200 characters, because some avatars would otherwise fill the failure
        // message with thousands.
        EXPECT_EQ(Call(anna, function, data).Outcome(), outcome) << function << data.dump().substr(0, 200);
    }
}

TEST_P(Functions, ACodeStaysAndLeadsToItsPlayer) {
    const std::string code = Call(anna, "friends_getMyCode").Result().at("code");
    EXPECT_THAT(code, MatchesRegex("JQ-[A-Z0-9]{6}"));
    // The quote and the backslash must come back unchanged, which they do only if the name is
    // escaped wherever it is put into JSON.
    Call(anna, "friends_setCustomDisplayName", {{"displayName", R"(An"na\)"}});
    Restart();
    EXPECT_EQ(Call(anna, "friends_getMyCode").Result().at("code"), code);
    // The prefix is put in lower case and the rest kept: JQ-AB12CD would be asked for as jq-AB12CD
    // and must still lead to anna.
    EXPECT_EQ(Call(ben, "friends_resolveCode", {{"code", "jq" + code.substr(2)}}).Result(),
              (json{{"targetUid", anna.uid}, {"displayName", R"(An"na\)"}}));
    EXPECT_EQ(Call(ben, "friends_resolveCode", {{"code", "JQ-JQ0000"}}).Outcome(), "404 not-found");
}

TEST_P(Functions, BothSidesOfAPairChangeTogether) {
    struct Step {
        // A reference, because the loop finds the other player by comparing addresses. A copy of
        // the account would never equal anna, and she would be sent against herself.
        const Account& who;
        // An empty string in the last two means that this side has no link to the other.
        const char *what, *outcome, *annaSees, *benSees;
    };
    // Every row starts from the state the row before it left, so rows can't be moved or dropped
    // alone. A request that meets one from the other side makes both friends at once. A block ends
    // the friendship or request for both, but only the blocker sees it, and each side lifts only
    // its own: after both have blocked, anna's unblock leaves ben's in place.
    const Step steps[] = {
        {ben, "acceptIncoming", "404 not-found", "", ""},
        {anna, "sendRequest", "ok", "outgoing", "incoming"},
        {anna, "sendRequest", "409 already-exists", "outgoing", "incoming"},
        {anna, "acceptIncoming", "404 not-found", "outgoing", "incoming"},
        {anna, "removeFriend", "404 not-found", "outgoing", "incoming"},
        {ben, "cancelOutgoing", "404 not-found", "outgoing", "incoming"},
        {anna, "cancelOutgoing", "ok", "", ""},
        {anna, "sendRequest", "ok", "outgoing", "incoming"},
        {ben, "declineIncoming", "ok", "", ""},
        {anna, "sendRequest", "ok", "outgoing", "incoming"},
        {ben, "acceptIncoming", "ok", "friends", "friends"},
        {ben, "declineIncoming", "404 not-found", "friends", "friends"},
        {ben, "unblock", "ok", "friends", "friends"},
        {ben, "removeFriend", "ok", "", ""},
        {ben, "sendRequest", "ok", "incoming", "outgoing"},
        {anna, "sendRequest", "ok", "friends", "friends"},
        {anna, "block", "ok", "blocked", ""},
        {anna, "block", "ok", "blocked", ""},
        {anna, "sendRequest", "400 failed-precondition", "blocked", ""},
        {ben, "sendRequest", "400 failed-precondition", "blocked", ""},
        {ben, "unblock", "ok", "blocked", ""},
        {ben, "block", "ok", "blocked", "blocked"},
        {anna, "unblock", "ok", "", "blocked"},
        {ben, "unblock", "ok", "", ""},
        {anna, "sendRequest", "ok", "outgoing", "incoming"},
        {ben, "block", "ok", "", "blocked"},
    };
    // This friendship stands beside all the steps and is looked at again after them, so a step
    // that touches more than its own pair is noticed.
    Befriend(anna, cleo);
    for (const Step& step : steps) {
        // Adds the row's index, counted from zero, to a failure message.
        SCOPED_TRACE(&step - steps);
        EXPECT_EQ(Do(step.who, step.what, &step.who == &anna ? ben : anna), step.outcome);
        EXPECT_EQ(Sees(anna, ben), step.annaSees);
        EXPECT_EQ(Sees(ben, anna), step.benSees);
    }
    // The body is compared too, since a request that is still pending is refused as already
    // existing as well.
    EXPECT_THAT(Call(anna, "friends_sendRequest", {{"otherUid", cleo.uid}}).body, HasSubstr("already friends"));
}

TEST_P(Functions, OnlyFriendsSeeAvatarAndPresence) {
    const json avatar =
        json::parse(R"({"schemaVersion": 1, "layers": [{"alias": "Hüte", "optionId": "a", "colorId": ""}]})");
    const int64_t start = now / kSecond;
    Befriend(anna, ben);
    Do(ben, "sendRequest", cleo);
    Call(ben, "friends_updateMyPublicProfile", {{"displayName", "Бен"}});
    Pass(10 * kSecond);
    // Sent with line breaks and indentation, yet compared below as a value, so only the content
    // has to survive. Saving also counts as being seen, which sets lastSeenUnix to start + 10.
    Call(ben, "avatar_saveCurrent", {{"avatarJson", avatar.dump(2)}});
    Pass(59 * kSecond);

    json entry = {{"uid", ben.uid}, {"displayName", "Бен"}, {"createdAtUnix", start}};
    // The whole entry is compared, so someone who only has a request must get the uid, the name
    // and the time and nothing more.
    EXPECT_EQ(Snapshot(cleo).at("incoming"), json::array({entry}));
    // Ben was last seen at start + 10 and it is now start + 69: 59 seconds, still online. Two
    // seconds later it is 61 and he is not.
    entry.update({{"lastPlayedAtUnix", 0}, {"lastSeenUnix", start + 10}, {"isOnline", true}, {"avatar", avatar}});
    EXPECT_EQ(Snapshot(anna).at("friends"), json::array({entry}));
    EXPECT_EQ(Snapshot(anna).at("serverTimeUnix"), start + 69);
    Pass(2 * kSecond);
    EXPECT_EQ(Snapshot(anna).at("friends").at(0).at("isOnline"), false);
    // Now ben was last seen almost an hour in the future. The difference is negative and so below
    // the limit, but must not make him look online.
    now -= kHour;  // the clock was ahead
    EXPECT_EQ(Snapshot(anna).at("friends").at(0).at("isOnline"), false);
    // Anna never saved an avatar, so the key is left out instead of being sent empty.
    EXPECT_FALSE(Snapshot(ben).at("friends").at(0).contains("avatar"));
}

// Each change is made after the list was already fetched, so an entry kept from an earlier fetch
// would show up as an old name, avatar or time.
TEST_P(Functions, AListThatWasFetchedBeforeShowsEveryChange) {
    Befriend(anna, ben);
    const auto bensEntry = [&] { return Snapshot(anna).at("friends").at(0); };
    const json first = bensEntry();
    EXPECT_EQ(bensEntry(), first);

    Call(ben, "friends_setCustomDisplayName", {{"displayName", "Ben"}});
    EXPECT_EQ(bensEntry().at("displayName"), "Ben");
    Call(ben, "avatar_saveCurrent", {{"avatarJson", R"({"hat":1})"}});
    const json dressed = bensEntry();
    EXPECT_EQ(dressed.at("avatar"), json({{"hat", 1}}));
    EXPECT_EQ(bensEntry(), dressed);
    Pass(5 * kSecond);
    Call(ben, "friends_touchPresence");
    EXPECT_EQ(bensEntry().at("lastSeenUnix"), now / kSecond);

    // RETURNING gives Count the number it needs; the id itself is ignored.
    Count("UPDATE players SET name = 'Moderated' WHERE name = 'Ben' RETURNING id");  // not through this server
    // The server can't know of a change made behind its back, so a second may go by before the
    // list has to show it.
    Pass(kSecond);
    EXPECT_EQ(bensEntry().at("displayName"), "Moderated");
}

TEST_P(Functions, FriendsAndSentRequestsHaveTheirBounds) {
    std::vector<Account> others;
    for (int i = 0; i < 200; ++i) others.push_back(SignUp());
    // Stops at the first failure, since the refusal below means something only if exactly 100
    // requests are open.
    for (int i = 0; i < 100; ++i) ASSERT_EQ(Do(anna, "sendRequest", others[i]), "ok");
    EXPECT_EQ(Do(anna, "sendRequest", others[100]), "429 resource-exhausted");

    // Leaves ben one free place. The two requests are made while it is free, and only then does
    // the 200th friend take it.
    for (int i = 0; i < 199; ++i) Befriend(others[i], ben);
    Do(ben, "sendRequest", anna);
    Do(cleo, "sendRequest", ben);
    Befriend(others[199], ben);
    // The bound holds for both sides of a new friendship: anna has room, but ben, who asked her,
    // has none.
    EXPECT_EQ(Do(anna, "acceptIncoming", ben), "429 resource-exhausted");
    EXPECT_EQ(Do(ben, "acceptIncoming", cleo), "429 resource-exhausted");
    // Cleo's request is still open, so this one would make them friends at once and must not be a
    // way round the bound.
    EXPECT_EQ(Do(ben, "sendRequest", cleo), "429 resource-exhausted");
    EXPECT_EQ(Snapshot(ben).at("friends").size(), 200u);
}

// A new block is refused from 200 on, while rows beyond that still block even when the list no
// longer shows them.
TEST_P(Functions, BlocksHaveABoundAndThoseBeyondItFromAnOlderReleaseHold) {
    const auto players = Database();
    const int64_t me = *players->Number("SELECT id FROM players WHERE uid = $1", {anna.uid});
    int64_t others = 0;
    // Writes the rows directly, past the server's bound. The counter lives outside, so a second
    // call goes on where the first ended, and each row's since is its number, which makes higher
    // numbers newer. One transaction spares a commit per row.
    const auto block = [&](int64_t until) {
        InTransaction(*players, [&] {
            for (; others < until; ++others) {
                const std::string name = std::to_string(others);
                players->Run("INSERT INTO players (id, uid, code, refresh_hash, seen) VALUES ($1, $2, $2, $2, 0)",
                             {-others, name});
                players->Run("INSERT INTO links (player, other, kind, since) VALUES ($1, $2, 3, $3)",
                             {me, -others, others});
            }
        });
    };
    // With ben this makes 200, so cleo would be the 201st. Blocking ben again adds nothing and
    // passes, and unblocking him makes room for her.
    block(199);
    EXPECT_EQ(Do(anna, "block", ben), "ok");
    EXPECT_EQ(Do(anna, "block", cleo), "429 resource-exhausted");
    EXPECT_EQ(Do(anna, "block", ben), "ok");
    Do(anna, "unblock", ben);
    EXPECT_EQ(Do(anna, "block", cleo), "ok");

    // Numbers 0 to 699 and cleo are now blocked, 701 in all. The list holds the newest 500, oldest
    // first: 201 to 699 are 499, and cleo, blocked at the server's present time, is the last.
    block(700);
    const json listed = Snapshot(anna).at("blocked");
    ASSERT_EQ(listed.size(), 500u);
    EXPECT_EQ(listed.at(0).at("uid"), "201");
    // Number 0 is too old to be listed, but its block must still hold. The account needs only its
    // uid here, as it makes no call.
    EXPECT_EQ(Do(anna, "sendRequest", {"0", ""}), "400 failed-precondition");
    // With 699 gone the list has a free place, and the next older block, 200, moves up into it.
    EXPECT_EQ(Do(anna, "unblock", {"699", ""}), "ok");
    EXPECT_EQ(Snapshot(anna).at("blocked").at(0).at("uid"), "200");
}

TEST_P(Functions, AnInvitationReplacesTheLastAndIsAnsweredOnceByItsReceiver) {
    Befriend(anna, ben);
    Call(anna, "friends_updateMyPublicProfile", {{"displayName", "Anna"}});
    Invite(anna, ben);
    const json replaced = Invitations(ben).at(0);
    Pass(kMinute);
    Invite(anna, ben);
    const json invitation = Invitations(ben).at(0);
    // Comparing the whole array shows that the second invitation took the place of the first, and
    // that its 300 seconds count from its own sending.
    EXPECT_EQ(Invitations(ben), json::array({{{"inviteId", invitation.at("inviteId")},
                                              {"fromUid", anna.uid},
                                              {"fromDisplayName", "Anna"},
                                              {"inviteCode", "eu|Den|7"},
                                              {"password", "open sesame"},
                                              {"drawingId", "Ship_2"},
                                              {"roomName", "Den"},
                                              {"createdAtUnix", now / kSecond},
                                              {"expiresAtUnix", now / kSecond + 300}}}));
    EXPECT_EQ(Call(anna, "friends_fetchPendingGameInvites").Result(),
              json({{"serverTimeUnix", now / kSecond}, {"invites", json::array()}}));
    // The replaced id and the sender's own answer are refused like an unknown id. The receiver's
    // answer, even a dismissal, uses the invitation up.
    EXPECT_EQ(Respond(ben, replaced), "404 not-found");
    EXPECT_EQ(Respond(anna, invitation), "404 not-found");
    EXPECT_EQ(Respond(ben, invitation, "dismissed"), "ok");
    EXPECT_EQ(Respond(ben, invitation), "404 not-found");
    EXPECT_EQ(Count("SELECT COUNT(*) FROM invitations"), 0);
}

TEST_P(Functions, AnInvitationEndsWithItsTimeOrWithTheFriendship) {
    Befriend(anna, ben);
    Invite(anna, ben);
    Pass(299 * kSecond);
    const json invitation = Invitations(ben).at(0);
    // At exactly 300 seconds the invitation is over. As Pass isn't called, the list and the answer
    // must go by the time themselves; the row may stay until Pass(0) clears it.
    now += kSecond;
    EXPECT_EQ(Invitations(ben), json::array());
    EXPECT_EQ(Respond(ben, invitation), "404 not-found");
    Pass(0);
    EXPECT_EQ(Count("SELECT COUNT(*) FROM invitations"), 0);

    // One invitation in each direction, so that the block has to remove both.
    Invite(anna, ben);
    Invite(ben, anna);
    Do(ben, "block", anna);
    EXPECT_EQ(Count("SELECT COUNT(*) FROM invitations"), 0);
    EXPECT_EQ(Invite(anna, ben), "403 permission-denied");
}

TEST_P(Functions, APushReachesEveryDeviceOnceWhetherItWaitsOrAsksLater) {
    Befriend(anna, ben);
    WithDevice(ben, "register", kDevice);
    WithDevice(ben, "register", kOtherDevice);
    // The same device asks twice, as after a lost connection, and the push must reach the later
    // poll. The stranger's token was never registered, but its poll is held open just the same.
    const auto earlier = Poll(kDevice), waiting = Poll(kDevice), stranger = Poll(std::string(32, '0'));
    EXPECT_FALSE(*waiting);
    Invite(anna, ben);
    // The answer may come from other work and not at once, so this keeps giving the server a
    // chance without moving the clock.
    ASSERT_TRUE(Eventually([&] { return Pass(0), waiting->has_value(); }));
    EXPECT_EQ(waiting->value().Json(), kInvited);
    // This device wasn't asking when the push came, so the push had to be kept for it.
    EXPECT_EQ(Poll(kOtherDevice)->value().Json(), kInvited);

    // The push was already delivered here, so this poll stays open. Nothing was moved on the clock
    // before, so both polls end together after 24,900 + 100 milliseconds, with an empty list.
    const auto again = Poll(kDevice);
    Pass(24'900);
    EXPECT_FALSE(*again || *stranger);
    Pass(100);
    for (const auto& poll : {again, stranger}) EXPECT_EQ(poll->value().Json().at("messages"), json::array());
    for (const std::string& token : {std::string(31, 'a'), kDevice + "g"}) EXPECT_EQ(Poll(token)->value().status, 400);
}

TEST_P(Functions, APollThatWasGivenUpDoesNotSwallowThePush) {
    Befriend(anna, ben);
    WithDevice(ben, "register", kDevice);
    // Tells the server that the client has gone. It is set before the invitation, so the push
    // meets a poll that nobody reads any more.
    const auto hungUp = std::make_shared<std::atomic<bool>>();
    const auto givenUp = Begin({.method = "GET", .target = "/v1/push/next", .deviceToken = kDevice, .hungUp = hungUp});
    *hungUp = true;
    Invite(anna, ben);
    // Waits until the old poll is finished, so that it has had its chance to take the push before
    // the next one asks.
    ASSERT_TRUE(Eventually([&] { return Pass(0), givenUp->has_value(); }));
    EXPECT_EQ(Poll(kDevice)->value().Json(), kInvited);
}

TEST_P(Functions, ADeviceBelongsToWhoeverRegisteredItLast) {
    Befriend(anna, ben);
    Befriend(anna, cleo);
    // A push that is due answers the poll at once. The 25 seconds end a poll that got nothing;
    // left open, it would take the push of the next call.
    const auto isPushed = [&](const Account& receiver) {
        Invite(anna, receiver);
        const bool pushed = Poll(kDevice)->has_value();
        Pass(25 * kSecond);
        return pushed;
    };
    WithDevice(ben, "register", kDevice);
    // This push is still waiting for ben when the device passes to cleo. It must not be handed out
    // to her, and the check below polls for it.
    Invite(anna, ben);
    WithDevice(cleo, "register", kDevice);
    EXPECT_FALSE(isPushed(ben));
    // Ben no longer owns the device: his call is "ok", but cleo must go on getting her pushes.
    EXPECT_EQ(WithDevice(ben, "unregister", kDevice), "ok");
    EXPECT_TRUE(isPushed(cleo));
    WithDevice(cleo, "unregister", kDevice);
    EXPECT_FALSE(isPushed(cleo));

    // Twenty devices and kDevice make 21, of which 16 are kept. The newest must be among them, so
    // a new device pushes out an older one instead of being refused.
    for (int i = 0; i < 20; ++i) WithDevice(cleo, "register", std::to_string(i));
    WithDevice(cleo, "register", kDevice);
    EXPECT_EQ(Count("SELECT COUNT(*) FROM devices"), 16);
    EXPECT_TRUE(isPushed(cleo));
}

}  // namespace
}  // namespace quenrel::server
