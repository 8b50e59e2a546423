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

UploadedDrawing ReadAsPart(const std::string& json, std::string_view path) {
    const auto catalogue = Resources::ReadText("Configs/MultiplayerDrawingsConfig", {".json"});
    if (!catalogue) throw std::runtime_error("the catalogue of pictures is missing");
    for (const MultiplayerDrawingConfig& picture : FromJson<MultiplayerDrawingsConfig>(*catalogue).drawings) {
        for (int part = 0; part < picture.totalParts; ++part) {
            const std::string folder = fmt::format("/{0}/{0}_{1}/", picture.drawingId, part);
            if (("/" + std::string(path.substr(0, path.rfind('/') + 1))).ends_with(folder)) {
                return {ReadRemoteDrawing(json, picture, part), picture.drawingId, part};
            }
        }
    }
    throw std::runtime_error("its folder is that of no picture's part");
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
