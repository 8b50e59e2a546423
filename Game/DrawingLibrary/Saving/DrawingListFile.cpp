#include "Game/DrawingLibrary/Saving/DrawingListFile.h"

#include <fmt/format.h>

#include <set>

#include "Engine/Base/Hash.h"
#include "Engine/Base/Log.h"
#include "Engine/Base/Random.h"
#include "Game/DrawingLibrary/Records/JsonConvertor.h"
#include "Game/DrawingLibrary/Saving/WholeDrawings.h"

namespace quenrel {

namespace {

constexpr const char* kDrawingListFileName = "drawing_list.json";
constexpr const char* kBackupFileName = "drawing_list.json.bak";
constexpr int kCurrentFormatVersion = 2;

struct Found {
    std::optional<DrawingCollection> list;  // none without a file, or when nothing of it can be used
    std::string damage;                     // empty when there is none
};

void ReadEntry(JsonReader& in, std::vector<DrawingMetadata>& drawings, std::string& damage) {
    const char* start = in.Position();
    in.SkipValue();
    try {
        auto drawing = JsonConvertor::DeserializeObject<DrawingMetadata>({start, in.Position()});
        if (drawing.Id.empty()) throw JsonError("it has no id");
        drawings.push_back(std::move(drawing));
    } catch (const JsonError& error) {
        damage = std::string("an entry is skipped: ") + error.what();
    }
}

Found Read(const Path& file) {
    try {
        const std::optional<std::string> json = Files::TryRead(file);
        if (!json) return {};
        DrawingCollection list;
        std::string damage;
        bool hasDrawings = false;
        JsonReader in(*json);
        for (in.Begin('{'); !in.End('}'); in.Next('}')) {
            if (in.TakeKey("FormatVersion")) {
                list.FormatVersion = in.Integer<int>();
            } else if (in.TakeKey("Drawings")) {
                hasDrawings = true;
                for (in.Begin('['); !in.End(']'); in.Next(']')) ReadEntry(in, list.Drawings, damage);
            } else {
                in.Key();
                in.SkipValue();
            }
        }
        in.ExpectEnd();
        if (!hasDrawings) in.Fail("there is no list in it");
        return {std::move(list), std::move(damage)};
    } catch (const std::exception& error) {
        return {std::nullopt, error.what()};
    }
}

// The same damage is kept once, under a name that nothing else writes to. What can't be copied, for want of room or
// because not a byte of it can be read, moves out of the next list's way instead.
void KeepDamagedList(const Path& file, bool mayMove) {
    const auto keptAs = [&file](const std::string& mark) {
        return file.parent_path() / ("drawing_list.unreadable-" + mark + ".json");
    };
    try {
        const std::string json = Files::Read(file);
        const Path kept = keptAs(fmt::format("{:08x}", Fnv1a32(json)));
        if (!Files::Exists(kept)) Files::WriteAtomically(kept, json);
    } catch (const IoError&) {
        std::error_code error;
        if (mayMove) std::filesystem::rename(file, keptAs(NewGuid()), error);
        if (error) LogError("Can't keep " + file.string() + ": " + error.message());
    }
}

// The first format had whole paths of previews, from either kind of system. False when there was nothing to do.
bool Migrate(DrawingCollection& list) {
    if (list.FormatVersion >= kCurrentFormatVersion) return false;
    bool changed = false;
    for (DrawingMetadata& drawing : list.Drawings) {
        const size_t slash = drawing.PreviewFileName.find_last_of("/\\");
        if (slash == std::string::npos) continue;
        drawing.PreviewFileName.erase(0, slash + 1);
        changed = true;
    }
    return changed;
}

}  // namespace

std::vector<DrawingMetadata> DrawingListFile::Load() const {
    auto [list, damage] = Read(_folder / kDrawingListFileName);
    if (!damage.empty()) {
        LogError("Loading metadata failed: " + damage);
        KeepDamagedList(_folder / kDrawingListFileName, !list);
    }
    const bool isSound = list && damage.empty();
    const bool hasFound = !isSound && Recover(list ? *list : list.emplace());
    std::ranges::sort(list->Drawings, std::greater(),
                      [](const DrawingMetadata& drawing) { return drawing.CreatedAt.Utc(); });
    if (Migrate(*list) || hasFound) TrySave(list->Drawings);
    return std::move(list->Drawings);
}

// What is missing is in the backup, or newer than that and known by its files alone.
bool DrawingListFile::Recover(DrawingCollection& list) const {
    const Found backup = Read(_folder / kBackupFileName);
    Ticks lastKnown = 0;
    if (backup.list) {
        std::set<std::string> ids;
        for (const DrawingMetadata& drawing : list.Drawings) ids.insert(drawing.Id);
        for (const DrawingMetadata& drawing : backup.list->Drawings) {
            if (backup.damage.empty()) lastKnown = std::max(lastKnown, drawing.CreatedAt.Utc());
            if (ids.insert(drawing.Id).second) list.Drawings.push_back(drawing);
        }
        list.FormatVersion = std::min(list.FormatVersion, backup.list->FormatVersion);
    }
    // Neither may know of the last removal.
    std::erase_if(list.Drawings, [this](const DrawingMetadata& drawing) {
        return drawing.FileName.empty() || !Files::Exists(FileOf(drawing.FileName));
    });
    std::set<std::string> files;
    for (const DrawingMetadata& drawing : list.Drawings) files.insert(FileOf(drawing.FileName).filename());
    std::vector<DrawingMetadata> found = FindWholeDrawings(_folder, files, lastKnown);
    std::ranges::move(found, std::back_inserter(list.Drawings));
    return !found.empty();
}

void DrawingListFile::Save(std::vector<DrawingMetadata> drawings) const {
    const Path file = _folder / kDrawingListFileName;
    if (const Found before = Read(file); !before.damage.empty()) {
        KeepDamagedList(file, false);
    } else if (before.list) {
        Files::CopyOver(file, _folder / kBackupFileName);
    }
    Files::WriteAtomically(
        file, JsonConvertor::SerializeObject(DrawingCollection{kCurrentFormatVersion, std::move(drawings)}));
}

bool DrawingListFile::TrySave(std::vector<DrawingMetadata> drawings) const {
    try {
        Save(std::move(drawings));
        return true;
    } catch (const IoError& error) {
        LogError(std::string("SaveDrawingList failed: ") + error.what());
        return false;
    }
}

}  // namespace quenrel
