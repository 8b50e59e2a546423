#include "Game/Multiplayer/Timeline/HumanizedTimeline.h"

namespace quenrel {

namespace {

using Line = LinePlaybackInfo;

constexpr float kShortestStroke = 0.01f;

float DesiredDuration(const Line& line) {
    if (line.HasExplicitDuration()) return line.DesiredDurationSec();
    return line.DurationSec() > 0 ? line.DurationSec() : line.CurrentDuration();
}

float RecordedEnd(const Line& line) { return line.StartSec() + DesiredDuration(line); }

float ComputeBaseGapFromTimeline(const Line& current, const Line& next) {
    return std::max(next.StartSec() - RecordedEnd(current), 0.0f);
}

// How far the hand has to go.
float Reach(const Line& current, const Line& next) { return Distance(current.Points.back(), next.Points.front()); }

float HumanizeInterLinePause(float pause, const Line& current, const Line& next, SeededRandom& rng) {
    if (Reach(current, next) < 0.06f) pause *= 0.75f;
    if (Reach(current, next) > 0.45f) pause *= 1.18f;
    if (next.Data.LineType == LineDrawnType::Fill) pause *= 0.9f;
    return pause * DrawBetween(rng, 0.92f, 1.1f);
}

float HumanizeStepPause(float pause, const Line& current, const Line& next, SeededRandom& rng) {
    if (Reach(current, next) > 0.5f) pause *= 1.15f;
    return pause * DrawBetween(rng, 0.95f, 1.12f);
}

struct Span {
    float first = std::numeric_limits<float>::max();
    float last = 0;
};

Span RecordedSpan(const ReplaySchedule& schedule) {
    Span span;
    for (const auto& [step, lines] : schedule.LinesByStep) {
        float previousEnd = 0;  // where a stroke without a time of its own begins
        for (const Line& line : lines) {
            const float start = line.StartSec() > 0 ? line.StartSec() : previousEnd;
            span = {std::min(span.first, start), std::max(span.last, start + DesiredDuration(line))};
            previousEnd = RecordedEnd(line);
        }
    }
    return span;
}

void AddRawPauses(ReplaySchedule& schedule, float pauseMultiplier, SeededRandom& rng) {
    const Line* previous = nullptr;
    for (const auto& [step, lines] : schedule.LinesByStep) {
        for (const Line& line : lines) {
            if (previous) {
                const float gap = ComputeBaseGapFromTimeline(*previous, line) * pauseMultiplier;
                if (&line == &lines.front()) {
                    schedule.StepPauses.push_back(HumanizeStepPause(gap, *previous, line, rng));
                } else {
                    schedule.LinePauses.push_back(HumanizeInterLinePause(gap, *previous, line, rng));
                }
            }
            previous = &line;
        }
    }
}

}  // namespace

float NormalizeTimelineHumanized(ReplaySchedule& schedule, const GhostPersonality& personality, SeededRandom& rng) {
    const auto durationOf = [&](const Line& line) {
        return std::max(DesiredDuration(line) / personality.StrokeSpeedMultiplier, kShortestStroke);
    };
    float drawing = 0;
    for (auto& [step, lines] : schedule.LinesByStep) {
        std::ranges::sort(lines, {}, [](const Line& line) {
            return std::pair(std::max(line.Data.StartMs, 0), line.Data.SortingOrder);
        });
        for (const Line& line : lines) drawing += durationOf(line);
    }
    const Span recorded = RecordedSpan(schedule);
    AddRawPauses(schedule, personality.PauseMultiplier, rng);

    // The habits shift time between strokes and pauses; the whole takes as long as it did.
    const float span = std::max(recorded.last - recorded.first, 0.05f);
    const float scale = std::clamp(span / (drawing + schedule.SumOfPauses()), 0.35f, 3.0f);
    for (auto& [step, lines] : schedule.LinesByStep) {
        for (Line& line : lines) line.FitInto(std::max(scale * durationOf(line), kShortestStroke));
    }
    for (float& pause : schedule.LinePauses) pause *= scale;
    for (float& pause : schedule.StepPauses) pause *= scale;
    if (!schedule.StepPauses.empty()) schedule.StepPauses.back() = 0;

    schedule.InitialDelaySec = recorded.first;
    return recorded.first + span;
}

}  // namespace quenrel
