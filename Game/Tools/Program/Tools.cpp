#include "Game/Tools/Program/Tools.h"

#include "Game/App/GameApp.h"
#include "Game/Tools/Art/ArtTools.h"
#include "Game/Tools/Moderation/ModerationTools.h"
#include "Game/Tools/Program/ToolsTypes.h"

namespace quenrel {

namespace {

struct Tool {
    std::string_view name, operands, summary;
    void (*run)(CommandLine&);
};

constexpr Tool kTools[] = {
    // For moderators
    {"moderate", "[FILE | FOLDER ...]", "replays a server's uploads, or these files, to approve or reject them",
     Moderate},
    {"drawings", "FILE | FOLDER ...", "replays recorded drawings, to delete each or move it to those that are ready",
     TestDrawings},

    // For authors

    // For the game's own art
    {"avatar-sheet", "FILE.png", "draws 100 random avatars on one sheet, to find parts that clash", MakeAvatarSheet},
    {"brush-art", "", "draws the brushes' stamps and previews into Resources/ anew", MakeBrushArt},
};

void PrintTools() {
    fmt::print("Quenrel's tools for moderators and authors.\n\n    ./tools TOOL [OPTION ...] [FILE ...]\n\n");
    size_t width = 0;
    for (const Tool& tool : kTools) width = std::max(width, tool.name.size());
    for (const Tool& tool : kTools) fmt::print("  {:{}}  {}\n", tool.name, width, tool.summary);
    fmt::print("\n./tools TOOL --help lists a tool's options.\n");
}

void Run(const Tool& tool, CommandLine line) {
    GameApp::OpenResources();
    GameApp::AddComponentTypes();
    AddToolsTypes();
    try {
        tool.run(line);
    } catch (const CommandLine::HelpWanted& help) {
        fmt::print("./tools {} [OPTION ...] {}\n    {}\n\n{}", tool.name, tool.operands, tool.summary, help.options);
    }
}

}  // namespace

int RunTools(const std::vector<std::string>& words) {
    try {
        if (words.empty() || words[0] == "--help" || words[0] == "-h") {
            PrintTools();
            return 0;
        }
        const Tool* tool = std::ranges::find(kTools, words[0], &Tool::name);
        if (tool == std::end(kTools)) throw ToolError("There is no tool " + words[0] + "; see --help");
        Run(*tool, CommandLine({words.begin() + 1, words.end()}));
        return 0;
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
}

}  // namespace quenrel
