/*
 * The whole program behind one call: it reads the command line and either prints the help, plays
 * one player's game as a process started for that, or sets up a Stage and plays the script on it.
 * Whatever fails below throws, and RunRobot alone turns that into a line on stderr and the exit
 * code.
 */
#include "Game/Robot/RobotProgram.h"

#include <cstdio>

#include "Engine/Data/Sandbox.h"
#include "Game/Robot/Stage.h"
#include "Game/Services/Device/Settings.h"

namespace quenrel {

namespace {

// Ends with a heading, since the help of Robot and then that of Stage are printed right after it.
constexpr const char* kUsage = R"(Plays the real game off screen by a script, in game time faster than the clock.
Ends with 0 when every line has held; else it prints the one that hasn't and ends with 1.

  quenrel-robot SCRIPT [--data DIR] [--server URL] [--lang de_DE] [--size 1920x1080] [--level High]
                       [--rate 60] [--frames FILE] [--shots DIR]

  --data DIR      the player's folder, so that a second run goes on where the first ended; with several players
                  DIR/A, DIR/B. The server's is DIR/server. Without it every run starts afresh
  --server URL    plays in real time over real sockets against that server, or with "own" against the game's own
  --level         how strong the machine is: Low, Medium, High or Ultra
  --rate          frames a second, or uneven: from 0.04 to 100 ms each, as in a window, and alike in every run
  --frames FILE   gets the processor time of every frame, with that of the workers, for whom only the robot waits;
                  with several players FILE.A, FILE.B
  --shots DIR     where pictures go; else into ./shots

A script has one command a line, and # starts a comment. Tiles are named after what they show: GroupView_Animals,
PreviewItem_Elephant, MultiplayerItem_TeaParty, and SavedDrawing_0 for the newest. What a player does:
)";

struct Options {
    std::string script;
    PlayerSetup setup;
};

// Takes options and script in any order; of several scripts the last counts. Each option takes the
// next word as its value, even one that begins with dashes.
Options Read(const std::vector<std::string>& words) {
    Options options;
    PlayerSetup& setup = options.setup;
    // Points into the options above, so a value lands in its field at once. Only --size is
    // missing, as it fills two.
    const std::map<std::string, std::string*> texts = {
        {"--data", &setup.data}, {"--server", &setup.server}, {"--lang", &setup.language}, {"--level", &setup.level},
        {"--rate", &setup.rate}, {"--frames", &setup.frames}, {"--shots", &setup.shots}};
    for (size_t i = 0; i < words.size(); ++i) {
        const std::string& word = words[i];
        if (!word.starts_with("--")) {
            options.script = word;
            continue;
        }
        if (i + 1 == words.size()) throw RobotError(word + " needs a value");
        const std::string& value = words[++i];
        if (texts.contains(word)) {
            *texts.at(word) = value;
        } else if (word != "--size" || std::sscanf(value.c_str(), "%dx%d", &setup.width, &setup.height) != 2) {
            // Reached by unknown options and by a size that isn't two numbers: "1920" alone yields
            // one and is refused.
            throw RobotError("can't make sense of " + word + " " + value);
        }
    }
    if (options.script.empty()) throw RobotError("which script? --help says more");
    // Follows from the server alone; the Stage decides by it whether turns take real time and
    // whether the server can be commanded.
    setup.usesSockets = !setup.server.empty();
    // The game would go on with its own server, and the script would seem to have held against this one.
    if (setup.usesSockets && !Settings::IsServer(setup.server)) throw RobotError("--server own | http://HOST:PORT");
    return options;
}

}  // namespace

// The help wins over anything else on the line. What the caller teaches goes only to the process
// that plays a game, not to the one that runs the script.
int RunRobot(int argc, char** argv, const TeachRobot& teach) {
    const std::vector<std::string> words(argv + 1, argv + argc);
    std::string speaker = "robot";
    try {
        if (std::ranges::count(words, "--help") > 0) {
            std::printf("%s%s%s", kUsage, Robot::Help().c_str(), Stage::Help);
        } else if (std::ranges::count(words, kPlayerArgument) > 0) {
            PlayAsTold(teach);
        } else {
            const Options options = Read(words);
            // From here on an error names the script; before, when the options themselves are
            // wrong, it names the robot.
            speaker = options.script;
            // Made before the Stage and destroyed after it, as the Stage is gone at the end of its
            // own statement.
            const Sandbox sandbox;
            Stage(options.setup).Play(Files::Read(options.script));
        }
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s: %s\n", speaker.c_str(), error.what());
        return 1;
    }
}

}  // namespace quenrel
