/*
 * Adds script commands that call the friend and invitation services directly, without the screens.
 * Each one steps the game until its task is done, so the next line of the script finds the result
 * in place. The commands keep references to the robot and the container, so both must outlive
 * them.
 */
#include "Game/Robot/FriendWords.h"

#include "Engine/Base/Enums.h"
#include "Engine/Base/Log.h"
#include "Game/Social/Friends/IFriendCodeService.h"
#include "Game/Social/Friends/IFriendsService.h"
#include "Game/Social/Friends/IGameInviteService.h"

namespace quenrel {

namespace {

// Every call of the server has its time limit.
template <class T>
T Await(Robot& robot, Task<T> task) {
    while (!task.IsDone()) robot.Step();
    // Result throws what the task has failed with. It is turned into a RobotError, the kind of
    // failure a script reports.
    try {
        return task.Result();
    } catch (...) {
        throw RobotError(Describe());
    }
}

}  // namespace

void AddFriendWords(Robot& robot, Container& services) {
    robot.AddCommand("introduce", [&](const Robot::Words& words) {
        if (words.size() != 3) throw RobotError("introduce WORD \"name\"");
        IFriendsService& friends = services.Get<IFriendsService>();
        Await(robot, friends.InitializeAsync({}));
        Await(robot, friends.UpdateMyPublicProfileAsync(words[2], {}));
        // Keeps the friend code under the given word, so that later lines can pass it to befriend
        // or invite.
        robot.memory[words[1]] = Await(robot, friends.GetOrCreateMyFriendCodeAsync({}));
    });
    robot.AddCommand("befriend", [&](const Robot::Words& words) {
        const FriendsOpResult result =
            Await(robot, services.Get<IFriendsService>().AddFriendByCodeAsync(words.back(), {}));
        if (!result.IsSuccess) throw RobotError("the request has failed with " + std::string(EnumName(result.Error)));
    });
    robot.AddCommand("invite", [&](const Robot::Words& words) {
        if (words.size() != 4) throw RobotError("invite CODE DRAWING \"room\"");
        // Scripts know only the code, while the invitation is addressed to a uid.
        const std::string uid = Await(robot, services.Get<IFriendCodeService>().ResolveAsync(words[1], {})).TargetUid;
        const std::string &drawing = words[2], &room = words[3];
        const GameInviteOpResult result =
            Await(robot, services.Get<IGameInviteService>().SendGameInviteAsync(uid, "no room", "", drawing, room, {}));
        if (!result.IsSuccess) throw RobotError("the invitation has failed: " + result.Message);
    });
}

}  // namespace quenrel
