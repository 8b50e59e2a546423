/*
 * Gathers what a run reports: the latest moves as ready lines, the states seen, and the least
 * memory held in each sixth of the run. Moves arrive one by one through NoteMove, and each return
 * to the main menu brings a measurement through NoteHome. LastMoves and Summary only read what was
 * gathered.
 */
#include "Game/Robot/Monkey/MonkeyDiary.h"

#include <fmt/format.h>

#include <sstream>

#include "Game/Robot/Monkey/MonkeyWords.h"

namespace quenrel {

namespace {

constexpr size_t kMovesKept = 60;
constexpr int kParts = 6;

}  // namespace

void MonkeyDiary::NoteMove(double time, const std::string& who, const std::string& move) {
    ++_moves;
    _lastMoves.push_back(fmt::format("{:8.2f} {}: {}\n", time, who, move));
    if (std::getenv("MONKEY_MOVES")) fmt::print(stderr, "{}", _lastMoves.back());
    if (_lastMoves.size() > kMovesKept) _lastMoves.pop_front();
}

void MonkeyDiary::NoteHome(double time, const std::string& who, const RobotScript::Memory& answers) {
    ++_waysHome;
    std::istringstream states(answers.at("states"));
    for (std::string state; states >> state;) _states.insert(state);
    // The answers must hold "states", "heap" and "nodes", since at() throws for a missing one.
    NoteHeld(time, who, {std::stoul(answers.at("heap")), std::stoul(answers.at("nodes"))});
    // Measured in this process, where the server runs. Zero nodes keep the node count out of the
    // summary.
    NoteHeld(time, "server", {HeapInUse(), 0});
}

// The least, since what is just being shown or sent comes on top. What leaks lifts the least too.
void MonkeyDiary::NoteHeld(double time, const std::string& who, Held held) {
    // In a run of 600 s, 250 s falls into part 2, as 2.5 is cut. Ways home after the end would
    // give part 6 or more, so they are held to the last, 5. A new entry starts at SIZE_MAX, which
    // the first measurement always lowers.
    Held& least = _least[who][std::min(kParts - 1, static_cast<int>(kParts * time / _seconds))];
    least = {std::min(least.heap, held.heap), std::min(least.nodes, held.nodes)};
}

std::string MonkeyDiary::LastMoves() const { return fmt::format("{}", fmt::join(_lastMoves, "")); }

std::string MonkeyDiary::Summary() const {
    std::string text = fmt::format("{} moves, {} times back to the main menu\n{} states: {}\n", _moves, _waysHome,
                                   _states.size(), fmt::join(_states, " "));
    text += "The least held in the main menu, from the first sixth of the run to the last (MB of heap/nodes):\n";
    for (const auto& [who, parts] : _least) {
        text += fmt::format("{:>8}", who);
        for (const auto& [part, held] : parts) {
            text += fmt::format("  {:.1f}", static_cast<double>(held.heap) / 1e6);
            if (held.nodes > 0) text += fmt::format("/{}", held.nodes);
        }
        text += "\n";
    }
    return text;
}

}  // namespace quenrel
