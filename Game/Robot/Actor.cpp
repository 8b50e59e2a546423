/*
 * Drives one player's game as a child process, with lines of JSON over its pipe. Start sends the
 * setup and Command an order, and both then block in Listen until one report has come, so writes
 * and reads must stay paired. Parcels from a report go to the port, and the answers it has
 * gathered leave with the next order. Quit and Kill read no report and only wait for the process
 * to end.
 */
#include "Game/Robot/Actor.h"

#include "Engine/Data/Json.h"

namespace quenrel {

Actor::~Actor() {
    // Quit throws when the game ends with a code other than 0, and an exception that leaves a
    // destructor would end the whole program.
    try {
        if (IsRunning()) Quit();
    } catch (const RobotError&) {
        // The script has failed already, and says why.
    }
}

void Actor::Start(const std::string& launchUrl, std::optional<Ticks> wallClock) {
    if (IsRunning()) Fail("the game runs already");
    _setup.launchUrl = launchUrl;
    _setup.wallClock = wallClock;
    _wallClock.reset();
    if (_setup.seed) ++*_setup.seed;  // a second start doesn't repeat the first one's luck
    _port.emplace(_server);
    _process = std::make_unique<ChildProcess>(ChildProcess::OwnProgram(), std::vector{std::string(kPlayerArgument)});
    _process->Pipe().WriteLine(ToJson(_setup));
    _setup.hasMoved = false;
    Listen();
}

void Actor::SetServer(const std::string& url, bool hasMoved) {
    _setup.server = url;
    _setup.hasMoved = hasMoved;
}

void Actor::Kill() {
    if (!IsRunning()) Fail("the game isn't running");
    _process->Kill();
    End();
}

void Actor::Quit() {
    if (!IsRunning()) Fail("the game isn't running");
    _process->Pipe().WriteLine(ToJson(Order{.line = {"quit"}}));
    if (const int code = End()) Fail("the game has ended with code " + std::to_string(code));
}

void Actor::Begin(const RobotScript::Words& line) {
    if (!IsRunning()) Fail("the game isn't running");
    _isBusy = true;
    Command(line);
}

void Actor::GoOn() {
    if (_isBusy) Command({});
}

void Actor::FinishTurn() {
    if (IsRunning() && !_isTurnOver) Command({});
    _isTurnOver = false;
}

void Actor::Command(RobotScript::Words line) {
    _process->Pipe().WriteLine(ToJson(Order{std::move(line), _port->TakeAnswers(), std::exchange(_wallClock, {})}));
    Listen();
}

void Actor::Listen() {
    const std::optional<std::string> text = _process->Pipe().ReadLine();
    if (!text) Fail("the game has ended with code " + std::to_string(End()));
    Report report = FromJson<Report>(*text);
    _isTurnOver = report.isTurnOver;
    // A line stays open only if the turn ended before it was done; GoOn then takes it up again.
    _isBusy &= report.isTurnOver;
    _setup.clipboard = report.clipboard;  // a desktop's outlives the game
    _port->Send(std::move(report.parcels));
    for (const auto& [word, meaning] : report.remembered) _memory[word] = meaning;
    // Comes last, so that parcels, clipboard and memory are kept even when the line has failed.
    if (!report.failure.empty()) Fail(report.failure);
}

int Actor::End() {
    const int code = _process->Wait();
    _process.reset();
    _port.reset();
    _isBusy = false;
    return code;
}

void Actor::Fail(const std::string& why) const { throw RobotError(name.empty() ? why : name + ": " + why); }

}  // namespace quenrel
