// Kills, a full disk, and requests that make no sense.
#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

#include <random>
#include <set>

#include "Engine/Base/Log.h"
#include "Engine/Testing/FullDisk.h"
#include "Server/Storage/PrivateFiles.h"
#include "Server/Testing/TestPostgres.h"
#include "Server/Testing/TestServer.h"

namespace quenrel::server {
namespace {

// Puts the server under conditions it can't choose: killed in the middle of writing, fed with
// damaged requests, and left without disk space. The kill test forks a child that runs the server
// and reports each answer through a pipe; the parent kills it, restarts the server on the same
// data and checks that every reported answer still holds. The mutation test changes sound requests
// at random and demands an answer below 500 and a silent log. The last test compares what is
// stored before, during and after a full disk.
const std::string kUploads = "/v0/b/quenrel/o?name=player_battles/", kUploaded = "/v0/b/quenrel/o/player_battles/";
const std::string kRecording = json{{"lines", std::string(20'000, 'x')}}.dump();

class Hardship : public testing::TestWithParam<bool>, public TestServer {
protected:
    Hardship() : TestServer(GetParam() ? TestPostgres::Emptied().Url() : "") {}

    // Newcomers go through these steps with the host until the process is killed. Each answer is told on the pipe.
    enum Step { SignedUp, Asked, Accepted, Uploaded };
    // Travels through the pipe as plain bytes, so it may hold no pointers or strings. It is far
    // smaller than PIPE_BUF, so a kill leaves either a whole record or none.
    struct Answered {
        // One more than the 28 and 64 characters copied in, so the zeroed last byte ends the text.
        char uid[29], idToken[65];
        Step step;
    };
    // Runs in the forked child and must never return into the test framework's copy there. So
    // failures and exceptions leave through _exit, which the parent tells from a kill by the
    // status.
    [[noreturn]] void WriteUntilKilled(const Account& host, int pipe) try {
        // If the test itself dies, the child goes too instead of waiting in pause for ever.
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        Restart();
        // The host can have 200 friends, so a further guest could not be accepted. After the last
        // one the child just waits for its kill.
        for (int i = 0; i < 200; ++i) {
            const Account guest = SignUp();
            Answered answered{};
            guest.uid.copy(answered.uid, 28);
            guest.idToken.copy(answered.idToken, 64);
            // Called only once the answer is there, so each record on the pipe is something the
            // server has promised to keep. The reverse doesn't hold: a step may be done but not
            // yet told.
            const auto tell = [&](Step step, const std::string& outcome) {
                answered.step = step;
                if (outcome != "ok" || write(pipe, &answered, sizeof answered) < 0) _exit(1);
            };
            tell(SignedUp, "ok");
            tell(Asked, Do(guest, "sendRequest", host));
            tell(Accepted, Do(host, "acceptIncoming", guest));
            tell(Uploaded, Post(kUploads + guest.uid + ".json", kRecording, guest.idToken).Outcome());
        }
        for (;;) pause();
    } catch (...) {
        _exit(1);
    }

    Account anna = SignUp(), ben = SignUp();
    // Read after the server has started, for reading uploads back below.
    std::string key = Files::Read(options.data / "moderator.key");
    // A fixed seed, so the delays before the kills repeat from run to run.
    std::mt19937 random{14};
};

INSTANTIATE_TEST_SUITE_P(Sqlite, Hardship, testing::Values(false));
INSTANTIATE_TEST_SUITE_P(PostgresTogether, Hardship, testing::Values(true));

TEST_P(Hardship, WhatWasAnsweredOutlivesAHundredKills) {
    for (int round = 0; round < 100; ++round) {
        const Account host = SignUp();
        // The server is closed before the fork, so the child doesn't inherit its open database and
        // both never work on the same connection.
        api.reset();
        int ends[2], status = 0;
        ASSERT_EQ(pipe(ends), 0);
        const pid_t child = fork();
        ASSERT_GE(child, 0);
        if (child == 0) WriteUntilKilled(host, ends[1]);
        // While the parent held this end too, read would never report the end of the pipe after
        // the child's death.
        close(ends[1]);

        std::map<std::string, Answered> guests;
        // Kills after 1 to 8 answers. A guest has four steps, so the kills fall on each step of
        // the first two guests.
        int untilKill = 1 + round % 8;
        // Reading goes on after the kill until the pipe is empty, as answers told in the meantime
        // count as well. The counter is then below zero, so there is no second kill. A later
        // record of a guest replaces the earlier one.
        for (Answered answered; read(ends[0], &answered, sizeof answered) > 0;) {
            guests[answered.uid] = answered;
            if (--untilKill != 0) continue;
            // Up to 1.5 milliseconds more, so that the kill hits the following step at different
            // points.
            usleep(random() % 1500);
            kill(child, SIGKILL);
        }
        close(ends[0]);
        waitpid(child, &status, 0);
        // A child that failed by itself exits with 1 and stops the test here.
        ASSERT_TRUE(WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL);

        Restart();
        const auto database = Database();
        for (const auto& [uid, answered] : guests) {
            const Account guest{uid, answered.idToken};
            Do(guest, "removeFriend", guest);  // changes nothing, but waits for a commit that is still on its way
            // The step that was under way may be there too, but then whole.
            const std::string states[] = {",", "outgoing,incoming", "friends,friends", "friends,friends",
                                          "friends,friends"};
            // After Asked, index 1, either "outgoing,incoming" or "friends,friends" is right, as
            // the acceptance may have been under way. One side changed without the other matches
            // nothing. The fifth entry keeps step + 1 in range for Uploaded.
            EXPECT_THAT(Sees(guest, host) + "," + Sees(host, guest),
                        testing::AnyOf(states[answered.step], states[answered.step + 1]));
            const Answer upload = Get(kUploaded + uid + ".json", key);
            // An upload may be missing only if its answer was never told, and one that is there
            // must be complete.
            EXPECT_TRUE(upload.body == kRecording || (answered.step < Uploaded && upload.status == 404));
            if (upload.status == 404) continue;
            // The file and its row must have survived together, with the row naming the guest as
            // its owner.
            EXPECT_EQ(database->Text("SELECT uid FROM uploads JOIN players ON id = player WHERE uploads.name = $1",
                                     {"player_battles/" + uid + ".json"}),
                      uid);
        }
    }
}

// A longer run, with other mutations: QUENREL_MUTATIONS=1000000 ./test --sanitize Mutated
TEST_P(Hardship, MutatedRequestsGetAClearAnswerAndHarmNobody) {
    const char* asked = std::getenv("QUENREL_MUTATIONS");
    const int mutations = asked ? std::atoi(asked) : 5000;
    // Seeding with the count makes a run repeatable with the same number, while another number
    // brings other mutations.
    random.seed(mutations);
    const Account cleo = SignUp(), dora = SignUp();
    // Nearly all the requests speak for anna, so this friendship between two others must be
    // untouched at the end.
    Befriend(cleo, dora);
    Befriend(cleo, anna);

    const std::string bearer = "Bearer " + anna.idToken, device(32, 'e');
    std::vector<Request> sound = {
        {"POST", "/v1/auth/token", "", "", json{{"refreshToken", anna.refreshToken}}.dump(), ""},
        {"POST", "/v1/events", bearer, "", R"({"events":[{"name":"a","params":{"b":[1.5,null]},"time":18}]})", ""},
        {"POST", kUploads + "a%2Fb.json", bearer, "", R"({"a":[{"b":"c"}]})", ""},
        {"GET", kUploaded + "a%2Fb.json?alt=media", "Bearer " + key, "", "", ""},
        {"GET", "/v0/b/quenrel/o?prefix=player_battles%2Fa&pageToken=player_b", "Bearer " + key, "", "", ""},
        {"GET", "/join?invite=eu%7CDen&pwd=x&did=Ship", "", "", "", "", "de-AT,de;q=0.9"},
        {"GET", "/v1/push/next", "", device, "", ""},
        CallOf(anna, "avatar_saveCurrent", {{"avatarJson", R"({"schemaVersion":1,"layers":[{"alias":"Hat"}]})"}}),
        CallOf(anna, "friends_setCustomDisplayName", {{"displayName", "Änna"}}),
        CallOf(anna, "friends_resolveCode", {{"code", "jq-abc123"}}),
        CallOf(anna, "friends_registerPushToken", {{"token", device}}),
        CallOf(anna, "friends_sendGameInvite", InvitationTo(cleo)),
        CallOf(anna, "friends_respondGameInvite", {{"inviteId", "x"}, {"response", "declined"}}),
        CallOf(cleo, "friends_fetchSnapshot"),
        CallOf(cleo, "friends_fetchPendingGameInvites"),
    };
    for (const char* what : {"sendRequest", "cancelOutgoing", "block", "unblock"}) {
        sound.push_back(CallOf(anna, std::string("friends_") + what, {{"otherUid", ben.uid}}));
    }
    // Fragments that break quoting, escapes, paths, numbers or nesting. The zero byte is written
    // as a list, because as a plain literal it would give an empty string.
    const std::string pieces[] = {"\"",
                                  "\\",
                                  "\\\"",
                                  "\\u0000",
                                  "\\ud800",
                                  "\\\\ud800",
                                  "\xff",
                                  {'\0'},
                                  "%",
                                  "%00",
                                  "%2F",
                                  "../",
                                  "'",
                                  "$1",
                                  "null",
                                  "[]",
                                  "{}",
                                  "1e999",
                                  "-",
                                  ",",
                                  "&",
                                  std::string(300, '['),
                                  std::string(300, 'x')};

    const LogCapture log;
    std::set<int> statuses;
    for (int i = 0; i < mutations; ++i) {
        Request request = sound[random() % sound.size()];
        for (int changes = 1 + random() % 2; changes > 0; --changes) {
            // Repeating a part raises its chance: of eight picks three change the body and two the
            // target.
            std::string* parts[] = {&request.body,   &request.body,          &request.body,        &request.target,
                                    &request.target, &request.authorization, &request.deviceToken, &request.languages};
            std::string& text = *parts[random() % std::size(parts)];
            // The position may be the very end, which appends. The length is 0 to 14 and often 0,
            // which inserts without removing; replace cuts it off at the end of the text.
            const size_t at = random() % (text.size() + 1), length = random() % 3 * (random() % 8);
            // Two times in three a piece goes in, otherwise one random byte or nothing at all.
            text.replace(at, length,
                         random() % 3 ? pieces[random() % std::size(pieces)] : std::string(random() % 2, random()));
        }
        const auto answer = Begin(request);
        // One millisecond per hundred requests lets waiting work go on, yet 5000 mutations take
        // only 50, so anna's token doesn't expire on the way.
        if (i % 100 == 0) Pass(1);
        if (!*answer) continue;  // a poll
        statuses.insert((*answer)->status);
        ASSERT_LT((*answer)->status, 500) << request.target << request.body;
        ASSERT_TRUE((*answer)->contentType != "application/json" || json::accept((*answer)->body)) << (*answer)->body;
    }
    // Shows that the mutations got past the first checks: if all were refused alike, the test
    // would prove little.
    EXPECT_THAT(statuses, testing::IsSupersetOf({200, 400, 401, 403, 404, 409}));
    EXPECT_THAT(log.Lines(), testing::IsEmpty());
    EXPECT_EQ(Sees(cleo, dora), "friends");
}

TEST(FullServerDisk, RefusesWritesWholeGoesOnReadingAndRecovers) {
    TestServer server;
    const Account anna = server.SignUp(), ben = server.SignUp();
    server.Do(anna, "sendRequest", ben);
    const std::string events =
        json{{"events", {{{"name", kRecording}, {"params", json::object()}, {"time", 1}}}}}.dump();
    // One write of each kind: a link, an account, an uploaded file and a line of events. The same
    // four run on the full disk and again afterwards.
    const auto writeAll = [&] {
        return std::vector{server.Do(ben, "acceptIncoming", anna), server.Post("/v1/auth/anonymous", "{}").Outcome(),
                           server.Post(kUploads + "a.json", kRecording, anna.idToken).Outcome(),
                           server.Post("/v1/events", events, anna.idToken).Outcome()};
    };

    const LogCapture log;
    std::optional<FullDisk> full(1000);
    // Lets the server's own regular work meet the full disk too, not just the requests.
    server.Pass(kMinute);
    const std::vector refused = writeAll();
    // Reading must still work while nothing can be written. The refused acceptance has to leave
    // both sides as they were.
    const std::string seen = server.Sees(anna, ben) + "," + server.Sees(ben, anna);
    const Path objects = server.options.data / "objects";
    EXPECT_THROW(WriteNewFile(objects / "a.json", kRecording), IoError);
    full.reset();
    EXPECT_THAT(refused, testing::Each("503 unavailable"));
    EXPECT_EQ(seen, "outgoing,incoming");
    // Neither the refused upload nor the failed WriteNewFile may leave a partial file behind.
    EXPECT_TRUE(std::filesystem::is_empty(objects));
    // For a file this means a size of zero: it was created, but no part of the refused line stayed
    // in it.
    EXPECT_TRUE(std::filesystem::is_empty(server.options.data / "events/2027-01-15.jsonl"));
    EXPECT_EQ(log.Count(anna.idToken), 0);
    // The request is still pending, so accepting it now succeeds, along with the other three,
    // without a restart.
    EXPECT_THAT(writeAll(), testing::Each("ok"));
}

}  // namespace
}  // namespace quenrel::server
