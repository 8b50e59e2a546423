#include "Game/DrawingLibrary/Saving/WholeDrawings.h"

#include "Engine/Graphics/Bitmap.h"
#include "Game/DrawingLibrary/Records/DrawingData.h"
#include "Game/DrawingLibrary/Records/JsonConvertor.h"

namespace quenrel {

namespace {

constexpr std::string_view kPreviewEnd = "_preview.png";

Ticks SavedAt(const Path& file) {
    using HundredNanoseconds = std::chrono::duration<Ticks, std::ratio<1, kTicksPerSecond>>;
    const auto time = std::chrono::file_clock::to_sys(std::filesystem::last_write_time(file));
    return kUnixEpochTicks + std::chrono::duration_cast<HundredNanoseconds>(time.time_since_epoch()).count();
}

}  // namespace

std::vector<DrawingMetadata> FindWholeDrawings(const Path& folder, const std::set<std::string>& known,
                                               Ticks savedAfter) {
    std::vector<DrawingMetadata> drawings;
    std::error_code none;  // a folder that can't be read has none
    for (const auto& entry : std::filesystem::directory_iterator(folder, none)) {
        const std::string preview = entry.path().filename();
        if (!preview.ends_with(kPreviewEnd)) continue;
        const std::string id = preview.substr(0, preview.size() - kPreviewEnd.size()), file = id + ".json";
        try {
            if (known.contains(file)) continue;
            const Ticks savedAt = SavedAt(folder / file);
            if (savedAt <= savedAfter) continue;
            const auto data = JsonConvertor::DeserializeEngineObject<DrawingData>(Files::Read(folder / file));
            if (data.Lines.empty() || !DecodePng(Files::Read(entry.path()))) continue;
            const int offset = WallClock::LocalOffsetMinutes();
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
