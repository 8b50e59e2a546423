// What a run of monkeys has to tell: the states visited, the memory over time, and the last moves before a failure.
#pragma once

#include <deque>
#include <map>
#include <set>
#include <string>

#include "Engine/Platform/RobotScript.h"

namespace quenrel {

class MonkeyDiary {
public:
    explicit MonkeyDiary(double seconds) : _seconds(seconds) {}  // how long the run is

    void NoteMove(double time, const std::string& who, const std::string& move);
    void NoteHome(double time, const std::string& who, const RobotScript::Memory& answers);

    std::string LastMoves() const;
    std::string Summary() const;

private:
    struct Held {
        size_t heap = SIZE_MAX, nodes = SIZE_MAX;
    };
    void NoteHeld(double time, const std::string& who, Held held);

    double _seconds;
    std::deque<std::string> _lastMoves;
    int _moves = 0, _waysHome = 0;
    std::set<std::string> _states;
    std::map<std::string, std::map<int, Held>> _least;  // by who, and by part of the run
};

}  // namespace quenrel
