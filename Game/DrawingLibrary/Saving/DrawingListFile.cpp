/*
 * Loads and saves the list of drawings, treating the files in the folder as the truth and the list
 * as a description of them. Load reads the list, fills it up from the backup if it is missing or
 * damaged, drops entries without files, adds whole drawings it doesn't name, and sorts. Save reads
 * the present list again before replacing it, so that entries from elsewhere are merged in and a
 * sound list becomes the backup. Entries are matched by the name of their stroke file, not by
 * their id.
 */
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

// A list and damage can come together, when single entries were skipped. Neither means that there
// is no file.
struct Found {
    std::optional<DrawingCollection> list;  // none without a file, or when nothing of it can be used
    std::string damage;                     // empty when there is none
    bool isUnreadable = false;              // a disk may be away
};

void ReadEntry(JsonReader& in, std::vector<DrawingMetadata>& drawings, std::string& damage) {
    const char* start = in.Position();
    // The reader steps over the entry before it is parsed, so an entry with bad contents costs
    // just itself. Broken syntax throws here, outside the try, and makes Read give up the whole
    // list.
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
    } catch (const IoError& error) {
        return {std::nullopt, error.what(), true};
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
        // The name comes from the contents, so loading the same damaged list at the next start
        // finds its copy and writes no other.
        const Path kept = keptAs(fmt::format("{:08x}", Fnv1a32(json)));
        if (!Files::Exists(kept)) Files::WriteAtomically(kept, json);
    } catch (const IoError&) {
        std::error_code error;
        // The contents may not have been read, so there is no hash to name it by. With the error
        // code a failed move is logged instead of thrown.
        if (mayMove) std::filesystem::rename(file, keptAs(NewGuid()), error);
        if (error) LogError("Can't keep " + file.string() + ": " + error.message());
    }
}

// The first format had whole paths of previews, from either kind of system. False when there was nothing to do.
bool Migrate(DrawingCollection& list) {
    if (list.FormatVersion >= kCurrentFormatVersion) return false;
    bool changed = false;
    for (DrawingMetadata& drawing : list.Drawings) {
        // Both separators are searched for, so "/data/previews/a.png" and a path with backslashes
        // are each cut to the bare name.
        const size_t slash = drawing.PreviewFileName.find_last_of("/\\");
        if (slash == std::string::npos) continue;
        drawing.PreviewFileName.erase(0, slash + 1);
        changed = true;
    }
    return changed;
}

// None when the folder can't be read to its end.
std::optional<std::set<std::string>> NamesIn(const Path& folder) {
    std::set<std::string> names;
    std::error_code error;
    for (std::filesystem::directory_iterator entry(folder, error), end; !error && entry != end;
         entry.increment(error)) {
        names.insert(entry->path().filename());
    }
    // A partial set would be worse than none: LeaveOutDeleted would take the files that weren't
    // reached for deleted ones and drop their drawings.
    return error ? std::nullopt : std::optional(std::move(names));
}

// The names of the files with the strokes.
std::set<std::string> FilesOf(const std::vector<DrawingMetadata>& drawings) {
    std::set<std::string> files;
    for (const DrawingMetadata& drawing : drawings) files.insert(Path(drawing.FileName).filename());
    return files;
}

void AddUnknown(std::vector<DrawingMetadata>& drawings, const std::vector<DrawingMetadata>& others,
                const std::set<std::string>& known) {
    std::ranges::copy_if(others, std::back_inserter(drawings), [&](const DrawingMetadata& other) {
        return !known.contains(Path(other.FileName).filename());
    });
}

void LeaveOutDeleted(std::vector<DrawingMetadata>& drawings, const std::set<std::string>& files) {
    std::erase_if(drawings, [&](const DrawingMetadata& drawing) {
        // One of the two files is enough to keep the entry.
        return !files.contains(Path(drawing.FileName).filename()) &&
               !files.contains(Path(drawing.PreviewFileName).filename());
    });
}

}  // namespace

std::vector<DrawingMetadata> DrawingListFile::Load() const {
    const Path file = _folder / kDrawingListFileName;
    auto [list, damage, isUnreadable] = Read(file);
    if (!damage.empty()) {
        LogError("Loading metadata failed: " + damage);
        // An unreadable file is left where it is, since it may be readable again at the next
        // start. Moving is allowed when nothing of the list could be used.
        if (!isUnreadable) KeepDamagedList(file, !list);
    }
    // From here on the list has a value, which the rest of the method relies on, even if there was
    // neither a list nor a backup.
    if (!list || !damage.empty()) AddBackup(list ? *list : list.emplace());

    bool hasFound = false;
    if (const auto files = NamesIn(_folder)) {
        LeaveOutDeleted(list->Drawings, *files);
        // The entries that remain are passed as known, so the search adds just what the list
        // lacks. This needs the deleted ones to be gone first.
        std::vector<DrawingMetadata> found = FindWholeDrawings(_folder, *files, FilesOf(list->Drawings));
        hasFound = !found.empty();
        std::ranges::move(found, std::back_inserter(list->Drawings));
    }
    // Compared in UTC, so drawings made under different offsets still sort by when they were
    // really made.
    std::ranges::sort(list->Drawings, std::greater(),
                      [](const DrawingMetadata& drawing) { return drawing.CreatedAt.Utc(); });
    // To read what was found takes a while, and the next start needn't.
    if (Migrate(*list) || hasFound) TrySave(list->Drawings);
    return std::move(list->Drawings);
}

void DrawingListFile::AddBackup(DrawingCollection& list) const {
    const Found backup = Read(_folder / kBackupFileName);
    if (!backup.list) return;
    AddUnknown(list.Drawings, backup.list->Drawings, FilesOf(list.Drawings));
    // The lower version wins, so that Migrate also runs over entries taken from an older backup: 2
    // and 1 give 1.
    list.FormatVersion = std::min(list.FormatVersion, backup.list->FormatVersion);
}

void DrawingListFile::Save(std::vector<DrawingMetadata> drawings, const std::string& deletedFile) const {
    const Path file = _folder / kDrawingListFileName;
    // A damaged list is kept aside but neither merged nor copied over the backup. Without any
    // list, the given drawings are simply written.
    if (const Found before = Read(file); !before.damage.empty()) {
        KeepDamagedList(file, before.isUnreadable);
    } else if (before.list) {
        Files::CopyOver(file, _folder / kBackupFileName);
        std::set<std::string> known = FilesOf(drawings);
        known.insert(deletedFile);  // it may still be there, if that has failed
        // An entry that the caller also has is taken from the caller, so a stale copy on disk
        // can't undo a change.
        AddUnknown(drawings, before.list->Drawings, known);
        if (const auto files = NamesIn(_folder)) LeaveOutDeleted(drawings, *files);
    }
    Files::WriteAtomically(
        file, JsonConvertor::SerializeObject(DrawingCollection{kCurrentFormatVersion, std::move(drawings)}));
}

void DrawingListFile::TrySave(std::vector<DrawingMetadata> drawings, const std::string& deletedFile) const {
    try {
        Save(std::move(drawings), deletedFile);
    } catch (const IoError& error) {
        LogError(std::string("SaveDrawingList failed: ") + error.what());
    }
}

}  // namespace quenrel
