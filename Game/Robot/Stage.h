// Plays a script: it holds the server, and one process a player. They play in turn on one clock, a twentieth of a
// second each and then the server, so that a busy machine changes only how long it takes.
#pragma once

#include <chrono>
#include <deque>

#include "Engine/Data/TemporaryFolder.h"
#include "Game/Robot/Actor.h"

namespace quenrel {

class Stage {
public:
    static const char* const Help;

    // `setup` is what all players have in common; its `data` may be empty.
    explicit Stage(PlayerSetup setup);

    // Throws RobotError, naming the line that didn't hold.
    void Play(std::string_view script);

private:
    using Words = RobotScript::Words;
    using Actors = std::vector<Actor*>;

    void CastPlayers(const Words& words);
    void CastOne();
    void Run(const Words& words);
    Actors Whom(const std::string& names, bool areRunning);
    void Direct(const Actors& actors, const Words& line);
    void Act(const Actors& actors, const Words& line);
    void NextTurn();
    void SetClock(Ticks utc);
    LocalServer& Server();
    std::optional<Ticks> PretendedTime() const;

    const PlayerSetup _setup;
    const TemporaryFolder _scratch;
    const Path _data;
    LocalServer _server;
    RobotScript::Memory _memory;
    std::deque<Actor> _actors;
    bool _isClockSet = false;
    std::chrono::steady_clock::time_point _turnEnds;  // in real time
};

}  // namespace quenrel
