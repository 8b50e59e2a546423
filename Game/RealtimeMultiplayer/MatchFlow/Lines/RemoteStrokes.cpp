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

float LengthOf(const LineDataForSave& stroke) {
    float length = 0;
    for (size_t i = 1; i < stroke.Points.size(); ++i) length += Distance(stroke.Points[i - 1], stroke.Points[i]);
    return length;
}

Bounds BoundsOf(const LineDataForSave& stroke) {
    Bounds box;
    for (const Vec3 point : stroke.Points) box.Add(Bounds::Around(point, {}));
    return box;
}

}  // namespace

StrokeIdentity StrokeIdentity::OfRecord(int player, const LineDataForSave& record) {
    return {player, record.StepIndex, record.SortingOrder, record.Points.front().XY(), record.Points.back().XY()};
}

bool StrokeIdentity::Fits(const StrokeIdentity& record) const {
    return player == record.player && stepIndex == record.stepIndex && sortingOrder == record.sortingOrder &&
           IsSamePlace(start, record.start) && (!end || IsSamePlace(*end, *record.end));
}

bool RemoteStrokes::IsTrueTo(const LineDataForSave& record, const LineDataForSave& drawn) {
    constexpr float kSmoothing = 0.5f;  // units
    const Bounds box = BoundsOf(drawn), recorded = BoundsOf(record);
    const auto [shorter, longer] = std::minmax({LengthOf(drawn), LengthOf(record)});
    return (PaintCostOf(drawn) > 0) == (PaintCostOf(record) > 0) && Distance(box.min, recorded.min) < kSmoothing &&
           Distance(box.max, recorded.max) < kSmoothing && longer < 2 * shorter + kSmoothing;
}

// --- strokes come ----------------------------------------------------------------------------------------------------

void RemoteStrokes::AddDrawn(LineDataForSave stroke, const StrokeIdentity& identity) {
    if (stroke.Points.size() >= 2) Insert(_strokes.end(), std::move(stroke), identity);
}

// It is new to whoever began to listen in the middle of it. It may well be the twin of one that was taken back.
void RemoteStrokes::AddJustFinished(int player, LineDataForSave record) {
    const auto identity = StrokeIdentity::OfRecord(player, record);
    const Place known = FindLast([&](const Stroke& stroke) { return stroke.identity.Fits(identity); });
    if (known != _strokes.end()) {
        known->identity = identity;
        if (!IsTrueTo(record, known->saved)) Insert(Erase(known), std::move(record), identity);
        return;
    }
    const auto undone = std::exchange(_undoneWithoutRecord, std::nullopt);
    if (undone && undone->Fits(identity)) return;  // the undo was quicker than the record
    Insert(_strokes.end(), std::move(record), identity);
}

// A new one goes below what its author drew later. There may be thousands, so they are looked up by their order.
bool RemoteStrokes::ShowAllOf(int player, std::vector<LineDataForSave> records) {
    std::multimap<std::pair<int, int>, Place> places;
    for (Place place = _strokes.begin(); place != _strokes.end(); ++place) {
        const StrokeIdentity& identity = place->identity;
        if (identity.player == player) places.emplace(std::pair(identity.stepIndex, identity.sortingOrder), place);
    }
    bool isAnythingNew = false;
    auto unconfirmed = places;
    for (LineDataForSave& record : records) {
        const auto identity = StrokeIdentity::OfRecord(player, record);
        const std::pair order(identity.stepIndex, identity.sortingOrder);
        const auto [first, last] = unconfirmed.equal_range(order);
        const auto known = std::find_if(first, last, [&](const auto& e) { return e.second->identity.Fits(identity); });
        if (known != last && IsTrueTo(record, known->second->saved)) {
            known->second->identity = identity;
            unconfirmed.erase(known);
            continue;
        }
        if (known != last) known->second->identity = identity;  // and it goes
        const auto later = places.upper_bound(order);
        isAnythingNew |= Insert(later == places.end() ? _strokes.end() : later->second, std::move(record), identity);
    }
    for (const auto& [_, place] : unconfirmed) {
        if (place->identity.end) Erase(place);
    }
    return isAnythingNew;
}

bool RemoteStrokes::Insert(Place place, LineDataForSave saved, const StrokeIdentity& identity) {
    const Space& taken = _taken[identity.player];
    if (taken.paint + PaintCostOf(saved) > kMostPaint) MakePlain(saved);
    if (taken.strokes >= kMostStrokes || taken.points + PointsOf(saved) > kMostPoints ||
        taken.ink + InkOf(saved) > kMostInk) {
        return false;
    }
    std::unique_ptr<IReplayLineRenderer> line = Draw(saved);
    if (!line) return false;
    Count(*_strokes.insert(place, {std::move(saved), identity, std::move(line)}), 1);
    return true;
}

void RemoteStrokes::Count(const Stroke& stroke, int times) {
    Space& space = _taken[stroke.identity.player];
    space.strokes += static_cast<size_t>(times);
    space.points += static_cast<size_t>(times) * PointsOf(stroke.saved);
    space.ink += times * InkOf(stroke.saved);
    space.paint += times * PaintCostOf(stroke.saved);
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
    Count(*place, -1);
    return _strokes.erase(place);
}

void RemoteStrokes::Undo(const StrokeIdentity& record) {
    const Place last =
        FindLast([&](const Stroke& stroke) { return stroke.identity.end && stroke.identity.Fits(record); });
    if (last != _strokes.end()) Erase(last);
}

void RemoteStrokes::UndoOneWithoutRecord() {
    const Place last = FindLast([](const Stroke& stroke) { return !stroke.identity.end; });
    if (last == _strokes.end()) return;
    _undoneWithoutRecord = last->identity;
    Erase(last);
}

RemoteStrokes::Place RemoteStrokes::FindLast(const std::function<bool(const Stroke&)>& isMeant) {
    const auto last = std::ranges::find_if(_strokes.rbegin(), _strokes.rend(), isMeant);
    return last == _strokes.rend() ? _strokes.end() : std::next(last).base();
}

void RemoteStrokes::DropThoseWithoutRecord() {
    for (auto place = _strokes.begin(); place != _strokes.end();)
        place = place->identity.end ? std::next(place) : Erase(place);
}

void RemoteStrokes::Clear() {
    while (!_strokes.empty()) Erase(_strokes.begin());
}

std::vector<LineDataForSave> RemoteStrokes::Saved() const {
    std::vector<LineDataForSave> saved;
    for (const Stroke& stroke : _strokes) saved.push_back(stroke.saved);
    return saved;
}

}  // namespace quenrel
