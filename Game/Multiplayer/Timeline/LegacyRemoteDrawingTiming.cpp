#include "Game/Multiplayer/Timeline/LegacyRemoteDrawingTiming.h"

#include <ranges>

#include "Game/Multiplayer/Timeline/GhostPersonality.h"

namespace quenrel {

namespace {

using Timing = LegacyRemoteDrawingTiming;

// What pauses of one kind are like.
struct Gap {
    float shortest, longest;
    float weight, weightSpread;  // its claim on time that is left over
};
constexpr Gap kLineGap{Timing::MinLinePauseSec, Timing::MaxLinePauseSec, 1, 0.25f};
constexpr Gap kStepGap{Timing::MinStepPauseSec, Timing::MaxStepPauseSec, 1.2f, 0.3f};

float Rand(SeededRandom* rng, float from, float to) { return rng ? DrawBetween(*rng, from, to) : (from + to) / 2; }

auto AllLines(ReplaySchedule& schedule) { return schedule.LinesByStep | std::views::values | std::views::join; }

float SumOfStrokes(ReplaySchedule& schedule) {
    float sum = 0;
    for (const LinePlaybackInfo& line : AllLines(schedule)) sum += line.CurrentDuration();
    return sum;
}

// --- pauses ---------------------------------------------------------------------------------------------------------

// In the order in which the replay comes to them.
template <class Visit>
void ForEachGap(const ReplaySchedule& schedule, Visit visit) {
    size_t stepsLeft = schedule.LinesByStep.size();
    for (const auto& [step, lines] : schedule.LinesByStep) {
        for (size_t i = 1; i < lines.size(); ++i) visit(kLineGap);
        if (--stepsLeft > 0) visit(kStepGap);
    }
}

template <class PauseOf>
void FillPauses(ReplaySchedule& schedule, PauseOf pauseOf) {
    schedule.LinePauses.clear();
    schedule.StepPauses.clear();
    ForEachGap(schedule, [&](const Gap& gap) {
        (&gap == &kStepGap ? schedule.StepPauses : schedule.LinePauses).push_back(pauseOf(gap));
    });
    if (!schedule.StepPauses.empty()) schedule.StepPauses.back() = 0;
}

float SumOfMinPauses(const ReplaySchedule& schedule) {
    double sum = 0;
    ForEachGap(schedule, [&](const Gap& gap) { sum += static_cast<double>(gap.shortest); });
    return static_cast<float>(sum);
}

void FillRandomPauses(ReplaySchedule& schedule, SeededRandom* rng) {
    FillPauses(schedule, [&](const Gap& gap) { return Rand(rng, gap.shortest, gap.longest); });
}

void FillMinPauses(ReplaySchedule& schedule) {
    FillPauses(schedule, [](const Gap& gap) { return gap.shortest; });
}

std::vector<float> BuildGapWeights(const ReplaySchedule& schedule, SeededRandom* rng) {
    std::vector<float> weights;
    ForEachGap(schedule,
               [&](const Gap& gap) { weights.push_back(gap.weight + Rand(rng, -gap.weightSpread, gap.weightSpread)); });
    return weights;
}

void DistributeExtra(ReplaySchedule& schedule, const std::vector<float>& weights, float extra) {
    const float sum = std::accumulate(weights.begin(), weights.end(), 0.0f);
    auto weight = weights.begin();
    FillPauses(schedule, [&](const Gap& gap) { return std::min(gap.shortest + extra * *weight++ / sum, gap.longest); });
}

// --- the two kinds of record ----------------------------------------------------------------------------------------

// Strokes take the time they took; only the pauses make up for the rest.
void Normalize_DurationsOnly(ReplaySchedule& schedule, float total, SeededRandom* rng) {
    float drawing = 0;
    for (LinePlaybackInfo& line : AllLines(schedule)) {
        const float duration = line.HasExplicitDuration() ? line.DesiredDurationSec() : line.CurrentDuration();
        line.FitInto(duration);
        drawing += duration;
    }
    if (total <= 0) return FillRandomPauses(schedule, rng);
    const float extra = total - Timing::StartPauseSec - drawing - SumOfMinPauses(schedule);
    if (extra < 0) return FillMinPauses(schedule);
    DistributeExtra(schedule, BuildGapWeights(schedule, rng), extra);
}

void Normalize_LegacyHeuristic(ReplaySchedule& schedule, float total, SeededRandom* rng) {
    if (total <= 0) return FillRandomPauses(schedule, rng);
    const float drawing = SumOfStrokes(schedule);
    const auto factorToLast = [drawing](float seconds) { return seconds / std::max(drawing, 0.01f); };

    const float available = total - Timing::StartPauseSec - SumOfMinPauses(schedule);
    if (available < drawing) {  // the player was quicker than a ghost would be
        const float factor = std::clamp(factorToLast(available), 0.25f, 4.0f);
        for (LinePlaybackInfo& line : AllLines(schedule))
            line.FitInto(std::max(factor * line.CurrentDuration(), 0.01f));
        return FillMinPauses(schedule);
    }
    DistributeExtra(schedule, BuildGapWeights(schedule, rng), available - drawing);
    // What the pauses couldn't take goes to the strokes.
    const float factor = std::clamp(factorToLast(total - Timing::StartPauseSec - schedule.SumOfPauses()), 0.5f, 2.0f);
    for (LinePlaybackInfo& line : AllLines(schedule)) line.FitInto(factor * line.CurrentDuration());
}

}  // namespace

void LegacyRemoteDrawingTiming::Normalize(ReplaySchedule& schedule, int drawingDurationSeconds, SeededRandom* rng) {
    const auto total = static_cast<float>(drawingDurationSeconds);
    schedule.InitialDelaySec = StartPauseSec;
    if (std::ranges::any_of(AllLines(schedule), &LinePlaybackInfo::HasExplicitDuration)) {
        Normalize_DurationsOnly(schedule, total, rng);
    } else {
        Normalize_LegacyHeuristic(schedule, total, rng);
    }
}

}  // namespace quenrel
