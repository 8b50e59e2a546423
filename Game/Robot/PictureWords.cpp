/*
 * Checks saved drawings for scripts. One command compares the number of parts in the newest
 * drawing and can remember its path; the other flattens the newest drawing and a named file into
 * lists of strokes and pairs them off. A mismatch is thrown as a RobotError, so a script line
 * fails with the reason.
 */
#include "Game/Robot/PictureWords.h"

#include <fmt/format.h>

#include "Engine/Data/Files.h"
#include "Game/DrawingLibrary/Records/JsonConvertor.h"
#include "Game/DrawingLibrary/Saving/IDrawingSaveService.h"
#include "Game/GuidedDrawing/Polylines/GeometryUtils.h"

namespace quenrel {

namespace {

using Strokes = std::vector<LineDataForSave>;

// Takes the front of the service's list as the newest, so it depends on that order.
Path NewestDrawing(Container& services) {
    const auto drawings = services.Get<IDrawingSaveService>().GetSavedDrawings();
    if (drawings.empty()) throw RobotError("the sketchbook is empty");
    return Files::DataFolder() / drawings.front().FileName;
}

DrawingData Read(const Path& file) { return JsonConvertor::DeserializeEngineObject<DrawingData>(Files::Read(file)); }

// Puts the player's own strokes and the opponents' into one list, since each player's file divides
// the same picture differently. Strokes without points must go: Compare reads Points[0] for its
// message.
Strokes StrokesOf(const Path& file) {
    const DrawingData picture = Read(file);
    Strokes strokes = picture.Lines;
    for (const OpponentDrawingData& part : picture.Opponents) {
        strokes.insert(strokes.end(), part.Lines.begin(), part.Lines.end());
    }
    std::erase_if(strokes, [](const LineDataForSave& stroke) { return stroke.IsDeleted || stroke.Points.empty(); });
    return strokes;
}

// Mostly along its middle, and hardly anywhere beyond its ink: the others get fewer points of a long stroke, and sharp
// tips come out rounder.
bool LiesOn(const LineDataForSave& other, const LineDataForSave& stroke) {
    constexpr float kStep = 0.05f;  // a stroke may have no points but its tips
    const std::vector<Vec3> points = GeometryUtils::ResampleUniform(other.Points, kStep);
    const std::vector<Vec3>& way = stroke.Points;
    float farthest = 0, sum = 0;
    for (const Vec3 point : points) {
        float distance = std::numeric_limits<float>::max();
        for (size_t i = 0; i < way.size(); ++i) {
            // The last point is paired with itself, so a stroke of a single point still counts as
            // a dot. The tiny minimum below keeps that zero length from dividing by zero.
            const Vec2 from = way[i].XY(), along = way[std::min(i + 1, way.size() - 1)].XY() - from;
            const float share = Clamp01(Dot(point.XY() - from, along) / std::max(Dot(along, along), 1e-12f));
            distance = std::min(distance, Distance(point.XY(), from + along * share));
        }
        farthest = std::max(farthest, distance);
        sum += distance;
    }
    // With a width of 0.1 and 10 samples, no sample may be more than 0.07 away and the sum may
    // reach 0.1, which is 0.01 on average.
    return farthest <= 0.7f * stroke.LineWidth && sum <= 0.1f * stroke.LineWidth * static_cast<float>(points.size());
}

// The geometry is tested both ways, since a short piece lies wholly on a longer stroke but not the
// reverse. It comes last because it costs the most.
bool LookAlike(const LineDataForSave& a, const LineDataForSave& b) {
    const auto isNear = [](float x, float y) { return std::abs(x - y) < 0.002f; };
    return isNear(a.LineColor.r, b.LineColor.r) && isNear(a.LineColor.g, b.LineColor.g) &&
           isNear(a.LineColor.b, b.LineColor.b) && isNear(a.LineColor.a, b.LineColor.a) &&
           isNear(a.LineWidth, b.LineWidth) && a.LineType == b.LineType && a.StepIndex == b.StepIndex &&
           a.SortingLayerName == b.SortingLayerName && a.SortingOrder == b.SortingOrder && LiesOn(a, b) && LiesOn(b, a);
}

// Takes theirs by value, because each twin found is struck off. With equal counts this pairs the
// strokes one to one in any order, and two equal strokes need two twins.
void Compare(const Strokes& ours, Strokes theirs) {
    if (ours.size() != theirs.size()) {
        throw RobotError(fmt::format("this picture has {} strokes, the other {}", ours.size(), theirs.size()));
    }
    for (const LineDataForSave& stroke : ours) {
        const auto twin = std::ranges::find_if(theirs, [&](const auto& other) { return LookAlike(stroke, other); });
        if (twin == theirs.end()) {
            throw RobotError(fmt::format("the other picture has no stroke like that of step {} from {:.2f},{:.2f}",
                                         stroke.StepIndex, stroke.Points[0].x, stroke.Points[0].y));
        }
        theirs.erase(twin);
    }
}

}  // namespace

void AddPictureWords(Robot& robot, Container& services) {
    robot.AddCommand("saved", [&](const Robot::Words& words) {
        if (words.size() < 2) throw RobotError("saved PARTS [WORD]");
        const Path file = NewestDrawing(services);
        // The player's own part is not among the opponents, so two opponents make "3". The
        // comparison is of text: "03" would not match.
        const std::string parts = std::to_string(1 + Read(file).Opponents.size());
        if (parts != words[1]) throw RobotError("the newest drawing has " + parts + " parts");
        if (words.size() > 2) robot.memory[words[2]] = file.string();
    });
    robot.AddCommand("compare", [&](const Robot::Words& words) {
        Compare(StrokesOf(NewestDrawing(services)), StrokesOf(words.back()));
    });
}

}  // namespace quenrel
