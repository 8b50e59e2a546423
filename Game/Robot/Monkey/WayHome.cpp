#include "Game/Robot/Monkey/WayHome.h"

#include "Engine/Base/Time.h"
#include "Game/Robot/Monkey/Targets.h"

namespace quenrel {

namespace {

constexpr double kPatience = 60;      // seconds: a few of the server's time limits in a row
constexpr double kBetweenTaps = 0.7;  // sooner, they would all be for the first thing tapped

// The first that is there. A friend's request can be declined or cancelled beside the way out, and only with a network.
// Back comes late, since beside the paper it takes a stroke back.
constexpr const char* kWaysOut[] = {"LeaveButton",  "QuitButton",        "CloseAdvertButton", "CloseButton",
                                    "CancelButton", "DeclineButton",     "OkButton",          "MenuButton",
                                    "BackButton",   "CloseCatcherButton"};

const Target* Named(const std::vector<Target>& targets, std::string_view name) {
    const auto found =
        std::ranges::find_if(targets, [&](const Target& target) { return target.isEnabled && target.name == name; });
    return found == targets.end() ? nullptr : &*found;
}

}  // namespace

void GoHome(Robot& robot) {
    std::vector<Target> targets;
    for (const double end = Time::Now() + kPatience; Time::Now() < end; robot.Sleep(kBetweenTaps)) {
        targets = FindTargets();
        if (Named(targets, "AchievementsButton") && Named(targets, "Saved")) return;
        const Target* way = nullptr;
        for (const char* name : kWaysOut) way = way ? way : Named(targets, name);
        // Without any, a tap beside it closes what is open.
        robot.Press(way ? way->pixel : Vec2{1, 1}, 0.05);
    }
    robot.Run({"shot", "Monkey-stuck.png"});
    std::string names;
    for (const Target& target : targets) names += " " + target.name + (target.isEnabled ? "" : "(disabled)");
    throw RobotError("no way back to the main menu, see Monkey-stuck.png. There is:" + names);
}

}  // namespace quenrel
