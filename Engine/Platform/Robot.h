// Plays the real game by a script, as a player would, in game time faster than the clock.
//
//   wait NAME [SECONDS]      until a visible node of that name is there and would take a tap
//   tap NAME                 a finger on its middle
//   hold NAME SECONDS
//   stroke X,Y X,Y ...       a finger across the screen; also: pen X,Y ... and mouse X,Y ...
//   expect NAME visible | hidden | text "..." | value N
//   expect X,Y color 232B7A
//   shot FILE                the finished picture as a PNG
//   focus lost | gained
//   resize 960x1050          the window gets this size
//   link URL                 a link reaches the game
//   sleep SECONDS
//   quit
//
// One command a line, # starts a comment, pixels count from the bottom left. A game adds words of its own.
// Lists are scrolled until the node is in view; a moving widget has a second to arrive where `expect` wants it.
#pragma once

#include <fstream>
#include <functional>
#include <map>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Data/Files.h"
#include "Engine/Platform/FrameLoop.h"

namespace quenrel {

// Why a line of the script didn't hold.
struct RobotError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

class Robot {
public:
    using Words = std::vector<std::string>;
    enum class Tool { Finger, Pen, Mouse };

    // The loop's window must be an off-screen one.
    explicit Robot(FrameLoop& loop);

    Path shotFolder = ".";
    void WriteFrameTimes(const Path& file);  // the processor time of every frame, in milliseconds

    void AddCommand(std::string name, std::function<void(const Words&)> run) { _commands[std::move(name)] = run; }

    // Throws RobotError, naming the line that didn't hold.
    void Play(std::string_view script);

    // What the commands are made of.
    void Step();
    void Sleep(double seconds);
    Node& WaitFor(const std::string& name, double seconds = 10);
    void Press(Vec2 pixel, double seconds);
    void Draw(Tool tool, const std::vector<Vec2>& pixels, float pixelsPerSecond = 1500);

private:
    void Run(const Words& words);
    void Expect(const Words& words);
    Vec2 PlaceAtRest(const std::string& name);
    void Touch(Tool tool, Vec2 pixel, bool down);

    FrameLoop& _loop;
    std::map<std::string, std::function<void(const Words&)>> _commands;
    std::ofstream _frameTimes;
    bool _isDown = false;
    Vec2 _at;  // where it touched the screen last
    bool _hasQuit = false;
};

}  // namespace quenrel
