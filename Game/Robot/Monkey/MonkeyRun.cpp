/*
 * Gives each actor a plan of lines and works through all plans turn by turn until they are empty.
 * Move begins the first line, lets a busy actor go on, and hands a done line to Finish, which
 * collects the answers and drops what a failed errand leaves behind. An emptied plan is refilled
 * by Plan, for two monkeys if the errand needs a partner. Once the time is up, each plan shrinks
 * to a last way home. Between the monkeys' moves and the next turn, the server may be stopped or
 * started.
 */
#include "Game/Robot/Monkey/MonkeyRun.h"

#include <fmt/format.h>

#include <sstream>

namespace quenrel {

namespace {

// The lines of a plan that are not an errand's.
const std::string kMischief = "mischief", kHome = "home", kMeet = "meet";

// "luck" and "network on" count as errand lines too: they run as attempts, and a failed errand
// takes its "network on" along.
bool IsErrand(const std::string& line) { return line != kMischief && line != kHome && line != kMeet; }

}  // namespace

MonkeyRun::MonkeyRun(const std::vector<Actor*>& actors, LocalServer& server, RobotScript::Memory& memory, uint32_t seed,
                     double seconds)
    : _server(server),
      _memory(memory),
      _seed(seed),
      _start(Time::Now()),
      _seconds(seconds),
      _dice(seed),
      _nextShake(_dice.Between(20, 200)),
      _diary(seconds) {
    // The first line seeds each game's own luck. It also makes the plans non-empty, without which
    // Play would end after one turn.
    for (Actor* actor : actors) _monkeys.push_back({actor, {fmt::format("luck {}", _dice.Seed())}});
}

double MonkeyRun::Now() const { return Time::Now() - _start; }

void MonkeyRun::Play(const std::function<void()>& nextTurn) {
    try {
        do {
            for (Monkey& monkey : _monkeys) Move(monkey);
            ShakeServer();
            nextTurn();
        } while (std::ranges::any_of(_monkeys, [](const Monkey& monkey) { return !monkey.plan.empty(); }));
    } catch (const RobotError& error) {
        throw RobotError(fmt::format("seed {} fails after {:.2f} s: {}\nThe last moves:\n{}", _seed, Now(),
                                     error.what(), _diary.LastMoves()));
    }
    fmt::print("Seed {}, {:.0f} s: {}", _seed, Now(), _diary.Summary());
}

// Its share of a turn.
void MonkeyRun::Move(Monkey& monkey) {
    if (monkey.actor->IsBusy()) {
        monkey.actor->GoOn();
    } else if (monkey.plan.empty()) {
        return;
    } else if (Now() >= _seconds) {
        // Reached only when the actor is idle, so a line under way is finished first. The rest of
        // the plan is dropped, meetings included.
        monkey.plan = {kHome};
        Begin(monkey);
    } else if (monkey.plan.front() == kMeet) {
        return Meet(monkey);
    } else {
        Begin(monkey);
    }
    // A line that is done at once is finished in the same turn.
    if (monkey.actor->IsBusy()) return;
    // Read before Finish takes the line off the plan.
    const bool wasHome = monkey.plan.front() == kHome;
    Finish(monkey);
    if (monkey.plan.empty() && !(wasHome && Now() >= _seconds)) Plan(monkey);
}

void MonkeyRun::Plan(Monkey& monkey) {
    if (_errands.empty()) _errands = ShuffledErrands(_dice);
    const Errand errand = std::move(_errands.back());
    _errands.pop_back();
    const bool isDisturbed = _dice.OneIn(2);
    // The next monkey in a ring: of three, the last pairs with the first. A single monkey gets
    // itself and plays only its own part.
    Monkey& other = _monkeys[(&monkey - _monkeys.data() + 1) % _monkeys.size()];
    if (errand.others.empty() || &other == &monkey) return Append(monkey, errand.own, isDisturbed);
    // This meeting comes before the way home, so both set out together, however much the other
    // still has to do.
    monkey.plan.push_back(kMeet);
    other.plan.push_back(kMeet);
    Append(monkey, errand.own, isDisturbed);
    Append(other, errand.others, isDisturbed);
}

void MonkeyRun::Append(Monkey& monkey, const std::string& errand, bool isDisturbed) {
    monkey.plan.push_back(kHome);
    // Earlier mischief may have left the network off. Half of the disturbed errands start without
    // mending that.
    if (!isDisturbed || _dice.OneIn(2)) monkey.plan.push_back("network on");
    std::istringstream lines(errand);
    for (std::string line; std::getline(lines, line, ';');) {
        monkey.plan.push_back(line);
        while (isDisturbed && _dice.OneIn(6)) monkey.plan.push_back(kMischief);
    }
    // 1 to 80 moves from wherever the errand has led. They are not errand lines, so they stay even
    // if it fails.
    monkey.plan.insert(monkey.plan.end(), 1 + _dice.Below(80), kMischief);
}

void MonkeyRun::Begin(Monkey& monkey) {
    const std::string& line = monkey.plan.front();
    if (line == kHome) return monkey.actor->Begin({kHome});
    if (line == kMischief) {
        return monkey.actor->Begin(
            {kMischief, std::to_string(_dice.Seed()), monkey.heard["code"], monkey.heard["room"]});
    }
    RobotScript::Words words;
    // Play only reads the line here, with what this monkey has heard, and the callback keeps the
    // words instead of running them. "attempt" turns a failure into an answer, so it ends the
    // errand and not the run.
    RobotScript::Play("attempt " + line, monkey.heard, [&](const RobotScript::Words& read) { words = read; });
    monkey.actor->Begin(words);
}

void MonkeyRun::Finish(Monkey& monkey) {
    // A copy, because the next line destroys the original.
    const std::string line = monkey.plan.front();
    monkey.plan.pop_front();
    // Emptied at once, so that one monkey's answers are not taken for another's.
    RobotScript::Memory answers = std::exchange(_memory, {});
    _diary.NoteMove(Now(), monkey.actor->name, line + " " + answers["did"]);
    if (line == kHome) _diary.NoteHome(Now(), monkey.actor->name, answers);
    for (Monkey& other : _monkeys) {
        // Only words already in `heard` are passed on, code and room, and never back to the one
        // who said them.
        for (auto& [word, meaning] : other.heard) {
            if (&other != &monkey && answers.contains(word)) meaning = answers[word];
        }
    }
    // An empty "did" from "attempt" means that the line held.
    if (!IsErrand(line) || answers["did"].empty()) return;
    // The errand is off. Its meetings stay, since the other counts on them.
    const auto next = std::ranges::find(monkey.plan, kHome);
    // Up to the next way home, "tap, mischief, meet, tap, home" becomes "mischief, meet, home".
    monkey.plan.erase(std::remove_if(monkey.plan.begin(), next, IsErrand), next);
}

// It waits until all who will come are there. Before an errand, mischief shortens a long wait.
void MonkeyRun::Meet(Monkey& monkey) {
    std::ptrdiff_t farthest = 0;  // in lines
    for (const Monkey& other : _monkeys) {
        const auto meeting = std::ranges::find(other.plan, kMeet);
        if (meeting != other.plan.end()) farthest = std::max(farthest, meeting - other.plan.begin());
    }
    // If another's meeting is five lines off, this monkey makes one move and looks again. Append
    // puts at least one line behind each meeting, so plan[1] exists.
    if (farthest > 2 && monkey.plan[1] == kHome) monkey.plan.push_front(kMischief);
    // A plan without a meeting does not count, so nobody waits for a monkey that is on its last
    // way home.
    if (farthest > 0) return;
    // All who wait are released in the same turn, or the first to leave would find the others
    // still waiting.
    for (Monkey& other : _monkeys) {
        if (!other.plan.empty() && other.plan.front() == kMeet) other.plan.pop_front();
    }
}

void MonkeyRun::ShakeServer() {
    if (Now() < _nextShake) return;
    _isServerUp = !_isServerUp;
    _isServerUp ? _server.Start() : _server.Stop();
    _diary.NoteMove(Now(), "server", _isServerUp ? "start" : "stop");
    // A running server lasts 20 to 400 s, a stopped one 0.1 to 25 s.
    _nextShake = Now() + (_isServerUp ? _dice.Between(20, 400) : _dice.Between(0.1f, 25));
}

}  // namespace quenrel
