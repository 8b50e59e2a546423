// What flows and routines can wait for besides tasks: co_await NextFrame{}; co_await Seconds{0.1f};
#pragma once

namespace quenrel {

struct NextFrame {};

// After everything visible is drawn; the finished picture can still be read.
struct EndOfFrame {};

// Game time, and real time. However short, the wait ends in a later pass, so that a loop of no time can't hang the
// game.
struct Seconds {
    float seconds;
};
struct RealSeconds {
    float seconds;
};

}  // namespace quenrel
