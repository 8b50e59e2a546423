#include "Game/Multiplayer/Storage/RemoteDrawingWriter.h"

#include "Game/DrawingLibrary/Records/JsonConvertor.h"
#include "Game/DrawingLibrary/Records/JsonTrimmer.h"

namespace quenrel {

namespace {

constexpr float kFinest = 0.06f;            // line, in world units: so it shows in a whole part, even in pencil
constexpr float kFinestShare = 1 / 200.0f;  // of the drawing's size, which one stroke far from the part makes large

void ThickenFineLines(std::vector<LineDataForSave>& lines) {
    Bounds drawing;
    for (const LineDataForSave& line : lines) {
        for (const Vec3 point : line.Points) drawing.Add(point);
    }
    const Vec3 size = drawing.Size();
    const float finest = std::max({kFinest, size.x * kFinestShare, size.y * kFinestShare});
    for (LineDataForSave& line : lines) line.LineWidth = std::max(line.LineWidth, finest);
}

}  // namespace

std::string WriteRemoteDrawing(RemoteDrawingData record) {
    ThickenFineLines(record.Lines);
    return JsonTrimmer::TrimFloats(JsonConvertor::SerializeObject(record));
}

}  // namespace quenrel
