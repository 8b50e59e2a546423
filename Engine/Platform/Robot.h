// Plays the real game by a script, as a player would, in game time faster than the clock.
// RobotWords.cpp has the words, and a game adds its own. Lists are scrolled until the node is in view.
#pragma once

#include <fstream>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Data/Files.h"
#include "Engine/Platform/FrameLoop.h"
#include "Engine/Platform/RobotScript.h"

namespace quenrel {

class Robot {
public:
    using Words = RobotScript::Words;
    enum class Tool { Finger, Pen, Mouse };
    static constexpr double FrameSeconds = 1.0 / 60;
    static std::string Help();  // on every word

    // The loop's window must be an off-screen one.
    explicit Robot(FrameLoop& loop);

    Path shotFolder = ".";
    RobotScript::Memory memory;
    std::function<void()> beforeStep;        // where it waits for its turn among several players
    void WriteFrameTimes(const Path& file);  // the processor time of every frame, in milliseconds
    // So many frames a second in place of 60, or "uneven": they last as long as a real window's, alike in every run.
    void SetFrameRate(const std::string& rate);

    void AddCommand(std::string name, std::function<void(const Words&)> run) { _commands[std::move(name)] = run; }

    // Throws RobotError, naming the line that didn't hold.
    void Play(std::string_view script);
    void Run(const Words& words);  // one line

    // What the commands are made of.
    void Step();
    void Sleep(double seconds);
    Node& WaitFor(const std::string& name, double seconds = 10);
    void Press(Vec2 pixel, double seconds);
    void Draw(Tool tool, const std::vector<Vec2>& pixels, float pixelsPerSecond = 1500);

private:
    static constexpr double kTapSeconds = 0.05;
    struct Word;
    static const Word kWords[];

    void WaitToSee(const std::string& name, double seconds);
    void Tap(const std::string& name, double seconds = kTapSeconds);
    void Type(const std::string& name, std::string_view text);
    void Paste(const std::string& name);
    void PressKey(const std::string& name);
    void Choose(const std::string& name, const std::string& option);
    void Expect(Words words);
    void Remember(const Words& words);
    void TakePicture(const std::string& file);
    void SelectField(const std::string& name);
    void Keyboard(std::string typed, std::vector<Devices::Key> keys = {});
    Vec2 PlaceAtRest(const std::string& name);
    void Touch(Tool tool, const Way& places, bool down);
    double NextFrameSeconds() const { return _frameSeconds[_frame % _frameSeconds.size()]; }

    FrameLoop& _loop;
    std::map<std::string, std::function<void(const Words&)>> _commands;
    std::ofstream _frameTimes;
    std::vector<double> _frameSeconds{FrameSeconds};  // in turn
    size_t _frame = 0;
    bool _isDown = false;
    Vec2 _at;  // what touches the screen
};

}  // namespace quenrel
