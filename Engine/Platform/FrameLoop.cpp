#include "Engine/Platform/FrameLoop.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <thread>

#include "Engine/Async/Scheduler.h"
#include "Engine/Base/Time.h"
#include "Engine/Graphics/Camera.h"
#include "Engine/Graphics/Painting/Device.h"
#include "Engine/Tween/Tween.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Passes/UiPainter.h"
#include "Engine/UI/Pointer.h"

namespace quenrel {

namespace {

std::atomic<bool> gPaused = false;
bool gFocused = true;
bool gQuit = false;
int gTargetFrameRate = 60;
int gFullSpeeds = 0;
bool gIsPainted = false;  // the picture shows the present frame

// A frame that took longer, because the machine was busy or asleep, must not make animations jump.
constexpr double kLongestDelta = 0.1;

double Now() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

std::span<const Rect> Paint() {
    gIsPainted = true;
    UiPainter::Paint();
    return Graphics::Paint();
}

}  // namespace

bool AppState::IsPaused() { return gPaused; }

FullSpeed::FullSpeed() { ++gFullSpeeds; }
FullSpeed::~FullSpeed() { --gFullSpeeds; }

FrameLoop::FrameLoop(std::unique_ptr<IWindow> window) : _window(std::move(window)) {
    Time::Reset();
    Scheduler::Reset();
    Tweens::Reset();
    Pointer::Reset();
    gPaused = false;
    gFocused = true;
    gQuit = false;
    if (!_window) {
        Screen::Set(1920, 1080, {0, 0, 1920, 1080});  // not that of the last window
        return;
    }
    _window->MakeCurrent();
    Graphics::Start(_window->KeepsPicture());
    Scheduler::SetWakeUp([this] { _window->WakeUp(); });
}

FrameLoop::~FrameLoop() {
    Scheduler::SetWakeUp(nullptr);
    Scheduler::Reset();
    _world.End();
    Tweens::Reset();
    if (_window) Graphics::Stop();
}

bool FrameLoop::Frame(double delta) {
    Time::BeginFrame(static_cast<float>(delta), static_cast<float>(delta));
    if (_window) {
        const IWindow::Events events = _window->Poll();
        if (events.quit) whenToldToEnd();
        if (events.closePressed) whenClosePressed();
        if (events.pauseChanged) SetPaused(events.paused);
        if (events.focusChanged) SetFocus(events.focused);
    }
    Pointer::Update();
    _world.RunUpdates();
    _world.Routines().Step();
    Scheduler::RunFrame();
    Tweens::Step(Time::Delta(), Time::UnscaledDelta());
    _world.RunLateUpdates();
    Canvas::UpdateAll();
    std::span<const Rect> changed;
    gIsPainted = false;
    if (_window && Time::Frame() % paintEvery == 0) changed = Paint();
    _world.Routines().EndOfFrame();
    Scheduler::RunEndOfFrame();
    if (!changed.empty()) _window->Present(changed);
    _world.FreeDestroyed();
    return !changed.empty();
}

void FrameLoop::SetFocus(bool focused) {
    if (std::exchange(gFocused, focused) == focused) return;
    if (!focused) Pointer::CancelAll();
    if (focused && _window) Graphics::DoubtPictures();
    _world.NotifyFocus(focused);
}

void FrameLoop::SetPaused(bool paused) {
    if (gPaused.exchange(paused) == paused) return;
    if (paused) Pointer::CancelAll();
    _world.NotifyPause(paused);
}

void FrameLoop::Step(double seconds) {
    Time::UseTestClock(true);
    Frame(seconds);
}

void FrameLoop::StepFor(double seconds) {
    constexpr double kFrame = 1.0 / 60;
    for (double left = seconds; left > 1e-9; left -= kFrame) Step(std::min(left, kFrame));
}

bool FrameLoop::StepUntil(const std::function<bool()>& condition, double seconds) {
    const double end = Time::Now() + seconds;
    while (!condition()) {
        if (Time::Now() >= end) return false;
        Step();
    }
    return true;
}

void FrameLoop::End() { gQuit = true; }
bool FrameLoop::IsEnding() { return gQuit; }

void FrameLoop::Run() {
    Time::UseTestClock(false);
    double last = Now();
    double beat = last;  // when a frame is due
    while (!gQuit) {
        const bool wasPaused = gPaused;
        const double start = Now();
        const bool isMoving = Frame(std::min(start - last, kLongestDelta));
        last = wasPaused != gPaused ? Now() : start;
        // Beats follow each other evenly, however late the loop wakes. They begin anew where input has woken it early,
        // and where a long frame took the place of others, which aren't caught up.
        const double length = 1.0 / (gPaused && gFullSpeeds == 0 ? 4 : gTargetFrameRate);
        if (start < beat || start > beat + length) beat = start;
        beat += length;
        const double left = beat - Now();
        if (left <= 0) continue;
        // After a quiet frame input wakes the loop: the first touch is drawn at once, not with the next beat. While the
        // picture moves there is one frame a beat, however often the devices report.
        if (isMoving) {
            std::this_thread::sleep_for(std::chrono::duration<double>(left));
        } else {
            _window->Wait(left);
        }
    }
}

void FrameLoop::SetTargetFrameRate(int framesPerSecond) { gTargetFrameRate = std::clamp(framesPerSecond, 10, 240); }

Rgba8 FrameLoop::ReadPixel(int x, int y) {
    if (!gIsPainted) Paint();
    return Graphics::ReadPixel(x, y);
}

Bitmap FrameLoop::ReadPicture() {
    if (!gIsPainted) Paint();
    return Graphics::ReadPicture();
}

}  // namespace quenrel
