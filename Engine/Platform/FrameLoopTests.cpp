#include "Engine/Platform/FrameLoop.h"

#include <gtest/gtest.h>

#include <thread>

namespace quenrel {
namespace {

constexpr double kTooLong = 0.01;

// Nothing moves there, so the loop waits after every frame, and each wait takes longer than it was meant to.
class DrowsyWindow : public IWindow {
public:
    explicit DrowsyWindow(std::vector<double>& waits) : _waits(waits) {}

    Events Poll() override { return {.quit = _waits.size() == 10}; }
    void Wait(double seconds) override {
        _waits.push_back(seconds);
        std::this_thread::sleep_for(std::chrono::duration<double>(seconds + kTooLong));
    }
    void WakeUp() override {}
    void MakeCurrent() override { _offscreen->MakeCurrent(); }
    void Present(std::span<const Rect>) override {}

private:
    std::unique_ptr<IWindow> _offscreen = OpenOffscreen(16, 16);
    std::vector<double>& _waits;
};

TEST(FrameLoopTest, WhoWakesLateWaitsLessForTheNextBeat) {
    std::vector<double> waits;
    FrameLoop loop(std::make_unique<DrowsyWindow>(waits));
    loop.Run();
    EXPECT_LT(std::ranges::min(waits), 1.0 / 60 - kTooLong);
}

}  // namespace
}  // namespace quenrel
