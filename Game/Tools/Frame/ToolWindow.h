// The engine in a window, without the game: no services, no states, no lock on the player's folder, no server.
//
//   ToolWindow window(line);                         // before line.Read, since it has options of its own
//   line.Read();
//   window.Open("Moderation");
//   Node& screen = window.Make("Workshop/Moderation");
//   screen.Get<...>()->speed = speed;                // it sleeps: nothing is created yet
//   window.Run();
//
// With --script FILE the window is off screen and the robot plays it.
#pragma once

#include "Engine/Network/Network.h"
#include "Engine/Platform/FrameLoop.h"
#include "Game/Tools/Frame/CommandLine.h"

namespace quenrel {

class ToolWindow {
public:
    explicit ToolWindow(CommandLine& line);

    void Open(const std::string& title);
    // A copy of that template, asleep until Run, so that options get into its fields before its components begin.
    Node& Make(const std::string& templateKey);
    INetwork& Network();  // real sockets; from now on the robot keeps to real time
    // Until the window is closed or the script has ended. `begin` finds the components created.
    void Run(const std::function<void()>& begin = {});

private:
    void PlayScript();

    std::string _size = "1280x720", _script, _shots = "shots";
    std::unique_ptr<INetwork> _network;  // outlives the loop, and so whoever waits for an answer
    std::optional<FrameLoop> _loop;
    Ref<Node> _scene;
};

}  // namespace quenrel
