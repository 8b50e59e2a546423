// The one door to time: everything that moves, moves in Step.
//
// A frame: input, focus and pause; started and updates; routines; resumed flows; tweens; late updates; layout; drawing;
// end-of-frame waits, which can still read the finished picture; present; free what was destroyed.
#pragma once

#include <functional>
#include <memory>

#include "Engine/Platform/Window.h"
#include "Engine/Scene/World.h"

namespace quenrel {

class FrameLoop {
public:
    // Without a window nothing is drawn: enough for most tests.
    explicit FrameLoop(std::unique_ptr<IWindow> window = nullptr);
    ~FrameLoop();

    // One frame of test time: nothing depends on the machine's speed, since background work is finished first.
    void Step(double seconds = 1.0 / 60);
    void StepFor(double seconds);  // many frames
    // Steps until it is so, or gives up after this much game time.
    bool StepUntil(const std::function<bool()>& condition, double seconds = 10);

    // Real time, until End. Sleeps between frames; input wakes it.
    void Run();
    static void End();
    static bool IsEnding();
    // The window's close button. Who asks the player first puts a question in place of this.
    std::function<void()> whenClosePressed = End;
    // Ctrl+C, or a desktop that closes. Nobody can be asked, but there is time to save.
    std::function<void()> whenToldToEnd = End;
    static void SetTargetFrameRate(int framesPerSecond);

    // Off screen, who looks at few frames can save the others' painting. Reading a picture paints it all the same.
    int paintEvery = 1;

    // What the window tells the game when another one comes to the front, or goes.
    void SetFocus(bool focused);
    void SetPaused(bool paused);
    // One pixel, or all, of the finished picture. Only at the end of a frame (after an EndOfFrame wait) or between
    // frames.
    static Rgba8 ReadPixel(int x, int y);
    static Bitmap ReadPicture();

private:
    bool Frame(double delta);  // true when the picture has changed

    std::unique_ptr<IWindow> _window;
    World _world;
};

// While one lives, also a minimised game runs at full speed. Saving needs frames, and somebody waits for the end.
class FullSpeed {
public:
    FullSpeed();
    ~FullSpeed();
    FullSpeed(const FullSpeed&) = delete;
};

// The application's state, from any thread: not paused at the start, changed only by real events.
struct AppState {
    static bool IsPaused();
};

}  // namespace quenrel
