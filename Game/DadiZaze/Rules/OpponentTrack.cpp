#include "Game/DadiZaze/Rules/OpponentTrack.h"

#include "Game/DrawingLibrary/Records/JsonConvertor.h"

namespace quenrel {

namespace {

// All far beyond what a battle of a minute brings.
constexpr size_t kMostStrokes = 16;     // of a figure
constexpr size_t kMostPoints = 10'000;  // of a stroke
constexpr float kFarthest = 100;        // world units
constexpr float kLongest = 600;         // seconds, of a stroke or a pause

bool IsSound(const SpellStrokeLine& line) {
    const auto isNear = [](Vec3 point) { return point.LengthSquared() <= kFarthest * kFarthest; };  // and finite
    return !line.Points.empty() && line.Points.size() <= kMostPoints && std::ranges::all_of(line.Points, isNear) &&
           std::isfinite(line.DurationSec) && std::isfinite(line.PauseBeforeMs);
}

// Its lines stay on the opponent's side.
void Tame(SpellStrokeLine& line) {
    for (Vec3& point : line.Points) {
        point = {std::clamp(point.x, -kOpponentReach.x, kOpponentReach.x),
                 std::clamp(point.y, -kOpponentReach.y, kOpponentReach.y), 0};
    }
    line.DurationSec = std::clamp(line.DurationSec, 0.0f, kLongest);
    line.PauseBeforeMs = std::clamp(line.PauseBeforeMs, 0.0f, kLongest * 1000);
}

}  // namespace

std::shared_ptr<const SpellBattleTrack> ReadOpponentTrack(const std::string& document) {
    const auto battle = JsonConvertor::DeserializeObject<DadiZazeBattleSave>(document);
    if (!battle.track) return nullptr;
    auto track = std::make_shared<SpellBattleTrack>(*battle.track);
    for (SpellStroke& figure : track->Figures) {
        std::erase_if(figure.lines, std::not_fn(IsSound));
        if (figure.lines.size() > kMostStrokes) figure.lines.resize(kMostStrokes);
        std::ranges::for_each(figure.lines, Tame);
        figure.Accuracy = std::isfinite(figure.Accuracy) ? Clamp01(figure.Accuracy) : 0;
    }
    std::erase_if(track->Figures, [](const SpellStroke& figure) { return figure.lines.empty(); });
    return track;
}

}  // namespace quenrel
