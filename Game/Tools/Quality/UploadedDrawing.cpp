#include "Game/Tools/Quality/UploadedDrawing.h"

#include "Engine/Data/Json.h"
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

}  // namespace

UploadedDrawingRef ReadUploadedDrawing(std::string_view json) {
    json = WithoutByteOrderMark(json);
    UploadedDrawing drawing{ReadRemoteDrawing(std::string(json))};
    const auto outline = FromJson<std::optional<Outline>>(json);
    if (!outline) return nullptr;
    drawing.IsFirstLineMissing = !outline->Lines.empty() && !outline->Lines.front();
    return std::make_shared<UploadedDrawing>(std::move(drawing));
}

Rect AreaOf(const RemoteDrawingData& drawing) {
    Bounds area;
    for (const LineDataForSave& line : drawing.Lines) {
        if (!IsDrawable(line)) continue;
        const Vec3 reach = Vec3(1, 1) * (line.LineWidth / 2);
        for (const Vec3 point : line.Points) {
            area.Add(point - reach);
            area.Add(point + reach);
        }
    }
    return area.IsEmpty() ? Rect{} : Rect::Between(area.min.XY(), area.max.XY());
}

}  // namespace quenrel
