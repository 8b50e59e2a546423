#include "Engine/Base/Time.h"
#include "Engine/Testing/ScriptedServices.h"
#include "Game/App/ConsentManagerService.h"
#include "Game/Multiplayer/Storage/FirebaseMultiplayerService.h"
#include "Game/Services/Device/Settings.h"
#include "Game/Testing/RunningGame.h"

namespace quenrel {
namespace {

using enum IConsentPlatform::Status;
using Consents = std::vector<AnalyticsConsent>;
const Consents kGranted = {{true, true, true, true}}, kDenied = {{true, false, false, false}};

class ConsentTests : public RunningGame {
protected:
    ~ConsentTests() override { game.reset(); }

    // Up to the frame in which the core starts.
    void Begin(const Adapt& adapt = {}) {
        sink.consents.clear();
        log.emplace();
        Launch([&](Container& services) {
            services.Use<IAnalyticsSink>(sink);
            adapt ? adapt(services) : services.Use<IConsentPlatform>(platform);
        });
        ASSERT_TRUE(game->loop.StepUntil([&] { return log->Count("ready to receive") + log->Count("[CMP]") > 0; }));
    }
    ConsentManagerService& Manager() { return dynamic_cast<ConsentManagerService&>(Get<IConsentManagerService>()); }

    std::optional<LogCapture> log;
    ScriptedAnalytics sink;
    ScriptedConsent platform;
};

TEST_F(ConsentTests, AnalyticsGetsTheFirstStatusThatStandsForTwoSeconds) {
    const struct {
        double reportedAt;
        IConsentPlatform::Status status;
        double appliedAt;
        Consents applied;
        int changes;
    } cases[] = {{1, Obtained, 3, kGranted, 1},
                 {1, NotRequired, 3, kGranted, 1},
                 {1, Required, 2, kDenied, 0},
                 {1, Unknown, 2, kDenied, 0},
                 {5, Obtained, 5, kDenied, 1}};
    for (const auto& [reportedAt, status, appliedAt, applied, changes] : cases) {
        Begin();
        int raised = 0;
        Manager().OnConsentUpdated.Subscribe(this, [&](auto) { ++raised; });
        const double start = Time::Now();
        game->loop.StepFor(reportedAt);
        platform.Report(status);
        platform.Report(status);
        game->loop.StepUntil([&] { return !sink.consents.empty(); });
        EXPECT_NEAR(Time::Now() - start, appliedAt, 0.1);
        game->loop.StepFor(3);
        EXPECT_EQ(sink.consents, applied);
        EXPECT_EQ(raised, changes);
    }
    EXPECT_TRUE(sink.uncaughtIsFatal);
}

TEST_F(ConsentTests, WhatFallsDueWithoutFocusComesWithIt) {
    Begin();
    platform.Report(Obtained);
    game->loop.SetFocus(false);
    game->loop.StepFor(5);
    EXPECT_TRUE(sink.consents.empty());
    game->loop.SetFocus(true);
    game->loop.Step();
    EXPECT_EQ(sink.consents, kGranted);
}

TEST_F(ConsentTests, OnlyAYesInTheSettingsIsConsent) {
    for (const bool yes : {false, true}) {
        Begin([yes](Container& services) { services.Get<Settings>().personalizedAdverts |= yes; });
        game->loop.StepFor(3);
        EXPECT_EQ(sink.consents, yes ? kGranted : kDenied);
    }
}

TEST_F(ConsentTests, TheStoresWaitForACoreThatMayComeAtTheSecondTry) {
    struct Store : FirebaseMultiplayerService {
        Store() : FirebaseMultiplayerService(nullptr) {}
        int starts = 0;
        void Init() override { ++starts; }
    } store;
    sink.status = "UnavailableOther";
    Begin([&](Container& services) { services.Use<IFirebaseMultiplayerService>(store); });
    game->loop.StepFor(3);
    EXPECT_EQ(log->Count("[CMP] Firebase deps missing: UnavailableOther"), 1);
    EXPECT_EQ(store.starts, 0);

    sink.status = IAnalyticsSink::kAvailable;
    for (int i = 0; i < 2; ++i) RunSafe(Manager().InitializeCoreAsync(false), "");
    game->loop.StepFor(3);
    EXPECT_EQ(store.starts, 1);
    EXPECT_EQ(sink.consents, kDenied);
    game.reset();
}

}  // namespace
}  // namespace quenrel
