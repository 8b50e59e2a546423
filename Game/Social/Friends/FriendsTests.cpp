// Friends, codes and invitations between players of the server's library.
#include "Engine/Testing/AwayDisk.h"
#include "Game/Social/Friends/FriendCodeInput.h"
#include "Game/Testing/NewPlayer.h"
#include "Game/Testing/TestFriend.h"

namespace quenrel {
namespace {

using namespace testing;
using enum FriendsError;

// Two players, Mia and Tom, each with their own friends service, on one test server. What one of
// them changes reaches the other's lists only when the other refreshes.
class FriendsTest : public NewPlayer {
protected:
    FriendsTest() {
        for (const auto& [player, name] : {std::pair(&mia, "Mia"), {&tom, "Tom"}}) {
            // Initialised first, because AddFriendByCodeAsync refuses a player whose uid isn't
            // known yet.
            Await(player->friends.InitializeAsync({}));
            Await(player->friends.UpdateMyPublicProfileAsync(name, {}));
        }
    }
    static std::string Uid(TestFriend& player) { return player.friends.MyUid(); }
    std::string Code(TestFriend& player) { return Await(player.friends.GetOrCreateMyFriendCodeAsync({})); }
    FriendsError Add(TestFriend& player, const std::string& code) {
        return Await(player.friends.AddFriendByCodeAsync(code, {})).Error;
    }
    // Accepting refreshes Tom's lists through Follow, but Mia's service has to ask for itself. A
    // failed ASSERT leaves only this helper, not the test that called it.
    void Befriend() {
        ASSERT_EQ(Add(mia, Code(tom)), None);
        ASSERT_EQ(Await(tom.friends.AcceptIncomingAsync(Uid(mia), {})).Error, None);
        Await(mia.friends.RefreshAsync({}));
    }
    template <class Row>
    static std::string Names(const std::vector<Row>& rows) {
        std::string names;
        for (const Row& row : rows) names += (names.empty() ? "" : " ") + row.DisplayName;
        return names;
    }

    LogCapture log;
    // Declared before the players, so it exists when they connect and is destroyed after them.
    TestServer server;
    TestFriend mia{server}, tom{server};
};

TEST_F(FriendsTest, ARequestIsCancelledDeclinedAcceptedAndTheFriendRemoved) {
    // The spaces around the code check that it is trimmed before it is resolved.
    ASSERT_EQ(Add(mia, " " + Code(tom) + " "), None);
    EXPECT_EQ(Names(mia.friends.OutgoingRequests()), "Tom");
    EXPECT_TRUE(Await(mia.friends.CancelOutgoingAsync(Uid(tom), {})).IsSuccess);
    EXPECT_THAT(mia.friends.OutgoingRequests(), IsEmpty());
    // Tom's service hasn't heard of the request or its cancelling, so the refusal comes from the
    // server.
    EXPECT_EQ(Await(tom.friends.AcceptIncomingAsync(Uid(mia), {})).Error, RequestNotFound);

    ASSERT_EQ(Add(mia, Code(tom)), None);
    // Without this refresh Tom's list would still be empty.
    Await(tom.friends.RefreshAsync({}));
    EXPECT_EQ(Names(tom.friends.IncomingRequests()), "Mia");
    EXPECT_TRUE(Await(tom.friends.DeclineIncomingAsync(Uid(mia), {})).IsSuccess);
    EXPECT_THAT(tom.friends.IncomingRequests(), IsEmpty());

    Befriend();
    ASSERT_EQ(Names(mia.friends.Friends()), "Tom");
    EXPECT_TRUE(mia.friends.Friends()[0].IsOnline);
    // Read back from the file: a time above 0 shows that accepting has stored an entry for Mia.
    EXPECT_GT(Await(tom.file.LoadAsync({})).FriendMeta[Uid(mia)].AddedAtUnix, 0);
    EXPECT_TRUE(Await(tom.friends.RemoveFriendAsync(Uid(mia), {})).IsSuccess);
    EXPECT_THAT(tom.friends.Friends(), IsEmpty());
}

TEST_F(FriendsTest, EachRefusedRequestSaysWhy) {
    // Never initialised, so the service has no uid and refuses before it resolves the code.
    TestFriend stranger(server);
    EXPECT_EQ(Add(stranger, Code(mia)), NotInitialized);
    EXPECT_EQ(Add(mia, "  "), InvalidCode);
    EXPECT_EQ(Add(mia, "JQ-JQ0000"), CodeNotFound);
    EXPECT_EQ(Add(mia, Code(mia)), CannotAddSelf);
    EXPECT_EQ(Add(mia, Code(tom)), None);
    EXPECT_EQ(Add(mia, Code(tom)), RequestAlreadySent);
    // Mia's request to Tom is still open, so his to her makes them friends, as the next line
    // shows.
    EXPECT_EQ(Add(tom, Code(mia)), None);
    EXPECT_EQ(Add(mia, Code(tom)), AlreadyFriends);
    for (const auto& [code, error] : {std::pair("resource-exhausted", RateLimited),
                                      {"PERMISSION_DENIED", Blocked},
                                      {"Unauthenticated", NotSignedIn},
                                      {"not-found", CodeNotFound},
                                      {"Unavailable", FriendsError::NetworkError}}) {
        // The two are friends by now and the server itself would answer AlreadyFriends, so each
        // expected error can only stem from the refusal set here. The codes vary in case and
        // separators to show that their spelling doesn't matter.
        mia.calls.Refuse("friends_sendRequest", code);
        EXPECT_EQ(Add(mia, Code(tom)), error) << code;
    }
}

TEST_F(FriendsTest, WhoIsBlockedIsGoneAndCannotAskAgain) {
    Befriend();
    ASSERT_TRUE(Await(tom.friends.BlockAsync(Uid(mia), {})).IsSuccess);
    EXPECT_THAT(tom.friends.Friends(), IsEmpty());
    EXPECT_EQ(Names(tom.friends.BlockedUsers()), "Mia");
    EXPECT_THAT(Await(tom.file.LoadAsync({})).BlockedUids, ElementsAre(Uid(mia)));
    // Mia has blocked nobody, so this error comes from the server, not from the check in her own
    // service.
    EXPECT_EQ(Add(mia, Code(tom)), Blocked);

    ASSERT_TRUE(Await(tom.friends.UnblockAsync(Uid(mia), {})).IsSuccess);
    EXPECT_THAT(Await(tom.file.LoadAsync({})).BlockedUids, IsEmpty());
    // None rather than AlreadyFriends: unblocking doesn't bring the friendship back.
    EXPECT_EQ(Add(mia, Code(tom)), None);
}

TEST_F(FriendsTest, ASentRequestIsSentAlsoWhenTheRefreshFails) {
    // Only the snapshot is refused. The request itself goes through, so Follow has to report
    // success.
    mia.calls.Refuse("friends_fetchSnapshot", "Unavailable");
    EXPECT_EQ(Add(mia, Code(tom)), None);
}

TEST_F(FriendsTest, NeitherAFailedNorAnOvertakenRefreshChangesTheLists) {
    const CompletionSource<nlohmann::json> late;
    // The first refresh is left waiting for `late`, while those begun after the clear get their
    // answers from the server.
    mia.calls.answers["friends_fetchSnapshot"] = late.GetTask();
    const Task<> overtaken = mia.friends.RefreshAsync({});
    mia.calls.answers.clear();
    Befriend();
    // Initialising was Mia's refresh 1 and this one is 2; adding Tom and Befriend's own refresh
    // made 3 and 4. The empty answer to 2 comes after 4 has been shown, so it must not empty the
    // list.
    late.TrySetResult(nlohmann::json::object());
    Await(overtaken);
    mia.network.state = NetworkState::Off;
    // The account is the same, so the failure is thrown on to the caller and the old lists remain.
    EXPECT_ANY_THROW(Await(mia.friends.RefreshAsync({})));
    EXPECT_EQ(Names(mia.friends.Friends()), "Tom");
}

TEST_F(FriendsTest, TheListsAreInOrderAndLeaveOutWhatMakesNoSense) {
    // The 7 and "nobody" have no uid and are dropped, "rude" is blocked and so missing from
    // friends and incoming alike, and "none" is no list.
    mia.calls.Answer("friends_fetchSnapshot", R"({
        "friends": [7, {"displayName": "nobody"}, {"uid": "1", "displayName": "away"}, {"uid": "2", "displayName": "best"},
            {"uid": "3", "displayName": "Zed", "isOnline": true, "avatar": {"layers": [{"alias": " "}]}},
            {"uid": "4", "displayName": "rude", "isOnline": true},
            {"uid": "5", "displayName": "cat", "isOnline": "true", "createdAtUnix": 44,
             "avatar": {"schemaVersion": 0, "layers": [{"alias": " Hat ", "optionId": "a "}, {"alias": "Hat"}, 1]}}],
        "incoming": [{"uid": "4"}], "outgoing": "none", "blocked": [{"uid": "4"}]})");
    Await(mia.friends.RefreshAsync({}));
    // Sorts the snapshot already held, without asking the server again.
    Await(mia.friends.SetFavoriteAsync("2", true, {}));
    const std::vector<FriendVM>& friends = mia.friends.Friends();
    // The favourite leads although offline, then come those online, then "away". "cat" stands
    // before "Zed" because names are compared in upper case; "isOnline": "true" counts although it
    // is a text.
    ASSERT_EQ(Names(friends), "best cat Zed away");
    // Version 0 is raised to 1, the texts are trimmed, and the second "Hat" and the 1 are skipped.
    EXPECT_EQ(friends[1].AvatarConfig, AvatarConfig(1, {{"Hat", "a", ""}}));
    // Nothing is stored locally for this friend, so the server's time is shown.
    EXPECT_EQ(friends[1].AddedAtUnix, 44);
    // A layer whose alias is only a space doesn't count, which leaves no avatar at all.
    EXPECT_FALSE(friends[2].AvatarConfig);
    EXPECT_THAT(mia.friends.IncomingRequests(), IsEmpty());
}

TEST_F(FriendsTest, NamesAreTidiedAndNeverCutInsideACharacter) {
    Befriend();
    // Takes the renaming as a task, waits for it, and returns the name as Tom sees it after a
    // refresh.
    const auto seen = [&](Task<> renaming) {
        Await(renaming);
        Await(tom.friends.RefreshAsync({}));
        return Names(tom.friends.Friends());
    };
    const std::string letters(31, 'a');
    // 31 letters and an emoji of two units make 33, one over the limit of 32, so the emoji goes
    // entirely.
    EXPECT_EQ(seen(mia.friends.UpdateMyPublicProfileAsync(" " + letters + "😀", {})), letters);
    // The "ä" is unit 32 and fits; the "ö" would be 33.
    EXPECT_EQ(seen(mia.friends.UpdateMyPublicProfileAsync(letters + "äö", {})), letters + "ä");
    EXPECT_EQ(seen(mia.friends.SetCustomDisplayNameAsync(" Little   Fox ", {})), "Little Fox");
    // A custom name of nothing but blanks is an error, not a way to clear the name.
    EXPECT_ANY_THROW(Await(mia.friends.SetCustomDisplayNameAsync(" ", {})));
}

TEST_F(FriendsTest, AnotherPlayersWordsNeitherBreakALineNorTurnItAround) {
    // U+202E makes the text after it run from right to left. The name is checked along three ways
    // to Mia: her friends list, a resolved code and an invitation.
    Await(tom.friends.UpdateMyPublicProfileAsync("\u202ETom", {}));
    Befriend();
    EXPECT_EQ(Names(mia.friends.Friends()), "Tom");
    EXPECT_EQ(Await(mia.codes.ResolveAsync(Code(tom), {})).DisplayName, "Tom");
    // U+2028 is a line separator and U+2067 starts a right-to-left stretch; together they must
    // leave a single space.
    Await(tom.invites.SendGameInviteAsync(Uid(mia), "eu:1", "", "Cat", "My\u2028\u2067den", {}));
    const GameInviteVM invite = Await(mia.invites.FetchPendingGameInvitesAsync({})).at(0);
    EXPECT_EQ(invite.FromDisplayName + ", " + invite.RoomName, "Tom, My den");
}

TEST_F(FriendsTest, AChangeBeforeTheInitialisationKeepsWhatTheFileHolds) {
    TestFriend eva(server);
    const Path file = eva.folder / "friends_local.json";
    // The blank uids and the second "x" have to disappear, and of the two entries for "a" the one
    // with data has to survive. 5000000000 doesn't fit into 32 bits, so it also shows that times
    // are stored with 64.
    Files::WriteAtomically(file, R"({"LocalSchemaVersion": 7, "BlockedUids": ["", "x", "x"], "FriendMeta": [{"Uid": ""},
        {"Uid": "a"}, {"Uid": "a", "Meta": {"IsFavorite": true, "AddedAtUnix": 5000000000}}]})");
    // Eva's service was never initialised, so the file is read only now, inside PersistLocal. The
    // favourite mark and the date must outlast the new alias.
    Await(eva.friends.SetAliasAsync("a", " Al ", {}));
    EXPECT_EQ(Files::Read(file),
              R"({"LocalSchemaVersion":7,"FriendMeta":[{"Uid":"a","Meta":{"Alias":"Al","IsFavorite":true,)"
              R"("LastPlayedAtUnix":0,"AddedAtUnix":5000000000}}],"BlockedUids":["x"]})");
}

TEST_F(FriendsTest, AFileThatCannotBeReadIsKeptAside) {
    // The JSON breaks off inside a string, as after an interrupted write.
    Files::WriteAtomically(mia.folder / "friends_local.json", R"({"FriendMeta": [{"Uid)");
    EXPECT_THAT(Await(mia.file.LoadAsync({})).FriendMeta, IsEmpty());
    // Saving after such a load must not destroy the damaged text; the next line finds it unchanged
    // under another name.
    Await(mia.file.SaveAsync({}, {}));
    EXPECT_EQ(Files::Read(mia.folder / "friends_local.damaged.json"), R"({"FriendMeta": [{"Uid)");
    EXPECT_EQ(log.Count("put aside"), 1);
}

TEST_F(FriendsTest, AFileOnADiskThatIsAwayAtTheStartStaysAsItIs) {
    Await(mia.friends.SetAliasAsync("a", "Al", {}));
    // A second storage on the same folder plays the next start of the game, with nothing in memory
    // yet.
    LocalFriendsStorage nextRun(mia.folder);
    {
        // The inner block limits the absence to the load, so the save below finds the disk there
        // again.
        const AwayDisk disk(mia.folder);
        Await(nextRun.LoadAsync({}));
    }
    // Saves empty data after a load that failed. Mia's alias must still be in the file, as what
    // couldn't be read mustn't be overwritten.
    Await(nextRun.SaveAsync({}, {}));
    EXPECT_EQ(Await(mia.file.LoadAsync({})).FriendMeta["a"].Alias, "Al");
}

TEST_F(FriendsTest, TheOwnCodeIsAskedForOnceForEachAccount) {
    const std::string code = Code(mia);
    // A new code service using the same calls: the count of 1 below shows that it found the code
    // without asking the server again.
    FirebaseFriendCodeService nextRun(&mia.auth, &mia.calls);
    EXPECT_EQ(Await(nextRun.GetMyCodeAsync({})), code);
    EXPECT_THAT(mia.calls.sent["friends_getMyCode"], SizeIs(1));
    EXPECT_NE(Code(tom), code);  // the two share their preferences here
    EXPECT_EQ(Await(tom.codes.ResolveAsync(code, {})).DisplayName, "Mia");
}

TEST_F(FriendsTest, OnAServerThatHasLostItsDataNothingOfTheOldAccountStays) {
    Befriend();
    const std::string oldUid = Uid(mia), oldCode = Code(mia);
    Await(mia.invites.InitializeAsync({}));
    server.Stop();
    // Deleted while the server is stopped, so that it starts again without knowing any account.
    std::filesystem::remove_all(server.options.data);
    server.Start();

    // Begins with the old uid and comes back under a new one; RefreshAsync notices, forgets the
    // old account and asks again, so the caller sees no error.
    Await(mia.friends.RefreshAsync({}));
    EXPECT_NE(Uid(mia), oldUid);
    EXPECT_THAT(mia.friends.Friends(), IsEmpty());
    EXPECT_EQ(mia.friends.MyFriendCode(), "");
    EXPECT_NE(Code(mia), oldCode);

    // Tom learns of it only while he asks.
    EXPECT_EQ(Add(tom, Code(mia)), None);
    // Answers Tom's open request and so makes them friends again, which the invitation below
    // requires.
    EXPECT_EQ(Add(mia, Code(tom)), None);
    EXPECT_TRUE(Await(mia.invites.SendGameInviteAsync(Uid(tom), "eu:1", "", "Cat", "Den", {})).IsSuccess);
}

TEST_F(FriendsTest, AnInvitationArrivesWholeAndIsAnsweredOnce) {
    const auto invite = [&] {
        return Await(mia.invites.SendGameInviteAsync(Uid(tom), " eu:1 ", "pwd", "Cat", "Den", {})).Error;
    };
    // Between strangers the invitation is refused, so Befriend has to come before the rest.
    EXPECT_EQ(invite(), GameInviteError::NotFriends);
    Befriend();
    EXPECT_EQ(invite(), GameInviteError::None);
    // Fields in the order of GameInviteVM: any id, the sender's uid and name, the code without its
    // spaces, the password, drawing and room, then the times of creation, expiry and server.
    const auto whole = FieldsAre(_, Uid(mia), "Mia", "eu:1", "pwd", "Cat", "Den", Gt(0), Gt(0), Gt(0));
    std::vector<GameInviteVM> pending = Await(tom.invites.FetchPendingGameInvitesAsync({}));
    ASSERT_THAT(pending, ElementsAre(whole));
    EXPECT_TRUE(Await(tom.invites.RespondGameInviteAsync(pending[0].InviteId, false, {})).IsSuccess);
    // The first answer has used up the invitation, so even a different second one finds nothing.
    EXPECT_EQ(Await(tom.invites.RespondGameInviteAsync(pending[0].InviteId, true, {})).Error,
              GameInviteError::InviteNotFound);

    // The friends service takes room and drawing the other way round.
    EXPECT_TRUE(Await(mia.friends.SendGameInviteAsync(Uid(tom), "eu:1", "pwd", "Den", "Cat", {})).IsSuccess);
    pending = Await(tom.friends.FetchPendingGameInvitesAsync({}));
    ASSERT_THAT(pending, ElementsAre(whole));
    EXPECT_TRUE(
        Await(tom.friends.RespondGameInviteAsync(pending[0].InviteId, GameInviteResponse::Dismissed, {})).IsSuccess);
    // Dismissing removes the invitation on the server, so the other service doesn't see it either.
    EXPECT_THAT(Await(tom.invites.FetchPendingGameInvitesAsync({})), IsEmpty());
}

TEST_F(FriendsTest, InvitationsComeNewestFirstUnderAnyOfTheirKeys) {
    // "invites" isn't a list, so "gameInvites" is read. "junk" and "no code" lack a code, and the
    // empty "inviteId" hides the "id" beside it, which leaves two invitations.
    tom.calls.Answer("friends_fetchPendingGameInvites", R"({"serverTimeUnix": 90, "invites": "none", "gameInvites": [
        {"id": 42, "invite": "a", "pwd": "p", "did": "d", "createdAtUnix": "100"}, "junk", {"inviteId": "no code"},
        {"inviteId": "", "id": "hidden", "invite": "b"}, {"inviteId": "new", "inviteCode": "c", "createdAtUnix": 300}]})");
    // 300 is newer than 100, so "new" comes first. The number 42 is read as text and the text
    // "100" as a number; fields that were left out are empty or 0.
    EXPECT_THAT(
        Await(tom.invites.FetchPendingGameInvitesAsync({})),
        ElementsAre(Field(&GameInviteVM::InviteId, "new"), FieldsAre("42", "", "", "a", "p", "d", "", 100, 0, 90)));
    tom.calls.Refuse("friends_fetchPendingGameInvites", "Unavailable");
    // Here a failed fetch gives an empty list instead of an exception.
    EXPECT_THAT(Await(tom.invites.FetchPendingGameInvitesAsync({})), IsEmpty());
}

TEST(FriendCodeInput, WhateverIsTypedOrPastedBecomesACode) {
    // Case, blanks and dashes don't matter, a repeated prefix counts once, and only six characters
    // are kept after it: "ab12cd34" loses its "34".
    for (const char* whole : {"jq-ab 12-cd", "ab12cd34", " JQAB12CD\n", "JQ-JQ-AB12CD", "JQ- jq - ab12cd"}) {
        EXPECT_EQ(NormalizeFriendCodeInput(whole), "JQ-AB12CD") << whole;
    }
    EXPECT_EQ(NormalizeFriendCodeInput(""), "JQ-");
    EXPECT_EQ(NormalizeFriendCodeInput("ä1"), "JQ-1");
    // A character typed before, inside or behind the prefix ends up after it.
    for (const char* first : {"cJQ-", "JcQ-", "JQc-"}) EXPECT_EQ(NormalizeFriendCodeInput(first), "JQ-C") << first;
    std::string field = "JQ-";
    // Types key by key into a field that already holds "JQ-". The typed "jq-" merges with that
    // prefix, but the "jq" after "J1" belongs to the code and has to stay.
    for (const char key : std::string("jq-j1jq2d")) field = NormalizeFriendCodeInput(field + key);
    EXPECT_EQ(field, "JQ-J1JQ2D");
}

}  // namespace
}  // namespace quenrel
