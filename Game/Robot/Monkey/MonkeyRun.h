// The word `monkey` on the stage. Every player runs errands, some with another, and between them and in the middle of
// them makes mischief, while the server comes and goes. Each errand begins with the way back to the main menu.
#pragma once

#include <deque>
#include <functional>

#include "Game/Robot/Actor.h"
#include "Game/Robot/Monkey/Errands.h"
#include "Game/Robot/Monkey/MonkeyDiary.h"

namespace quenrel {

class MonkeyRun {
public:
    // `memory` is where the actors' answers arrive.
    MonkeyRun(const std::vector<Actor*>& actors, LocalServer& server, RobotScript::Memory& memory, uint32_t seed,
              double seconds);

    // Prints what it saw. Throws RobotError, naming the seed and the last moves.
    void Play(const std::function<void()>& nextTurn);

private:
    struct Monkey {
        Actor* actor;
        std::deque<std::string> plan;  // lines, the present one first
        RobotScript::Memory heard = {{"code", ""}, {"room", ""}};
    };

    double Now() const;
    void Move(Monkey& monkey);
    void Plan(Monkey& monkey);
    void Append(Monkey& monkey, const std::string& errand, bool isDisturbed);
    void Begin(Monkey& monkey);
    void Finish(Monkey& monkey);
    void Meet(Monkey& monkey);
    void ShakeServer();

    std::vector<Monkey> _monkeys;
    LocalServer& _server;
    RobotScript::Memory& _memory;
    const uint32_t _seed;
    const double _start, _seconds;
    Dice _dice;
    std::vector<Errand> _errands;  // those still to come in this round
    double _nextShake;
    bool _isServerUp = true;
    MonkeyDiary _diary;
};

}  // namespace quenrel
