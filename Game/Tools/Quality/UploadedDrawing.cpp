#include "Game/Tools/Quality/UploadedDrawing.h"

#include <fmt/format.h>

#include "Engine/Data/Json.h"
#include "Engine/Data/Resources.h"
#include "Game/DrawingLibrary/Catalogue/DrawingCatalogue.h"
#include "Game/Multiplayer/Storage/RemoteDrawingReader.h"

namespace quenrel {

namespace {

// Only which lines are there at all.
struct Outline {
    struct Line {
        bool IsDeleted = false;
        FIELDS(IsDeleted)
    };
    std::vector<std::optional<Line>> Lines;
    FIELDS(Lines)
};

// The game looks below a part's folder at any depth, so the first one in the path counts: whoever makes up a name can
// put another part's folder into it.
UploadedDrawing ReadAsPart(const std::string& json, std::string_view path) {
    const auto catalogue = Resources::ReadText("Configs/MultiplayerDrawingsConfig", {".json"});
    if (!catalogue) throw std::runtime_error("the catalogue of pictures is missing");
    const auto pictures = FromJson<MultiplayerDrawingsConfig>(*catalogue).drawings;
    const std::string folders = fmt::format("/{}", path);
    size_t first = folders.npos;
    const MultiplayerDrawingConfig* claimed = nullptr;
    int claimedPart = 0;
    for (const MultiplayerDrawingConfig& picture : pictures) {
        for (int part = 0; part < picture.totalParts; ++part) {
            const size_t at = folders.find(fmt::format("/{0}/{0}_{1}/", picture.drawingId, part));
            if (at >= first) continue;
            first = at;
            claimed = &picture;
            claimedPart = part;
        }
    }
    if (!claimed) throw std::runtime_error("its folder is that of no picture's part");
    return {ReadRemoteDrawing(json, *claimed, claimedPart), claimed->drawingId, claimedPart};
}

}  // namespace

UploadedDrawingRef ReadUploadedDrawing(std::string_view json, std::string_view path) {
    json = WithoutByteOrderMark(json);
    UploadedDrawing drawing = ReadAsPart(std::string(json), path);
    const auto outline = FromJson<std::optional<Outline>>(WithFiniteNumbers(json));
    if (!outline) return nullptr;
    drawing.IsFirstLineMissing = !outline->Lines.empty() && !outline->Lines.front();
    return std::make_shared<UploadedDrawing>(std::move(drawing));
}

}  // namespace quenrel
