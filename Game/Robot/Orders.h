// What the robot's stage and a player's process say to each other, one line of JSON each. The stage sends the set-up,
// and from then on an order for every report.
#pragma once

#include <optional>

#include "Engine/Base/Time.h"
#include "Engine/Platform/RobotScript.h"
#include "Game/Robot/Parcel.h"

namespace quenrel {

inline constexpr double kTurnSeconds = 0.05;
inline constexpr std::string_view kPlayerArgument = "--player";  // what a player's process is started with

struct PlayerSetup {
    std::string data, cache, frames, shots = "shots";
    std::string language = "en_US", level = "High", rate = "60";
    int width = 1920, height = 1080;
    std::string server;     // as the settings name it
    bool hasMoved = false;  // it is the last one, at a new address
    bool usesSockets = false;
    std::string launchUrl, clipboard;
    std::optional<uint32_t> seed;
    std::optional<Ticks> wallClock;
    FIELDS(data, cache, frames, shots, language, level, rate, width, height, server, hasMoved, usesSockets, launchUrl,
           clipboard, seed, wallClock)
};

struct Order {
    RobotScript::Words line;  // none: go on with the last one, or idle to the end of the turn
    Parcels parcels;
    std::optional<Ticks> wallClock;  // when it was set
    FIELDS(line, parcels, wallClock)
};

struct Report {
    bool isTurnOver = false;  // else it is ready for a line
    std::string failure;
    Parcels parcels;
    RobotScript::Memory remembered;  // by the line that has just ended
    std::string clipboard;
    FIELDS(isTurnOver, failure, parcels, remembered, clipboard)
};

}  // namespace quenrel
