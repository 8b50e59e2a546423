// Against the server's library, on test time.
#include "Game/Multiplayer/Storage/FirebaseMultiplayerService.h"

#include <fstream>
#include <set>

#include "Engine/Base/Time.h"
#include "Game/Testing/NewPlayer.h"
#include "Game/Testing/TestPlayer.h"

namespace quenrel {
namespace {

using namespace testing;

// Gives its answers one after the other, and then none.
struct ScriptedServer : IGameServer {
    std::vector<HttpAnswer> answers;
    // Index of the next answer, and so the number already given.
    size_t asked = 0;

    Task<HttpAnswer> SendAsync(HttpRequest, CancelToken ct) override {
        if (asked < answers.size()) return FromResult(answers[asked++]);
        // Nobody completes this task, so once the answers run out a request hangs until its token
        // is cancelled.
        return OrCancelled(CompletionSource<HttpAnswer>().GetTask(), ct);
    }
    Task<HttpAnswer> SendAsPlayerAsync(HttpRequest request, CancelToken ct) override { return SendAsync(request, ct); }
    std::string PublicAddress() const override { return {}; }
    Task<std::string> ChannelUrlAsync(std::string url, CancelToken) override { return FromResult(url); }
};

class PartStorageTest : public NewPlayer {
protected:
    // Ready from the start; the test of the time before Init builds a service of its own.
    PartStorageTest() { parts.Init(); }

    std::optional<ApprovedPartJson> Load(int part = 1) { return Await(parts.LoadApprovedPartJson(id, part, {}), 20); }
    bool Upload(std::string json, int part = 1) { return Await(parts.UploadPlayerDrawing(id, part, json), 100); }
    // The wrapping takes 8 bytes, 6 before the filling and 2 after it: 10 gives two x's. `bytes`
    // must be at least 8, or the subtraction wraps around.
    static std::string JsonOfSize(size_t bytes) { return R"({"a":")" + std::string(bytes - 8, 'x') + "\"}"; }

    // The umlaut, the apostrophe and the spaces make the escaping of paths matter.
    const std::string id = "Bär's Fest";
    LogCapture log;
    // The order counts: `mia` is built on the server and `parts` on her storage, so each must be
    // declared after what it uses.
    TestServer server;
    TestPlayer mia{server};
    FirebaseMultiplayerService parts{&mia.storage};
};

TEST_F(PartStorageTest, ApprovedUploadsArePickedAtRandomForTheirOwnPart) {
    EXPECT_TRUE(Upload(R"({"PlayerName":"a"})"));
    EXPECT_TRUE(Upload(R"({"PlayerName":"b"})"));
    // Part 10 begins like part 1, so a match by a bare prefix without the slash would let this one
    // in.
    EXPECT_TRUE(Upload(R"({"PlayerName":"of another part"})", 10));
    // Uploaded but not yet approved, so the folder that is read is still empty.
    EXPECT_FALSE(Load());
    EXPECT_EQ(log.Count("[Firebase] No available files in Drawings/Bär's Fest/Bär's Fest_1/."), 1);

    server.ApproveUploads();
    std::set<std::string> texts;
    // In UTF-8 the umlaut is two bytes, C3 A4, and each is escaped by itself.
    const std::string escaped = "B%C3%A4r%27s%20Fest";
    // With a fair pick between two, the chance that 40 loads miss one of them is 2 / 2^40, far
    // below one in a billion.
    for (int i = 0; i < 40; ++i) {
        const ApprovedPartJson part = Load().value();
        EXPECT_THAT(part.PartPath, MatchesRegex("Drawings%2F" + escaped + "%2F" + escaped + "_1%2F" + escaped +
                                                "_1_[0-9a-f]{32}\\.json"));
        texts.insert(part.Data);
    }
    // The set is sorted, so the order of the picks doesn't matter, and a text from part 10 would
    // show up as a third element.
    EXPECT_THAT(texts, ElementsAre(R"({"PlayerName":"a"})", R"({"PlayerName":"b"})"));
}

TEST_F(PartStorageTest, OneMebibyteIsTheLimitBothWays) {
    EXPECT_FALSE(Upload(JsonOfSize(CloudStorage::LargestObject + 1)));
    EXPECT_EQ(log.Count("JSON file size exceeds 1MB."), 1);
    // The refusal came before the network was asked at all.
    EXPECT_THAT(mia.network.asked, IsEmpty());

    EXPECT_TRUE(Upload(JsonOfSize(CloudStorage::LargestObject)));
    server.ApproveUploads();
    const ApprovedPartJson largest = Load().value();
    EXPECT_EQ(largest.Data.size(), CloudStorage::LargestObject);

    // Written straight to the server's disk, past the check on uploading. The added space keeps
    // the JSON valid, so only the size, now one byte over, can make the load fail.
    std::ofstream(server.options.data / "objects" / UnescapeUrlPart(largest.PartPath), std::ios::app) << ' ';
    EXPECT_FALSE(Load());
    EXPECT_EQ(log.Count("[Firebase] Failed to download JSON from "), 1);
}

TEST_F(PartStorageTest, WithoutAServerBothFailInTimeAndWorkAgainLater) {
    mia.network.state = NetworkState::Off;
    EXPECT_FALSE(Load());
    EXPECT_FALSE(Upload("{}"));

    // Here requests get no answer instead of failing at once, so it is the time limit that has to
    // end them.
    mia.network.state = NetworkState::Silent;
    const double start = Time::RealNow();
    EXPECT_FALSE(Load());
    EXPECT_NEAR(Time::RealNow() - start, 10, 0.2);
    EXPECT_FALSE(Upload("{}"));
    // One from each of the two loads. The uploads don't log this line but their own, counted next.
    EXPECT_EQ(log.Count("[Firebase] HTTP failed: code=0 result=ConnectionError"), 2);
    EXPECT_EQ(log.Count("[Firebase] Error uploading JSON file: "), 2);

    // The same service is used again, which shows that earlier failures leave nothing behind.
    mia.network.state = NetworkState::On;
    EXPECT_TRUE(Upload("{}"));
    server.ApproveUploads();
    EXPECT_TRUE(Load());
}

TEST_F(PartStorageTest, EveryWayToFailSaysWhatItWas) {
    const HttpAnswer list{200, R"({"items":[{"name":"a"}]})"};
    const std::string noList = "Failed to retrieve file list from Drawings/x/x_0/", noFile = "Failed to download JSON";
    // Each case pairs the server's answers, the list first and then the file, with the log lines
    // expected in that order. An item without a name yields an empty one, on which the load gives
    // up silently, so that case expects no line. Items that aren't an array count as an empty
    // list.
    const std::vector<std::pair<std::vector<HttpAnswer>, std::vector<std::string>>> cases = {
        {{{503, "busy"}}, {"code=503 result=ProtocolError", noList}},
        {{{200, ""}}, {noList}},
        {{{200, "<html>"}}, {"Error retrieving file from Drawings/x/x_0/: "}},
        {{{200, R"({"items":7})"}}, {"No available files"}},
        {{{200, R"({"items":[{}]})"}}, {}},
        {{list, {404, "gone"}}, {"o/a?alt=media\nbody=gone", noFile}},
        {{list, {200, ""}}, {noFile}},
        {{}, {noList}},      // cancelled while listing
        {{list}, {noFile}},  // and while downloading
    };
    for (const auto& [answers, expected] : cases) {
        SCOPED_TRACE(PrintToString(expected));
        const LogCapture said;
        ScriptedServer scripted;
        scripted.answers = answers;
        CloudStorage storage(&scripted);
        FirebaseMultiplayerService service(&storage);
        service.Init();
        const CancelSource leave;
        // Ends the cases whose answers run out; the others are through before it fires.
        leave.CancelAfter(1);
        EXPECT_FALSE(Await(service.LoadApprovedPartJson("x", 0, leave.Token()), 1.2));
        // Stops this test on a mismatch, because the loop below indexes both lists by the same
        // number. It also catches a line too many.
        ASSERT_EQ(said.Lines().size(), expected.size());
        for (size_t i = 0; i < expected.size(); ++i) EXPECT_THAT(said.Lines()[i].text, HasSubstr(expected[i]));
    }
}

TEST_F(PartStorageTest, BeforeItsStartItAsksNothingAndIsWaitedForFiveSecondsAtMost) {
    // Init is left out on purpose until the end of the test.
    FirebaseMultiplayerService late(&mia.storage);
    EXPECT_FALSE(Await(late.LoadApprovedPartJson(id, 0, {})));
    EXPECT_FALSE(Await(late.UploadPlayerDrawing(id, 0, "{}")));
    EXPECT_EQ(log.Count("Firebase is not initialized."), 2);
    EXPECT_THAT(mia.network.asked, IsEmpty());

    const double start = Time::RealNow();
    EXPECT_FALSE(Await(late.WaitUntilReady({})));
    // Nothing calls Init during this wait, so it runs to its full limit and gives false.
    EXPECT_NEAR(Time::RealNow() - start, 5, 0.1);

    const CancelSource leave;
    // Two waits on one service: cancelling the first must end that one alone.
    const Task<bool> left = late.WaitUntilReady(leave.Token()), patient = late.WaitUntilReady({});
    leave.Cancel();
    EXPECT_FALSE(Await(left, 0.1));
    // The wait looks at the flag each frame, so it ends soon after Init and not at its deadline.
    late.Init();
    EXPECT_TRUE(Await(patient, 0.1));
}

}  // namespace
}  // namespace quenrel
