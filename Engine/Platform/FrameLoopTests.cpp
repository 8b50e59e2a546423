/*
 * Runs a real FrameLoop on a scripted window and judges it by the waits it asks for. Poll hands
 * out the scripted events, Wait records its length in a vector that belongs to the test, and the
 * size of that vector picks the next events. The vector must therefore outlive the loop.
 */
#include "Engine/Platform/FrameLoop.h"

#include <gmock/gmock.h>

#include <thread>

namespace quenrel {
namespace {

constexpr double kTooLong = 0.01;

// Nothing moves there, so the loop waits after every frame, and each wait takes longer than it was meant to.
class DrowsyWindow : public IWindow {
public:
    // What it tells in each frame; at last that the game is to end.
    DrowsyWindow(std::vector<Events> events, std::vector<double>& waits) : _events(std::move(events)), _waits(waits) {}

    // The count of waits so far is the index, so events move on only when the loop has waited.
    Events Poll() override { return _waits.size() < _events.size() ? _events[_waits.size()] : Events{.quit = true}; }
    void Wait(double seconds) override {
        _waits.push_back(seconds);
        std::this_thread::sleep_for(std::chrono::duration<double>(seconds + kTooLong));
    }
    void WakeUp() override {}
    void MakeCurrent() override { _offscreen->MakeCurrent(); }
    void Present(std::span<const Rect>) override {}

private:
    std::unique_ptr<IWindow> _offscreen = OpenOffscreen(16, 16);
    std::vector<Events> _events;
    std::vector<double>& _waits;
};

TEST(FrameLoopTest, WhoWakesLateWaitsLessForTheNextBeat) {
    std::vector<double> waits;
    FrameLoop loop(std::make_unique<DrowsyWindow>(std::vector<IWindow::Events>(10), waits));
    loop.Run();
    // A beat is about 16.7 ms and each wait oversleeps by 10 ms, so a loop that makes up for it
    // must ask for less than 6.7 ms at least once.
    EXPECT_LT(std::ranges::min(waits), 1.0 / 60 - kTooLong);
}

TEST(FrameLoopTest, AMinimisedWindowIsSlowButNotWhileFullSpeedIsAskedFor) {
    using Events = IWindow::Events;
    const Events minimised{.pauseChanged = true, .paused = true}, restored{.pauseChanged = true};
    const Events closed{.closePressed = true};
    std::vector<double> waits;
    FrameLoop loop(std::make_unique<DrowsyWindow>(
        std::vector{minimised, Events{}, closed, Events{}, restored, minimised, closed}, waits));
    std::optional<FullSpeed> saving;
    // The first close asks for full speed and the second gives it back. That is why the minimised
    // sixth frame is still fast and the seventh is slow again. The eighth wait belongs to the
    // frame that quits, and its length doesn't matter.
    loop.whenClosePressed = [&] { saving ? saving.reset() : void(saving.emplace()); };
    loop.Run();
    std::vector<bool> isSlow;
    for (const double wait : waits) isSlow.push_back(wait > 0.1);
    EXPECT_THAT(isSlow, testing::ElementsAre(true, true, false, false, false, false, true, testing::_));
}

}  // namespace
}  // namespace quenrel
