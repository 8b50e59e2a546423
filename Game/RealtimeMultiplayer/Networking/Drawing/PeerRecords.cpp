/*
 * Decides whether records of strokes, statistics and animation plans hold only numbers and lengths
 * within fixed bounds. Each IsSound answers for one kind of record and changes nothing, so a
 * caller has to ask before using the record. Strokes share the brush check, while a plan is walked
 * field by field, with the rule chosen by each field's type.
 */
#include "Game/RealtimeMultiplayer/Networking/Drawing/PeerRecords.h"

#include <algorithm>

#include "Game/DrawScripts/Strokes/FinalStrokeData.h"
#include "Game/GuidedDrawing/FinalAnimation/FinalDrawingAnimationPlan.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeMessages.h"

namespace quenrel {

namespace {

// Each is far beyond what a match comes to.
constexpr double kFarthest = 1000, kWidest = 50, kBrightest = 100;
constexpr double kLargestIndex = 100'000, kLargestCount = 10'000'000;
constexpr size_t kLongestList = 1000;

// Both comparisons must hold. Turned round into "not below and not above", the test would let
// not-a-number through.
bool IsIn(double value, double least, double most) { return value >= least && value <= most; }  // no for not-a-number
bool IsWithin(double value, double most) { return IsIn(value, -most, most); }

// What a stroke's start and the finished stroke have in common.
bool HasSoundBrush(const auto& line) {
    // Colours and step indices may be negative, a width may not. A width of 0 passes.
    return IsIn(line.lineWidth, 0, kWidest) && IsWithin(line.r, kBrightest) && IsWithin(line.g, kBrightest) &&
           IsWithin(line.b, kBrightest) && IsWithin(line.a, kBrightest) && IsWithin(line.stepIndex, kLargestIndex) &&
           IsWithin(line.sortingOrder, kLargestCount) && line.sortingLayer.size() <= kLongestPeerName;
}

// Anything in a plan: places, angles, seconds and indices.
template <class T>
bool IsModest(const T& value) {
    // The order of the branches matters: an enum is not arithmetic and would otherwise end up
    // among the types with fields.
    if constexpr (std::is_enum_v<T>) {
        return true;  // those that this game doesn't know move nothing
    } else if constexpr (std::is_arithmetic_v<T>) {
        return IsWithin(value, kLargestIndex);
    } else if constexpr (std::is_same_v<T, Vec3>) {
        // As an array it goes through the range branch, and from there each number through the
        // arithmetic one.
        return IsModest(std::array{value.x, value.y, value.z});
    } else if constexpr (std::is_same_v<T, Quat>) {
        return IsModest(std::array{value.x, value.y, value.z, value.w});
    } else if constexpr (std::is_same_v<T, Mat4>) {
        return IsModest(value.columns);
    } else if constexpr (std::ranges::range<T>) {
        // The length comes first, so a list that is too long is refused without a walk through it.
        // The limit holds for each list by itself, also for nested ones.
        return value.size() <= kLongestList && std::ranges::all_of(value, IsModest<typename T::value_type>);
    } else {
        bool isModest = true;
        // Every field is visited, but once one has failed the others are no longer looked into.
        ForEachField(value, [&](const char*, const auto& field) { isModest = isModest && IsModest(field); });
        return isModest;
    }
}

}  // namespace

bool IsSoundCoordinate(float value) { return IsWithin(value, kFarthest); }

bool IsSound(const BeginLineData& line) {
    return HasSoundBrush(line) && IsSoundCoordinate(line.x) && IsSoundCoordinate(line.y);
}

bool IsSound(const FinalStrokeData& stroke) {
    // Empty lists pass, and the two lengths aren't compared here. PaintCostOf goes by the shorter
    // one.
    return HasSoundBrush(stroke) && stroke.playerId.size() <= kLongestPeerName &&
           std::ranges::all_of(stroke.xs, IsSoundCoordinate) && std::ranges::all_of(stroke.ys, IsSoundCoordinate);
}

bool IsSound(const DrawStatsDTO& stats) {
    constexpr double kRounding = 0.01;
    // Leaves room for rounding at both ends: 1.005 passes, 1.02 doesn't.
    return IsIn(stats.accuracy, -kRounding, 1 + kRounding) && IsIn(stats.durationSec, 0, kLargestCount) &&
           IsIn(stats.lineCount, 0, kLargestCount);
}

bool IsSound(const FinalDrawingAnimationPlan& plan) {
    // Sums over all parts, since IsModest sees only one list at a time. Twenty parts with 100
    // motions each would pass there, but their 2000 are too many here.
    size_t motions = 0, steps = 0;
    for (const FinalDrawingAnimationPartPlan& part : plan.Parts) {
        motions += part.Motions.size();
        steps += part.StepIndices.size();
    }
    return motions <= kLongestList && steps <= kLongestList && IsModest(plan);
}

}  // namespace quenrel
