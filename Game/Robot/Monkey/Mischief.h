// One move of a monkey: a tap, a stroke, some typing, or something that happens to the window or the network.
#pragma once

#include "Engine/Platform/Robot.h"
#include "Game/Robot/Monkey/Dice.h"
#include "Game/Robot/Monkey/Targets.h"

namespace quenrel {

class Mischief {
public:
    struct Heard {
        std::string code, room;  // another player's friend code, and the link to a room
    };

    explicit Mischief(Robot& robot) : _robot(robot) {}

    // Says what it did.
    std::string Make(uint32_t seed, const std::string& state, Heard heard);

private:
    Vec2 Anywhere();
    Vec2 Aim();
    void Tap();
    void TapTwice(Vec2 place);
    void Stroke();
    void Fingers(std::vector<Vec2> places, int frames, float stride);
    void Type();
    void Follow();
    void Disturb();
    void Do(const Robot::Words& line);

    Robot& _robot;
    Dice _dice{0};
    std::string _state, _did;
    Heard _heard;
    std::map<std::string, int> _taps;  // by state and name
    Vec2 _fullSize;                    // of the window, before the first move
};

}  // namespace quenrel
