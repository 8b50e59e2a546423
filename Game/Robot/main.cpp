// Plays the game off screen by a script; see Engine/Platform/Robot.h for what a script says. Here it also knows
//
//   trace [SHARE [WOBBLE]]   follows the hint of the present step, this share of it, so many world units astray
//
//   robot SCRIPT [--data DIR] [--lang de_DE] [--size 1920x1080] [--level High] [--frames FILE] [--shots DIR]
#include <cstdio>

#include "Engine/Data/Sandbox.h"
#include "Engine/Platform/Robot.h"
#include "Game/App/GameApp.h"
#include "Game/Robot/Tracer.h"
#include "Game/Services/Device/DevicePerformanceManager.h"

using namespace quenrel;

namespace {

struct Options {
    Path script, data, frames, shots = "shots";
    std::string language = "en_US", level = "High";
    int width = 1920, height = 1080;
};

Options Read(int argc, char** argv) {
    Options options;
    for (int i = 1; i < argc; ++i) {
        const std::string word = argv[i];
        if (!word.starts_with("--")) {
            options.script = word;
            continue;
        }
        if (i + 1 == argc) throw RobotError(word + " needs a value");
        const std::string value = argv[++i];
        if (word == "--data") {
            options.data = value;
        } else if (word == "--lang") {
            options.language = value;
        } else if (word == "--level") {
            options.level = value;
        } else if (word == "--frames") {
            options.frames = value;
        } else if (word == "--shots") {
            options.shots = value;
        } else if (word != "--size" || std::sscanf(value.c_str(), "%dx%d", &options.width, &options.height) != 2) {
            throw RobotError("can't make sense of " + word + " " + value);
        }
    }
    if (options.script.empty()) throw RobotError("which script?");
    return options;
}

PerformanceLevel Level(const std::string& name) {
    for (const auto& [level, known] : {std::pair{PerformanceLevel::Low, "Low"},
                                       {PerformanceLevel::Medium, "Medium"},
                                       {PerformanceLevel::High, "High"},
                                       {PerformanceLevel::Ultra, "Ultra"}}) {
        if (name == known) return level;
    }
    throw RobotError("there is no level " + name);
}

void Play(const Options& options) {
    const Sandbox sandbox(options.language);
    if (!options.data.empty()) Files::UseFolders(options.data, "");
    DevicePerformanceManager::ForceLevelForTesting(Level(options.level));

    GameApp game(OpenOffscreen(options.width, options.height));
    Robot robot(game.loop);
    robot.shotFolder = options.shots;
    robot.AddCommand("trace", [&robot](const Robot::Words& words) {
        Trace(robot, words.size() > 1 ? std::stof(words[1]) : 1, words.size() > 2 ? std::stof(words[2]) : 0);
    });
    if (!options.frames.empty()) robot.WriteFrameTimes(options.frames);
    robot.Play(Files::Read(options.script));
}

}  // namespace

int main(int argc, char** argv) {
    try {
        const Options options = Read(argc, argv);
        try {
            Play(options);
            return 0;
        } catch (const std::exception& error) {
            std::fprintf(stderr, "%s: %s\n", options.script.c_str(), error.what());
        }
    } catch (const std::exception& error) {
        std::fprintf(stderr, "robot: %s\n", error.what());
    }
    return 1;
}
