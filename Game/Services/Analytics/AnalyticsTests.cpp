/*
 * Tests how events are cleaned, thinned out, batched and retried. One fixture puts
 * FirebaseAnalyticsService between a scripted sink and itself as the lifecycle; the other plays
 * the game server for ServerAnalytics and answers with whatever status a test has set. Time passes
 * by stepping the loop, so waits of minutes need no real ones. The last test runs the game and
 * looks in the server's event files.
 */
#include <nlohmann/json.hpp>

#include "Engine/Base/Time.h"
#include "Engine/Testing/ScriptedServices.h"
#include "Game/Infrastructure/Runtime/IAppLifecycleState.h"
#include "Game/Services/Analytics/FirebaseAnalyticsService.h"
#include "Game/Services/Analytics/ServerAnalytics.h"
#include "Game/Social/Cloud/IGameServer.h"
#include "Game/Testing/NewPlayer.h"
#include "Game/Testing/RunningGame.h"

namespace quenrel {
namespace {

using Params = std::vector<AnalyticsParam>;

class AnalyticsTests : public NewPlayer, public IAppLifecycleState {
protected:
    AnalyticsTests() { analytics.Initialize(); }
    bool IsPaused() const override { return false; }
    bool HasFocus() const override { return hasFocus; }

    // Takes a point on the unscaled clock, not a duration, so the calls in a test must go forward
    // in time.
    void At(double second) { loop.Step(second - Time::UnscaledNow()); }
    // Empties the sink, so each call returns only what came since the one before. The events'
    // names are dropped.
    std::vector<Params> Sent() {
        std::vector<Params> all;
        for (auto& [name, params] : std::exchange(sink.events, {})) all.push_back(params);
        return all;
    }

    LogCapture log;
    bool hasFocus = true;
    ScriptedAnalytics sink;
    FirebaseAnalyticsService analytics{&sink, this};
};

TEST_F(AnalyticsTests, StepsAreThinnedOutAndUndosCountedTogether) {
    // 10 is sent with a count of 1. 11 is too soon to count, 13 counts but comes only 3 seconds
    // after the last event, and 16 sends both 13 and itself. The empty drawing id is left out of
    // the parameters.
    for (const int second : {10, 11, 13, 16}) {
        At(second);
        analytics.LogUndo("", second);
    }
    EXPECT_EQ(Sent(), (std::vector<Params>{{{"step_number", 10}, {"undo_count", 1}},
                                           {{"step_number", 16}, {"undo_count", 2}}}));
    for (const int second : {20, 23, 26}) {
        At(second);
        analytics.LogStepCompleted("", second);
    }
    EXPECT_EQ(Sent(), (std::vector<Params>{{{"step_number", 20}}, {{"step_number", 26}}}));
}

TEST_F(AnalyticsTests, WhatTheBackEndCannotTakeIsCutOrLeftOut) {
    const std::string x95(95, 'x');
    // The limit is 96 units: after 95 an "ä" still fits, while the elephant needs two and is left
    // out together with the "y" behind it.
    const std::pair<std::string, std::string> cases[] = {
        {" a\tb\x7f ", "ab"}, {x95 + "yz", x95 + "y"}, {x95 + "äö", x95 + "ä"},
        {x95 + "🐘y", x95},   {"\x01\x02", ""},        {"  ", ""},
    };
    for (const auto& [text, kept] : cases) {
        analytics.LogDrawingStarted(text);
        EXPECT_EQ(Sent().at(0), (kept.empty() ? Params{} : Params{{"drawing_id", kept}})) << text;
    }
    // Only the parameter that is not a number is lost; the event still goes out with the others.
    analytics.LogDrawingCompleted("Cat", std::nan(""), 0.5f);
    EXPECT_EQ(Sent().at(0), (Params{{"drawing_id", "Cat"}, {"accuracy", 0.5}}));
}

TEST_F(AnalyticsTests, AnAgeIsOnlyEverAGroup) {
    // Six ages make four events, as 0 and 121 are out of range and send nothing.
    for (const int age : {0, 12, 13, 17, 18, 121}) analytics.ProfileAgeUpdated(age);
    const auto group = [](const char* name, int adult) { return Params{{"age_group", name}, {"is_adult", adult}}; };
    EXPECT_EQ(Sent(), (std::vector{group("under_13", 0), group("13_17", 0), group("13_17", 0), group("18_plus", 1)}));
}

TEST_F(AnalyticsTests, NothingBeforeTheStartOrWithoutThePlayer) {
    // This one was never initialized; the fixture's own is, but has lost the focus.
    FirebaseAnalyticsService(&sink, this).DadiZazeComplete(true);
    hasFocus = false;
    analytics.DadiZazeComplete(true);
    hasFocus = true;
    loop.Step();
    EXPECT_TRUE(sink.events.empty());
}

class ServerAnalyticsTests : public NewPlayer, public IGameServer {
protected:
    std::string PublicAddress() const override { return ""; }
    Task<HttpAnswer> SendAsync(HttpRequest, CancelToken) override { return {}; }
    Task<std::string> ChannelUrlAsync(std::string, CancelToken) override { return {}; }
    Task<HttpAnswer> SendAsPlayerAsync(HttpRequest request, CancelToken) override {
        ++requests;
        // Status 0 stands for no answer at all, which the sender meets as an exception instead of
        // a status.
        if (status == 0) throw NetworkError("away");
        const auto body = nlohmann::json::parse(request.body);
        if (status == 200) arrived.insert(arrived.end(), body["events"].begin(), body["events"].end());
        return FromResult(HttpAnswer{.status = status});
    }
    // Goes in steps of one second, so that a wait begun during the stretch can also end within it.
    void Pass(int seconds) {
        for (int i = 0; i < seconds; ++i) loop.Step(1);
    }

    int status = 200, requests = 0;
    std::vector<nlohmann::json> arrived;
    ServerAnalytics sink{this};
};

TEST_F(ServerAnalyticsTests, EventsGoTogether) {
    sink.Log("first", {{"text", "\"ä"}, {"whole", 7}, {"number", 0.5}});
    sink.Log("second", {});
    EXPECT_EQ(requests, 0);
    Pass(10);
    EXPECT_EQ(requests, 1);
    ASSERT_EQ(arrived.size(), 2u);
    // The parser keeps an object's keys in alphabetical order, hence not the order in which they
    // were logged.
    EXPECT_EQ(arrived[0]["params"].dump(), R"({"number":0.5,"text":"\"ä","whole":7})");
    EXPECT_EQ(arrived[1]["name"], "second");
    EXPECT_NEAR(arrived[1]["time"].get<double>(), static_cast<double>(WallClock::UnixSeconds()), 600);
}

TEST_F(ServerAnalyticsTests, WhileTheServerIsAwayTheNewestWaitAndItIsSeldomAsked) {
    for (const int trouble : {0, 429, 503}) {
        status = trouble;
        requests = 0;
        arrived.clear();
        for (int i = 0; i < 900; ++i, loop.Step(1)) sink.Log(std::to_string(i), {});
        // The pauses double from 4 seconds up to 120, which makes about 12 requests in 900
        // seconds.
        EXPECT_LT(requests, 15);
        status = 200;
        // Longer than the longest pause, so the next try surely falls within it.
        Pass(130);
        ASSERT_GE(arrived.size(), ServerAnalytics::kMostWaiting);
        // A batch that is being retried has already left the queue, so it can arrive on top of the
        // full 500.
        EXPECT_LE(arrived.size(), ServerAnalytics::kMostWaiting + ServerAnalytics::kLargestBatch);
        EXPECT_EQ(arrived.back()["name"], "899");
    }
}

TEST_F(ServerAnalyticsTests, WhatTheServerRefusesHoldsNothingUp) {
    status = 400;
    sink.Log("refused", {});
    // Outlasts the two seconds of gathering, so the refused event goes in a batch of its own
    // before the status changes.
    Pass(3);
    status = 200;
    sink.Log("next", {});
    Pass(10);
    ASSERT_EQ(arrived.size(), 1u);
    EXPECT_EQ(arrived[0]["name"], "next");
}

using CountedGameTests = RunningGame;

TEST_F(CountedGameTests, WhatIsPlayedReachesTheServer) {
    Launch();
    // The sleep after the tap gives the event time to be gathered and sent.
    Play("sleep 2\ntap GroupView_PixelArt\nsleep 3");
    std::string recorded;
    for (const auto& file : std::filesystem::directory_iterator(server.options.data / "events"))
        recorded += Files::Read(file);
    EXPECT_THAT(recorded, testing::HasSubstr("unlock_group_click"));
    EXPECT_THAT(recorded, testing::HasSubstr(R"("group_id":"PixelArt")"));
}

}  // namespace
}  // namespace quenrel
