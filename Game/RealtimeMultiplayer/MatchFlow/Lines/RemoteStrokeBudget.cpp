#include "Game/RealtimeMultiplayer/MatchFlow/Lines/RemoteStrokeBudget.h"

#include "Game/Services/Device/DevicePerformanceManager.h"

namespace quenrel {

namespace {

constexpr float kSmallestStep = 0.0025f;
constexpr int kRibbonPointsAFrame = 256;

struct StampTier {
    int pointsAFrame;
    int moreNewPoints;
    float shortestInterval;
};
// By the device's level.
constexpr StampTier kStamps[] = {{64, 4, 0.075f}, {88, 2, 0.06f}, {96, 0, 0.045f}, {96, 0, 0.033f}};
constexpr StampTier kHeavyStamps[] = {{48, 6, 0.075f}, {72, 4, 0.06f}, {96, 2, 0.045f}, {96, 0, 0.033f}};

StrokeCenterLine::Steps StepsOf(bool isStamp, const RemoteStrokeBudget::Tuning& tuning) {
    float step =
        std::max(tuning.targetStep, kSmallestStep) * std::max(DevicePerformanceManager::StepMultiplier(), 1.0f);
    if (isStamp) step *= std::max(tuning.stampStepMultiplier, 1.0f);
    step = std::clamp(step, 0.01f, 0.18f);
    const int subdivisions = std::min(tuning.maxSubdiv, DevicePerformanceManager::MaxSubdiv());
    return {.curveStep = step,
            .maxSubdiv = std::clamp(subdivisions, 3, isStamp ? 10 : 16),
            .minSampleDistance = step * (isStamp ? 0.85f : 0.75f)};
}

}  // namespace

RemoteStrokeBudget RemoteStrokeBudget::For(LineDrawnType brush, const Tuning& tuning) {
    if (!LineDrawnTypeUtility::IsStamp(brush)) {
        return {kRibbonPointsAFrame, std::max(tuning.ribbonMinNewPoints, 1), std::max(tuning.ribbonInterval, 0.0f),
                StepsOf(false, tuning)};
    }
    const bool isHeavy = LineDrawnTypeUtility::IsHeavyStampLineType(brush);
    const StampTier& tier =
        (isHeavy ? kHeavyStamps : kStamps)[static_cast<size_t>(DevicePerformanceManager::ActiveLevel())];
    return {tier.pointsAFrame, std::clamp(std::max(tuning.stampMinNewPoints, 1) + tier.moreNewPoints, 2, 16),
            std::max(tuning.stampInterval, tier.shortestInterval) * (isHeavy ? 1.15f : 1), StepsOf(true, tuning)};
}

}  // namespace quenrel
