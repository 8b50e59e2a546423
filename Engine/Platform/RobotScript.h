// How a robot's script is read: one command a line, and # starts a comment. Words are parted by blanks; "..." and [...]
// hold them together, with \n and \" inside quotes. $name stands for what was remembered under that name.
#pragma once

#include <functional>
#include <map>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Base/Math.h"

namespace quenrel {

// Why a line of the script didn't hold.
struct RobotError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

struct RobotScript {
    using Words = std::vector<std::string>;
    using Memory = std::map<std::string, std::string>;

    // Hands each line to `run`, up to the last or to `quit`; what that throws comes out as a RobotError with the line.
    // `memory` is looked at anew for each.
    static void Play(std::string_view script, const Memory& memory, const std::function<void(const Words&)>& run);

    static double Number(const std::string& word);
    static Vec2 Pixel(const std::string& word);
};

}  // namespace quenrel
