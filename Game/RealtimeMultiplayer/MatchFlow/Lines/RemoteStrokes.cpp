#include "Game/RealtimeMultiplayer/MatchFlow/Lines/RemoteStrokes.h"

#include <ranges>

#include "Engine/Scene/Node.h"

namespace quenrel {

namespace {

bool IsSamePlace(Vec2 a, Vec2 b) { return (a - b).LengthSquared() <= 1e-8f; }

// With those that the sketchbook's picture puts between points that are far apart.
size_t PointsOf(const LineDataForSave& stroke) {
    constexpr float kFarApart = 0.1f;
    size_t count = stroke.Points.size();
    for (size_t i = 1; i < stroke.Points.size(); ++i) {
        count += static_cast<size_t>(Distance(stroke.Points[i - 1], stroke.Points[i]) / kFarApart);
    }
    return count;
}

// A brush that turns paints too, even if it stays where it is.
double InkOf(const LineDataForSave& stroke) {
    double length = stroke.LineWidth;
    Vec2 heading;
    for (size_t i = 1; i < stroke.Points.size(); ++i) {
        const Vec2 way = (stroke.Points[i] - stroke.Points[i - 1]).XY();
        if (way.Length() == 0) continue;
        const Vec2 before = std::exchange(heading, way / way.Length());
        length += way.Length() + Distance(before, heading) * stroke.LineWidth / 2;
    }
    return length * std::max(stroke.LineWidth, 0.1f);  // a thin brush has all the more stamps
}

}  // namespace

StrokeIdentity StrokeIdentity::OfRecord(int player, const LineDataForSave& record) {
    return {player, record.StepIndex, record.SortingOrder, record.Points.front().XY(), record.Points.back().XY()};
}

bool StrokeIdentity::Fits(const StrokeIdentity& record) const {
    return player == record.player && stepIndex == record.stepIndex && sortingOrder == record.sortingOrder &&
           IsSamePlace(start, record.start) && (!end || IsSamePlace(*end, *record.end));
}

// --- strokes come ----------------------------------------------------------------------------------------------------

void RemoteStrokes::AddDrawn(LineDataForSave stroke, const StrokeIdentity& identity) {
    if (stroke.Points.size() >= 2) Insert(_strokes.end(), std::move(stroke), identity);
}

// It is new to whoever began to listen in the middle of it. It may well be the twin of one that was taken back.
void RemoteStrokes::AddJustFinished(int player, LineDataForSave record) {
    const auto identity = StrokeIdentity::OfRecord(player, record);
    if (Recognize(identity, record)) return;
    if (!_undone.empty() && !_undone.back().end && _undone.back().Fits(identity)) {
        _undone.back() = identity;  // the undo was quicker than the record
    } else {
        Insert(_strokes.end(), std::move(record), identity);
    }
}

// It goes below what its author drew later, or the next undo would take the wrong one.
bool RemoteStrokes::AddFromSnapshot(int player, LineDataForSave record) {
    const auto identity = StrokeIdentity::OfRecord(player, record);
    if (Recognize(identity, record)) return false;
    if (std::ranges::any_of(_undone, [&](const StrokeIdentity& undone) { return undone.Fits(identity); })) return false;
    const auto later = std::ranges::find_if(_strokes, [&](const Stroke& stroke) {
        return std::tie(stroke.saved.StepIndex, stroke.saved.SortingOrder) >
               std::tie(record.StepIndex, record.SortingOrder);
    });
    return Insert(later, std::move(record), identity);
}

bool RemoteStrokes::Recognize(const StrokeIdentity& identity, const LineDataForSave& record) {
    for (Stroke& stroke : std::views::reverse(_strokes)) {
        if (!stroke.identity.Fits(identity)) continue;
        stroke.identity = identity;
        if (PaintCostOf(stroke.saved) > 0 && PaintCostOf(record) == 0) Repaint(stroke);
        return true;
    }
    return false;
}

// It was drawn with a brush, and is more than its seat has paint for.
void RemoteStrokes::Repaint(Stroke& stroke) {
    _paint -= PaintCostOf(stroke.saved);
    MakePlain(stroke.saved);
    if (Node* node = stroke.line->SceneObject()) node->Destroy();
    stroke.line = Draw(stroke.saved);
}

bool RemoteStrokes::Insert(Place place, LineDataForSave saved, const StrokeIdentity& identity) {
    if (_paint + PaintCostOf(saved) > kMostPaint) MakePlain(saved);
    const double ink = _ink + InkOf(saved);
    const size_t points = _points + PointsOf(saved);
    if (_strokes.size() == kMostStrokes || points > kMostPoints || ink > kMostInk) return false;
    std::unique_ptr<IReplayLineRenderer> line = Draw(saved);
    if (!line) return false;
    _points = points;
    _ink = ink;
    _paint += PaintCostOf(saved);
    _strokes.insert(place, {std::move(saved), identity, std::move(line)});
    return true;
}

std::unique_ptr<IReplayLineRenderer> RemoteStrokes::Draw(const LineDataForSave& stroke) const {
    std::unique_ptr<IReplayLineRenderer> line = _makeLine(stroke);
    if (!line) return nullptr;
    line->SetPositions(stroke.Points);
    line->RebuildIfNeeded();
    return line;
}

// --- and go ----------------------------------------------------------------------------------------------------------

RemoteStrokes::Place RemoteStrokes::Erase(Place place) {
    if (Node* node = place->line->SceneObject()) node->Destroy();
    _points -= PointsOf(place->saved);
    _ink -= InkOf(place->saved);
    _paint -= PaintCostOf(place->saved);
    return _strokes.erase(place);
}

void RemoteStrokes::Undo(const StrokeIdentity& record) {
    UndoLast([&](const Stroke& stroke) { return stroke.identity.end && stroke.identity.Fits(record); });
}

void RemoteStrokes::UndoOneWithoutRecord() {
    UndoLast([](const Stroke& stroke) { return !stroke.identity.end; });
}

void RemoteStrokes::UndoLast(const std::function<bool(const Stroke&)>& isMeant) {
    const auto last = std::ranges::find_if(_strokes.rbegin(), _strokes.rend(), isMeant);
    if (last == _strokes.rend()) return;
    if (_undone.size() == kMostStrokes) _undone.pop_front();
    _undone.push_back(last->identity);
    Erase(std::next(last).base());
}

void RemoteStrokes::DropThoseWithoutRecord() {
    for (auto place = _strokes.begin(); place != _strokes.end();)
        place = place->identity.end ? place + 1 : Erase(place);
}

void RemoteStrokes::Clear() {
    while (!_strokes.empty()) Erase(_strokes.end() - 1);
}

std::vector<LineDataForSave> RemoteStrokes::Saved() const {
    std::vector<LineDataForSave> saved;
    for (const Stroke& stroke : _strokes) saved.push_back(stroke.saved);
    return saved;
}

}  // namespace quenrel
