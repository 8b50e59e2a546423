/*
 * Keeps the drawings in memory and writes them, with their strokes and previews, to the player's
 * folder. After Initialize, the list in memory answers lookups, while saves and deletions take the
 * _files lock and do their disk work on a worker, with copies of what they need. Saving changes
 * the list in memory once the files are written; deleting changes it at once and lets the files
 * follow. A deletion can therefore come in while a save is waiting, and SaveDrawingAsync checks
 * for that before it puts its drawing back.
 */
#include "Game/DrawingLibrary/Saving/DrawingSaveService.h"

#include "Engine/Async/Workers.h"
#include "Engine/Base/Log.h"
#include "Engine/Base/Random.h"
#include "Engine/Base/Text.h"
#include "Engine/Graphics/Texture.h"
#include "Game/DrawingLibrary/Records/JsonConvertor.h"
#include "Game/DrawingLibrary/Saving/IImageGenerator.h"
#include "Game/Infrastructure/Assets/IPathProvider.h"

namespace quenrel {

namespace {

void DeleteOrWarn(const Path& file) {
    // An entry with an empty file name gives a path that ends in the folder itself, and that must
    // not be deleted.
    if (!file.has_filename()) return;
    try {
        Files::Delete(file);
    } catch (const IoError& error) {
        LogWarning("[DrawingSave] Failed to delete '" + file.string() + "': " + error.what());
    }
}

// The newest of these drawings, files and list. On a worker, where it is done even if the game ends meanwhile. False
// when it can't be; a drawing that isn't in the list yet leaves no files then.
bool Write(const DrawingListFile& list, const std::vector<DrawingMetadata>& drawings, const DrawingData& data,
           const Bitmap& preview, bool isListed, const CancelToken& ct) {
    // The drawing being saved has to be the first one; SaveDrawingAsync puts it there.
    const Path dataFile = list.FileOf(drawings.front().FileName);
    const Path previewFile = list.FileOf(drawings.front().PreviewFileName);
    // Changed ahead of each step, so that the one handler below can log which of them failed.
    const char* failure = "Saving drawing data failed: ";
    try {
        Files::WriteAtomically(dataFile, JsonConvertor::SerializeEngineObject(data));
        ct.ThrowIfCancelled();
        failure = "IO error saving preview: ";
        Files::WriteAtomically(previewFile, EncodePng(preview));
        ct.ThrowIfCancelled();
        failure = "SaveDrawingList failed: ";
        // The list goes last, so it doesn't name a new drawing before both of its files are there.
        // No cancellation is checked after it: once the list is written, the result is true.
        list.Save(drawings);
        return true;
    } catch (const std::exception& error) {
        // The files of a listed drawing stay, because its entry still points to them.
        if (!isListed) {
            DeleteOrWarn(dataFile);
            DeleteOrWarn(previewFile);
        }
        // Cancelling cleans up like a failure, but goes on to the caller without being logged.
        if (dynamic_cast<const Cancelled*>(&error)) throw;
        LogError(std::string(failure) + error.what());
        if (dynamic_cast<const IoError*>(&error)) {
            LogError("Not enough storage space. Free up some space and try again.");
        }
        return false;
    }
}

// A template, so that it gives a const iterator for lookups and a mutable one for DeleteDrawing,
// which moves the entry out.
template <class Drawings>
auto Find(Drawings& drawings, const std::string& id) {
    return std::find_if(drawings.begin(), drawings.end(),
                        [&](const DrawingMetadata& drawing) { return drawing.Id == id; });
}

}  // namespace

void DrawingSaveService::Initialize() {
    if (_initialized) return;
    _initialized = true;

    Files::ClearLeftovers(_paths->PersistentDataPath());
    Files::ClearLeftovers(_paths->TemporaryCachePath());
    _drawings = List().Load();
}

Task<bool> DrawingSaveService::SaveDrawingAsync(std::string title, DrawingData drawingData,
                                                std::vector<std::shared_ptr<DrawnLine>> drawnLines,
                                                SavedDuration drawingDuration, float accuracy, bool neon,
                                                CancelToken ct, std::string id) {
    if (drawnLines.empty()) throw std::invalid_argument("No lines to save");
    ct.ThrowIfCancelled();
    EnsureReady();
    // Held until the coroutine ends, so another save or a deletion waits for the preview as well
    // as for the writing.
    const AsyncLock::Guard lock = co_await _files.Acquire(ct);

    const std::string name = NewGuid();
    if (id.empty()) id = name;
    // A copy, as the entry itself may move or vanish from _drawings during the waits below.
    const std::optional<DrawingMetadata> earlier = TryGetDrawingMetadata(id);  // its files are written anew
    // Saving under a known id reuses its file names and so replaces the files. A new drawing gets
    // fresh names, and without a given id the same GUID serves as its id.
    DrawingMetadata drawing{.Id = id,
                            .FileName = earlier ? earlier->FileName : name + ".json",
                            .PreviewFileName = earlier ? earlier->PreviewFileName : name + "_preview.png",
                            .Title = std::move(title),
                            .DrawingDuration = drawingDuration,
                            .Accuracy = accuracy,
                            .Neon = neon};
    drawingData.Neon = neon;

    Bitmap preview;
    try {
        const std::shared_ptr<Texture> texture = co_await _images->GeneratePreviewAsync(drawnLines, neon, ct);
        ct.ThrowIfCancelled();
        if (!texture) co_return false;
        preview = texture->Read();
    } catch (const Cancelled&) {
        throw;
    } catch (const std::exception& error) {
        LogError(std::string("[DrawingSave] SaveDrawingAsync failed: ") + error.what());
        co_return false;
    }

    drawing.CreatedAt = SavedMoment::Now();
    // The worker gets a changed copy, and _drawings stays as it was until the write has succeeded.
    // A failed save thus leaves the list in memory alone.
    std::vector<DrawingMetadata> drawings = _drawings;
    std::erase_if(drawings, [&](const DrawingMetadata& other) { return other.Id == id; });
    drawings.insert(drawings.begin(), drawing);
    const bool isSaved = co_await Background(
        [list = List(), drawings = std::move(drawings), data = std::move(drawingData), preview = std::move(preview),
         isListed = earlier.has_value(), ct] { return Write(list, drawings, data, preview, isListed, ct); },
        ct);
    if (!isSaved) co_return false;
    // DeleteDrawing takes the entry out without waiting for the lock. If it did so during this
    // save, inserting the drawing again would bring it back in memory while its files are about to
    // go.
    const bool wasDeleted = earlier && !TryGetDrawingMetadata(id);  // meanwhile; its files go next
    std::erase_if(_drawings, [&](const DrawingMetadata& other) { return other.Id == id; });
    if (!wasDeleted) _drawings.insert(_drawings.begin(), std::move(drawing));
    co_return true;
}

std::optional<FullDrawingData> DrawingSaveService::LoadDrawing(const std::string& id) {
    if (IsBlank(id)) return std::nullopt;
    EnsureReady();
    const auto drawing = Find(_drawings, id);
    // An unknown id and an entry without a file give the same empty result as a file that can't be
    // read; the last of these is logged as well.
    if (drawing == _drawings.end() || drawing->FileName.empty()) return std::nullopt;
    try {
        const std::string json = Files::Read(List().FileOf(drawing->FileName));
        return FullDrawingData{JsonConvertor::DeserializeEngineObject<DrawingData>(json), *drawing};
    } catch (const std::exception& error) {
        LogError("Loading drawing data failed: " + drawing->FileName + ": " + error.what());
        return std::nullopt;
    }
}

void DrawingSaveService::DeleteDrawing(const std::string& drawingId) {
    if (IsBlank(drawingId)) return;
    EnsureReady();
    const auto found = Find(_drawings, drawingId);
    if (found == _drawings.end()) {
        LogWarning("[DrawingSave] Delete: drawing '" + drawingId + "' not found.");
        return;
    }
    // Moved out before the erase, which invalidates the iterator. From here on lookups no longer
    // find the drawing, even though its files are still there.
    DrawingMetadata drawing = std::move(*found);
    _drawings.erase(found);
    RunSafe(DeleteFilesAsync(std::move(drawing)), "Deleting a drawing");
}

Task<> DrawingSaveService::DeleteFilesAsync(DrawingMetadata drawing) {
    const AsyncLock::Guard lock = co_await _files.Acquire();
    // The list is copied after the lock is taken, so it holds what a save that ran before has
    // added.
    co_await Background([list = List(), drawings = _drawings, drawing = std::move(drawing)] {
        DeleteOrWarn(list.FileOf(drawing.FileName));
        DeleteOrWarn(list.FileOf(drawing.PreviewFileName));
        // The name is passed along so that Save doesn't merge the entry back in from the list on
        // disk, which still has it.
        list.TrySave(drawings, drawing.FileName);
    });
}

std::optional<DrawingMetadata> DrawingSaveService::TryGetDrawingMetadata(const std::string& id) const {
    const auto drawing = Find(_drawings, id);
    return drawing != _drawings.end() ? std::optional(*drawing) : std::nullopt;
}

void DrawingSaveService::EnsureReady() const {
    if (!_initialized) {
        throw std::logic_error("DrawingSaveService.Initialize() must be called on main thread before use.");
    }
}

// Made anew for each use. It holds just the folder, so a worker can own its copy and needn't reach
// into the service.
DrawingListFile DrawingSaveService::List() const { return DrawingListFile(_paths->PersistentDataPath()); }

}  // namespace quenrel
