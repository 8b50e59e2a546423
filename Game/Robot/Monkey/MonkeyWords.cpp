/*
 * Teaches a game's robot the words that a monkey's plan is made of, and leaves their answers in
 * the robot's memory. The words share one Monkey, which follows the state machine and keeps the
 * counts of its mischief from move to move. "did" tells what happened; after "attempt" it is empty
 * on success and holds the error otherwise. Only "home" measures memory, once it has reached the
 * main menu, so that the figures can be compared.
 */
#include "Game/Robot/Monkey/MonkeyWords.h"

#include <malloc.h>

#include <set>

#include "Engine/Base/Log.h"
#include "Engine/Base/Random.h"
#include "Game/Infrastructure/States/StateMachine.h"
#include "Game/Robot/Monkey/Mischief.h"
#include "Game/Robot/Monkey/WayHome.h"

// There when the address sanitizer has taken the heap over.
extern "C" [[gnu::weak]] size_t __sanitizer_get_current_allocated_bytes();

namespace quenrel {

namespace {

struct Monkey : Object {
    Monkey(Robot& robot, StateMachine& states) : mischief(robot) {
        // The event tells only of later changes, so the state already active is noted by hand.
        if (const auto active = states.ActiveStateType()) Visit(*active);
        states.ActiveStateChanged.Subscribe(this, [this](IExitableState*, std::type_index type) { Visit(type); });
    }
    void Visit(std::type_index type) { visited.insert(state = TypeName(type)); }

    Mischief mischief;
    std::string state;
    std::set<std::string> visited;
};

// Counts the given nodes and everything below them: one root with two children, one of which has a
// child, makes 4.
size_t CountNodes(std::span<Node* const> nodes) {
    size_t count = nodes.size();
    for (const Node* node : nodes) count += CountNodes(node->Children());
    return count;
}

}  // namespace

size_t HeapInUse() {
    // A weak function that nobody defines has a null address. With the sanitizer, mallinfo2 would
    // not see the heap in use.
    if (__sanitizer_get_current_allocated_bytes) return __sanitizer_get_current_allocated_bytes();
    const auto heap = mallinfo2();
    // Large blocks that malloc maps on their own are not in the first number.
    return heap.uordblks + heap.hblkhd;
}

void AddMonkeyWords(Robot& robot, Container& services) {
    // Shared by the commands that capture it, so it lives as long as they do.
    const auto monkey = std::make_shared<Monkey>(robot, services.Get<StateMachine>());
    robot.AddCommand("luck", [](const Robot::Words& words) { Random::Seed(std::stoul(words.at(1))); });
    robot.AddCommand("mischief", [&robot, monkey](const Robot::Words& words) {
        // Copied before the move, which may lead into another state.
        const std::string state = monkey->state;
        robot.memory["did"] =
            "in " + state + monkey->mischief.Make(std::stoul(words.at(1)), state, {words.at(2), words.at(3)});
    });
    robot.AddCommand("attempt", [&robot](const Robot::Words& words) {
        try {
            // The words after "attempt" are the real command. With none, it simply succeeds.
            if (words.size() > 1) robot.Run({words.begin() + 1, words.end()});
            robot.memory["did"] = "";
        } catch (const RobotError& error) {
            robot.memory["did"] = error.what();
        }
    });
    robot.AddCommand("maybe", [&robot](const Robot::Words& words) {
        // Gives the target a second to appear. If it does not, nothing is tapped and the errand
        // goes on.
        robot.Sleep(1);
        if (std::ranges::count(FindTargets(), words.at(1), &Target::name) > 0) robot.Run({"tap", words[1]});
    });
    robot.AddCommand("home", [&robot, monkey](const Robot::Words&) {
        robot.memory["did"] = "from " + monkey->state;
        GoHome(robot);
        // The set is never emptied, so each way home tells of all states so far, and the diary
        // drops the repeats.
        for (const std::string& state : monkey->visited) robot.memory["states"] += state + " ";
        robot.memory["heap"] = std::to_string(HeapInUse());
        robot.memory["nodes"] = std::to_string(CountNodes(World::Current().Roots()));
    });
}

}  // namespace quenrel
