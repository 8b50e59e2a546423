#include "Game/Tools/Cleanup/CleanupTools.h"

#include <set>

#include "Engine/Scene/World.h"
#include "Game/Tools/Cleanup/DebugComponents.h"
#include "Game/Tools/Cleanup/DrawingFilter.h"
#include "Game/Tools/Cleanup/ResourceClearManager.h"

namespace quenrel {

namespace {

// One that was named twice would count twice among the slowest.
std::vector<Path> EachOnce(std::vector<Path> files) {
    std::set<Path> known;
    std::erase_if(files, [&](const Path& file) { return !known.insert(std::filesystem::canonical(file)).second; });
    return files;
}

}  // namespace

void FilterDrawings(CommandLine& line) {
    World world;
    auto& filter = Node::Create("Filter").Add<DrawingFilter>();
    bool clearsList = false;
    line.Option("slowest", filter.slowestPercentToRemove, "the share of the slowest that goes, 0 to 1");
    line.Option("min-accuracy", filter.minAccuracyThreshold, "what is less accurate goes, 0 to 1");
    line.Option("start-at-zero", filter.removeIfFirstLineStartsAtZero, "what has its first stroke at 0 ms goes");
    line.Option("late-start", filter.removeIfFirstLineStartsTooLate, "what has its first stroke too late goes");
    line.Option("max-start-ms", filter.maxAllowedFirstLineStartMs, "what comes later is too late");
    line.Option("delete", filter.isEditing, "deletes the files; else they are only named");
    line.Option("clear-list", clearsList, "only empties the list and tells how long it was; all files stay");
    filter.drawingJsons = EachOnce(FilesNamed(line.Read(1), ".json"));
    if (clearsList) return filter.ClearList();
    if (filter.drawingJsons.empty()) throw ToolError("There is no .json file in there; subfolders are not searched");
    for (const float share : {filter.slowestPercentToRemove, filter.minAccuracyThreshold}) {
        if (share != Clamp01(share)) throw ToolError("--slowest and --min-accuracy are shares from 0 to 1");
    }

    const DrawingFilter::FilterStats stats = filter.RemoveAndDeleteInvalidDrawings();
    ForEachField(stats, [](const char* name, int64_t count) { fmt::print("{:28}{}\n", name, count); });
    if (!filter.isEditing) fmt::print("Nothing was deleted: that takes --delete.\n");
    if (stats.DeleteFailedCount > 0) throw ToolError("Not all could be deleted");
}

void ClearFolder(CommandLine& line) {
    World world;
    auto& manager = Node::Create("Cleanup").Add<ResourceClearManager>();
    bool deletes = false;
    line.Option("folder", manager.folderName, "inside the player's folder");
    line.Option("delete", deletes, "deletes it with all that is in it; else it is only measured");
    line.Read(0, 0);

    const std::string path = manager.GetFolderPath().string();
    if (deletes) {
        if (!manager.ClearAllDrawings()) throw ToolError("Couldn't delete " + path);
        return fmt::print("Deleted {}\n", path);
    }
    const auto [files, bytes] = manager.GetStats();
    fmt::print("{}: {} files, {} bytes\n", path, files, bytes);
}

void RunDebugComponents(CommandLine& line) {
    PerformanceLevel level = PerformanceLevel::High;
    line.Option("level", level, "the stored one: Low, Medium, High or Ultra");
    line.Read(0, 0);

    World world;
    Node::Create("FilePathLogger").Add<FilePathLogger>();
    const auto& manager = Node::Create("PerformanceProfile").Add<PerformanceProfileDebugManager>(level);
    fmt::print("Last applied level: {}\n", EnumName(manager.LastAppliedLevel()));  // readable until the frame ends
    world.RunUpdates();
}

}  // namespace quenrel
