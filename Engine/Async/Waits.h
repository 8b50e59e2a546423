// What flows and routines can wait for besides tasks: co_await NextFrame{}; co_await Seconds{0.1f};
#pragma once

#include <coroutine>

namespace quenrel {

struct NextFrame {
    bool await_ready() const { return false; }
    void await_suspend(std::coroutine_handle<> flow) const;
    void await_resume() const {}
};

// After everything visible is drawn; the finished picture can still be read.
struct EndOfFrame {
    bool await_ready() const { return false; }
    void await_suspend(std::coroutine_handle<> flow) const;
    void await_resume() const {}
};

// Game time, and real time. No time, no wait.
struct Seconds {
    float seconds;
    bool await_ready() const { return !(seconds > 0); }
    void await_suspend(std::coroutine_handle<> flow) const;
    void await_resume() const {}
};
struct RealSeconds {
    float seconds;
    bool await_ready() const { return !(seconds > 0); }
    void await_suspend(std::coroutine_handle<> flow) const;
    void await_resume() const {}
};

}  // namespace quenrel
