/*
 * Converts drawings to their smaller form and back, line by line. On the way down the points are
 * rounded; width, color, sorting and step index are copied as they are. The neon flag, touch type,
 * final animation, opponents and the other members of a line aren't carried over, so a drawing
 * that comes back has their defaults.
 */
#include "Game/DrawingLibrary/Records/SerializableDrawingData.h"

namespace quenrel {

SerializableVector3::SerializableVector3(Vec3 v, int decimals) {
    const float power = std::pow(10.0f, static_cast<float>(decimals));
    // nearbyint follows the current rounding mode, by default halves to even: with two decimals,
    // 0.125 becomes 12.5, then 12, then 0.12.
    const auto round = [power](float value) { return std::nearbyint(value * power) / power; };
    x = round(v.x);
    y = round(v.y);
    z = round(v.z);
}

SerializableDrawingData DrawingDataExtensions::ToSerializable(const DrawingData& drawing, int decimals) {
    SerializableDrawingData small;
    for (const LineDataForSave& line : drawing.Lines) {
        SerializableLineData& smallLine = small.Lines.emplace_back();
        for (const Vec3 point : line.Points) smallLine.Points.emplace_back(point, decimals);
        smallLine.LineWidth = line.LineWidth;
        smallLine.LineColor = line.LineColor;
        smallLine.SortingLayerName = line.SortingLayerName;
        smallLine.SortingOrder = line.SortingOrder;
        smallLine.StepIndex = line.StepIndex;
    }
    return small;
}

DrawingData SerializableDrawingData::ToDrawingData() const {
    DrawingData drawing;
    for (const SerializableLineData& smallLine : Lines) {
        LineDataForSave& line = drawing.Lines.emplace_back();
        // Each point becomes a Vec3 through its implicit conversion.
        line.Points.assign(smallLine.Points.begin(), smallLine.Points.end());
        line.LineWidth = smallLine.LineWidth;
        line.LineColor = smallLine.LineColor;
        line.SortingLayerName = smallLine.SortingLayerName;
        line.SortingOrder = smallLine.SortingOrder;
        line.StepIndex = smallLine.StepIndex;
    }
    return drawing;
}

}  // namespace quenrel
