#pragma once

#include "Engine/Services/ChildProcess.h"
#include "Game/Robot/LocalServer.h"
#include "Game/Robot/Orders.h"

namespace quenrel {

// One player as the stage sees it: a process that moves only while we wait for its report.
// All throw RobotError when a line doesn't hold or the process ends unasked.
class Actor {
public:
    Actor(std::string name, PlayerSetup setup, LocalServer& server, RobotScript::Memory& memory)
        : name(std::move(name)), _setup(std::move(setup)), _server(server), _memory(memory) {}
    ~Actor();

    const std::string name;  // empty for one who plays alone

    bool IsRunning() const { return _process != nullptr; }
    bool IsBusy() const { return _isBusy; }  // with a line

    void Start(const std::string& launchUrl, std::optional<Ticks> wallClock);
    void SetServer(const std::string& url, bool hasMoved);  // from the next start
    void Kill();
    void Quit();

    void Begin(const RobotScript::Words& line);  // until it is done or the turn is over
    void GoOn();                                 // the same, in a later turn
    void FinishTurn();
    void SetWallClock(Ticks utc) { _wallClock = utc; }

private:
    void Command(RobotScript::Words line);
    void Listen();
    int End();
    [[noreturn]] void Fail(const std::string& why) const;

    PlayerSetup _setup;
    LocalServer& _server;
    RobotScript::Memory& _memory;
    std::unique_ptr<ChildProcess> _process;
    std::optional<LocalServer::Port> _port;
    std::optional<Ticks> _wallClock;  // not told yet
    bool _isBusy = false, _isTurnOver = false;
};

}  // namespace quenrel
