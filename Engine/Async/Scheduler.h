// Where waiting flows go on. Everything runs on the main thread; any thread may hand something over.
#pragma once

#include <functional>

namespace quenrel {

struct Scheduler {
    // Runs the action on the main thread in a later pass, never inside this call. From any thread. In order, all of
    // them in one frame: this is not the game's own dispatcher.
    static void Post(std::function<void()> action);
    // The same, but not before the next frame, at the end of this frame, or when game time or the real clock reaches
    // `time`. Main thread only.
    static void PostNextFrame(std::function<void()> action);
    static void PostEndOfFrame(std::function<void()> action);
    static void PostAtGameTime(double time, std::function<void()> action);
    static void PostAt(double time, std::function<void()> action);

    static bool IsMainThread();
    // Called by Post from other threads, so that a sleeping window wakes up. It must not post itself.
    static void SetWakeUp(std::function<void()> wakeUp);

    // --- the frame loop's part -------------------------------------------------------------------------------------
    // What became ready, until nothing is left. With test time, that includes all work of other threads: what a frame
    // does then never depends on how fast the machine is.
    static void RunFrame();
    static void RunEndOfFrame();
    // Drops every flow that still waits, running the clean-up of its scopes but nothing after its wait.
    // The calling thread is the main thread from here on.
    static void Reset();
};

}  // namespace quenrel
