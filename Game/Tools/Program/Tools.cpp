#include "Game/Tools/Program/Tools.h"

#include "Game/App/GameApp.h"
#include "Game/Tools/Art/ArtTools.h"
#include "Game/Tools/Battles/BattleTools.h"
#include "Game/Tools/Catalogue/CatalogueTools.h"
#include "Game/Tools/Cleanup/CleanupTools.h"
#include "Game/Tools/Moderation/ModerationTools.h"
#include "Game/Tools/Program/ToolsTypes.h"
#include "Game/Tools/Splines/SplineTools.h"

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
    {"battles", "FILE|FOLDER ...", "replays recorded battles, to delete them or call them ready", TestBattles},
    {"filter", "FILE|FOLDER ...", "finds slow, inaccurate and oddly begun recordings of drawings", FilterDrawings},
    {"clean-up", "", "measures or deletes a folder inside the player's", ClearFolder},
    {"import-svg", "ANY.svg DRAWING.svg", "makes a drawing with a step for each path of an SVG", ImportSvg},
    {"merge-splines", "DRAWING.svg STEP ...", "copies the curves of steps into one step", MergeSplines},
    {"combine-splines", "DRAWING.svg STEP ...", "joins the curves of steps into a new, closed one", CombineSplines},
    {"round-knots", "DRAWING.svg [STEP ...]", "moves the knots of steps onto a grid", RoundKnots},
    {"reset-position", "DRAWING.svg [STEP ...]", "takes transforms off steps; their curves stay put", ResetPositions},
    {"catalogue", "[FILE.json]", "gives drawings their title as a missing id, and groups their look",
     CompleteCatalogue},
    {"export-titles", "FILE.json", "lists the names of groups and drawings for translators", ExportTitles},
    {"tessellation", "", "cuts a square into triangles and shows it", ShowTessellation},
    {"debug", "", "tells the debug image's path and the stored performance level", RunDebugComponents},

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
