#include "Game/Multiplayer/Timeline/PreparedReplay.h"

#include <bit>
#include <tuple>

#include "Game/Multiplayer/Timeline/HumanizedTimeline.h"
#include "Game/Multiplayer/Timeline/LegacyRemoteDrawingTiming.h"
#include "Game/Multiplayer/Timeline/ReplayPoints.h"

namespace quenrel {

namespace {

constexpr float kWidthMin = 0.01f, kWidthBaseline = 0.1f, kWidthMax = 0.3f;
constexpr float kOutlineSlowdown = 1.3f, kFillSlowdown = 0.8f;
constexpr float kRandomJitter = 0.1f;
constexpr float kSpeedFloor = 0.004f, kSpeedCeil = 0.06f;  // seconds a point

int32_t GetSeedFor(const RemoteDrawingData& data, int opponentIndex) {
    const int milliseconds = RoundHalfEven(static_cast<double>(static_cast<float>(data.DrawingDurationSeconds) * 1000));
    const int accuracy = data.Accuracy == 0 ? 0 : std::bit_cast<int32_t>(data.Accuracy);  // there are two zeros
    uint32_t hash = 17;
    for (const int part : {static_cast<int>(data.Lines.size()), milliseconds, accuracy, opponentIndex}) {
        hash = hash * 31 + static_cast<uint32_t>(part);
    }
    return static_cast<int32_t>(hash);
}

bool HasTimeline(const std::vector<LineDataForSave>& lines) {
    return std::ranges::any_of(lines, [](const auto& line) { return line.StartMs >= 0 && line.StartMs < line.EndMs; });
}

// Thin lines are drawn with care, broad ones and colouring in a hurry.
float BaseSecPerPoint(const LineDataForSave& stroke, const GhostPersonality& personality, SeededRandom& rng) {
    const float width = stroke.LineWidth;
    const float byWidth = width < kWidthBaseline
                              ? Lerp(1.2f, 1.0f, Clamp01((width - kWidthMin) / (kWidthBaseline - kWidthMin)))
                              : Lerp(1.0f, 0.6f, Clamp01((width - kWidthBaseline) / (kWidthMax - kWidthBaseline)));
    const float slowdown = stroke.LineType == LineDrawnType::Fill ? kFillSlowdown : kOutlineSlowdown;
    const float jitter = DrawBetween(rng, -kRandomJitter / 2, kRandomJitter / 2);
    return std::clamp(byWidth * slowdown * (1 + jitter) / personality.StrokeSpeedMultiplier, kSpeedFloor, kSpeedCeil);
}

void GroupLines(PreparedReplay& replay, const std::vector<LineDataForSave>& strokes, PerformanceLevel level) {
    for (const LineDataForSave& stroke : strokes) {
        if (stroke.Kind != SavedLineKind::LineRenderer || stroke.Points.empty()) continue;
        const int step = stroke.StepIndex >= 0 ? stroke.StepIndex : stroke.SortingOrder / 100;
        replay.LinesByStep[step].push_back(
            {stroke, ReplayPointsOf(stroke, level), BaseSecPerPoint(stroke, replay.Personality, replay.Rng)});
    }
    for (auto& [step, lines] : replay.LinesByStep) {
        std::ranges::sort(lines, {}, [](const LinePlaybackInfo& line) {
            return std::tuple(line.Data.SortingOrder, line.Data.LineType, std::max(line.Data.StartMs, 0));
        });
    }
}

}  // namespace

PreparedReplay PrepareReplay(const RemoteDrawingData& data, int opponentIndex, PerformanceLevel level) {
    PreparedReplay replay;
    replay.Rng = SeededRandom(GetSeedFor(data, opponentIndex));
    replay.Personality = InitPersonality(replay.Rng);
    replay.UseTimeline = HasTimeline(data.Lines);
    replay.DrawingDurationSeconds = data.DrawingDurationSeconds;
    GroupLines(replay, data.Lines, level);
    if (replay.LinesByStep.empty()) return replay;

    if (replay.UseTimeline) {
        replay.TimelineTotalDurationSec = NormalizeTimelineHumanized(replay, replay.Personality, replay.Rng);
        replay.DrawingDurationSeconds = RoundHalfEven(static_cast<double>(replay.TimelineTotalDurationSec));
    } else {
        LegacyRemoteDrawingTiming::Normalize(replay, data.DrawingDurationSeconds, &replay.Rng);
    }
    return replay;
}

}  // namespace quenrel
