#include "Game/Tools/Cleanup/CleanupTools.h"

#include "Engine/Scene/World.h"
#include "Game/Tools/Cleanup/DebugComponents.h"
#include "Game/Tools/Cleanup/DrawingFilter.h"
#include "Game/Tools/Cleanup/ResourceClearManager.h"

namespace quenrel {

void FilterDrawings(CommandLine& line) {
    World world;
    auto& filter = Node::Create("Filter").Add<DrawingFilter>();
    line.Option("slowest", filter.slowestPercentToRemove, "the share of the slowest that goes, 0 to 1");
    line.Option("min-accuracy", filter.minAccuracyThreshold, "what is less accurate goes");
    line.Option("start-at-zero", filter.removeIfFirstLineStartsAtZero, "what has its first stroke at 0 ms goes");
    line.Option("late-start", filter.removeIfFirstLineStartsTooLate, "what has its first stroke too late goes");
    line.Option("max-start-ms", filter.maxAllowedFirstLineStartMs, "what comes later is too late");
    line.Option("delete", filter.isEditing, "deletes the files; else they are only named");
    filter.drawingJsons = FilesNamed(line.Read(1), ".json");
    if (filter.slowestPercentToRemove < 0 || filter.slowestPercentToRemove > 1) {
        throw ToolError("--slowest is a share from 0 to 1");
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
