/*
 * Rebuilds sketchbook entries from the files of a folder. Each preview's name leads to its
 * strokes' file, and the pair counts only if the strokes can be read and the picture has its end.
 * A pair that fails is passed over and the search goes on.
 */
#include "Game/DrawingLibrary/Saving/WholeDrawings.h"

#include "Game/DrawingLibrary/Records/DrawingData.h"
#include "Game/DrawingLibrary/Records/JsonConvertor.h"

namespace quenrel {

namespace {

constexpr std::string_view kPreviewEnd = "_preview.png";

Ticks SavedAt(const Path& file) {
    using HundredNanoseconds = std::chrono::duration<Ticks, std::ratio<1, kTicksPerSecond>>;
    // The file clock may count from a different epoch than the system clock, so the time is
    // converted before the Unix offset is added.
    const auto time = std::chrono::file_clock::to_sys(std::filesystem::last_write_time(file));
    return kUnixEpochTicks + std::chrono::duration_cast<HundredNanoseconds>(time.time_since_epoch()).count();
}

// A copy that was broken off has no end. To decode thousands of pictures would hold up the start.
bool IsWholePng(const std::string& file) {
    return file.starts_with("\x89PNG") && file.ends_with("IEND\xAE\x42\x60\x82");
}

}  // namespace

std::vector<DrawingMetadata> FindWholeDrawings(const Path& folder, const std::set<std::string>& files,
                                               const std::set<std::string>& known) {
    std::vector<DrawingMetadata> drawings;
    for (const std::string& preview : files) {
        if (!preview.ends_with(kPreviewEnd)) continue;
        // "cat_preview.png" gives the id "cat" and the strokes' file "cat.json".
        const std::string id = preview.substr(0, preview.size() - kPreviewEnd.size()), file = id + ".json";
        if (known.contains(file) || !files.contains(file)) continue;
        try {
            // Inside the try, since asking for the time throws if the file has gone meanwhile.
            const Ticks savedAt = SavedAt(folder / file);
            const auto data = JsonConvertor::DeserializeEngineObject<DrawingData>(Files::Read(folder / file));
            // The preview is read only once there are strokes.
            if (data.Lines.empty() || !IsWholePng(Files::Read(folder / preview))) continue;
            const int offset = WallClock::LocalOffsetMinutes();
            // The time is stored as local time with its offset: 120 minutes add 7200 seconds'
            // worth of ticks.
            drawings.push_back({.Id = id,
                                .FileName = file,
                                .PreviewFileName = preview,
                                .CreatedAt = {savedAt + offset * 60 * kTicksPerSecond, offset},
                                .Neon = data.Neon});
        } catch (const std::exception&) {
            // Not a whole drawing.
        }
    }
    return drawings;
}

}  // namespace quenrel
