#include "Game/Services/Adverts/AdvertBreak.h"

#include "Engine/Testing/TestWorld.h"
#include "Game/Infrastructure/Runtime/IAppLifecycleState.h"

namespace quenrel {
namespace {

// With a player who can go away, and an advert that nobody closes.
class AdvertBreakTests : public TestWorld, IAppLifecycleState, IAdService {
protected:
    bool IsPaused() const override { return isPaused; }
    bool HasFocus() const override { return true; }
    void Initialize() override {}
    bool IsReady() const override { return true; }
    Task<bool> ShowInterstitialAsync(CancelToken ct, InterstitialSlot) override {
        ++asked;
        if (isBroken) throw std::runtime_error("no network");
        return OrCancelled(closed.GetTask(), ct);
    }

    bool isPaused = false, isBroken = false;
    int asked = 0;
    CompletionSource<bool> closed;
    CancelSource visit;
    AdvertBreak adverts{this, this};
    LogCapture log;
};

TEST_F(AdvertBreakTests, NothingIsShownToAPlayerWhoIsAway) {
    isPaused = true;
    EXPECT_TRUE(adverts.ShowAsync(InterstitialSlot::Start, visit.Token()).IsDone());
    EXPECT_EQ(asked, 0);
}

TEST_F(AdvertBreakTests, ABrokenServiceIsLoggedAndTheScreenGoesOn) {
    isBroken = true;
    EXPECT_FALSE(adverts.ShowAsync(InterstitialSlot::Start, visit.Token()).Result());
    EXPECT_EQ(log.Count("no network"), 1);
}

TEST_F(AdvertBreakTests, LeavingEndsTheAdvertAndTheWaitAsCancelled) {
    const Task<bool> advert = adverts.ShowAsync(InterstitialSlot::Complete, visit.Token(), 45);
    isPaused = true;
    const Task<> wait = adverts.WaitForPlayerAsync(visit.Token());
    Frame();
    ASSERT_FALSE(advert.IsDone() || wait.IsDone());
    visit.Cancel();
    for (int i = 0; i < 5; ++i) Frame();
    EXPECT_TRUE(advert.IsCancelled());
    EXPECT_TRUE(wait.IsCancelled());
    EXPECT_TRUE(log.Lines().empty());
}

}  // namespace
}  // namespace quenrel
