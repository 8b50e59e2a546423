#include "Game/Tools/Replay/Showing.h"

#include <ranges>

namespace quenrel {

namespace {

constexpr double kUsualWait = 0.6;    // or less, when there is less to wait for
constexpr double kLeastShare = 0.02;  // of the longest ones: what stands there for minutes mustn't flash by
constexpr double kSecondsToDissolve = 1;
constexpr double kShortestEnd = 1;

// Letters are at least five times as high as their strokes are wide. They can be read in a view that is no higher than
// this many widths.
constexpr float kViewToWidth = 90;
constexpr float kLowestView = 2, kViewAspect = 1.8f, kOverlap = 0.15f;

using Stroke = LinePlaybackInfo;

auto StrokesOf(const PreparedReplay& replay) { return replay.LinesByStep | std::views::values | std::views::join; }

// --- where one looks ------------------------------------------------------------------------------------------------

struct View {
    Rect area;
    std::optional<InkMap> fineInk;  // none: all of the part is to be seen
};

Rect AreaOf(const PreparedReplay& replay) {
    Bounds bounds;
    for (const Stroke& stroke : StrokesOf(replay)) {
        const float width = stroke.Data.LineWidth;
        for (const Vec3 point : stroke.Points) bounds.Add(Bounds::Around(point, {width, width, 0}));
    }
    return Rect::Between(bounds.min.XY(), bounds.max.XY());
}

// The whole part, and from near all places with fine ink.
std::vector<View> ViewsOf(const PreparedReplay& replay) {
    const Rect whole = AreaOf(replay);
    std::vector<View> views{{whole, {}}};
    const float fineWidth = std::max(whole.height, whole.width / kViewAspect) / kViewToWidth;
    float thinnest = fineWidth;
    for (const Stroke& stroke : StrokesOf(replay)) thinnest = std::min(thinnest, stroke.Data.LineWidth);
    const float height = std::max(thinnest * kViewToWidth, kLowestView), width = height * kViewAspect;

    std::map<std::pair<int, int>, InkMap> places;
    for (const Stroke& stroke : StrokesOf(replay)) {
        if (stroke.Data.LineWidth >= fineWidth) continue;
        std::set<std::pair<int, int>> passed;
        for (const Vec3 point : stroke.Points) {
            passed.emplace(static_cast<int>((point.y - whole.y) / height),
                           static_cast<int>((point.x - whole.x) / width));
        }
        for (const auto& place : passed) places[place].Add(stroke);
    }
    for (auto& [place, ink] : places) {
        const Vec2 size{width, height}, overlap = size * kOverlap;
        const Vec2 corner =
            whole.Min() + Vec2{static_cast<float>(place.second) * width, static_cast<float>(place.first) * height};
        views.push_back({Rect::Between(corner - overlap, corner + size + overlap), std::move(ink)});
    }
    return views;
}

// --- how long one looks ---------------------------------------------------------------------------------------------

// Until each of its moving parts has been at both its ends.
double SecondsAlive(const RemoteDrawingData& record) {
    double longest = kShortestEnd;
    if (!record.FinalAnimationPlan) return longest;
    for (const FinalDrawingAnimationPartPlan& part : record.FinalAnimationPlan->Parts) {
        double seconds = 0.2;
        for (const FinalDrawingAnimationMotionPlan& motion : part.Motions) {
            seconds += static_cast<double>(motion.Delay + motion.PhaseOffset + motion.Duration);
        }
        longest = std::max(longest, seconds);
    }
    return longest;
}

template <class Matters>
std::vector<Showing::Stretch> StretchesOf(const PreparedReplay& replay, double speed, Matters matters) {
    std::vector<Showing::Stretch> stretches;
    double now = 0;
    const auto goOnTo = [&](double moment, double pace, double longest) {
        if (moment <= now) return;
        stretches.push_back({now, moment, std::min((moment - now) / pace, longest)});
        now = moment;
    };
    // A ghost that makes up its pauses makes up others in another slot. Each may be a long one.
    const double waitingSpeed = replay.UseTimeline ? speed : 0;
    const auto waitFor = [&](double moment) {
        goOnTo(moment, waitingSpeed, std::max(kUsualWait, (moment - now) * kLeastShare));
    };
    for (const Stroke& stroke : StrokesOf(replay)) {
        if (!matters(stroke)) continue;
        waitFor(stroke.Begins);
        goOnTo(stroke.Ends, speed, INFINITY);
        if (!stroke.Data.IsDeleted) continue;
        waitFor(stroke.Goes);
        if (!stroke.IsUndone()) goOnTo(stroke.Goes + kSecondsToDissolve, 1, INFINITY);  // that knows no other speed
    }
    waitFor(replay.EndSec);
    return stretches;
}

}  // namespace

double Showing::Seconds() const {
    double seconds = 0;
    for (const Stretch& stretch : Stretches) seconds += stretch.Seconds;
    return seconds;
}

double Showing::GhostTimeAt(double seconds) const {
    for (const Stretch& stretch : Stretches) {
        if (seconds < stretch.Seconds) return Lerp(stretch.From, stretch.To, seconds / stretch.Seconds);
        seconds -= stretch.Seconds;
    }
    return Stretches.back().To;
}

std::vector<Showing> PlanShowings(const RemoteDrawingData& record, const InkMap& others, double speed) {
    using enum PerformanceLevel;
    const double secondsAlive = SecondsAlive(record);
    std::vector<Showing> showings;
    for (const PerformanceLevel level : {High, Medium, Low}) {
        const auto replay = std::make_shared<const PreparedReplay>(PrepareReplay(record, 0, level));
        if (replay->LinesByStep.empty()) return showings;
        InkMap stamps;  // what looks different there
        for (const Stroke& stroke : StrokesOf(*replay)) {
            if (LineDrawnTypeUtility::IsStamp(stroke.Data.LineType)) stamps.Add(stroke);
        }
        for (const View& view : ViewsOf(*replay)) {
            for (const bool isAmongOthers : {false, true}) {
                const auto looksDifferent = [&](const Stroke& stroke) {
                    return (level == High || stamps.IsTouchedBy(stroke)) &&
                           (!isAmongOthers || others.IsTouchedBy(stroke)) &&
                           (!view.fineInk || view.fineInk->IsTouchedBy(stroke));
                };
                const bool isUsual = level == High && !view.fineInk;
                if (!isUsual && std::ranges::none_of(StrokesOf(*replay), looksDifferent)) continue;
                Showing showing{replay, level, isAmongOthers, view.area, StretchesOf(*replay, speed, looksDifferent)};
                showing.Stretches.push_back({replay->EndSec, replay->EndSec, secondsAlive});
                showings.push_back(std::move(showing));
            }
        }
    }
    return showings;
}

}  // namespace quenrel
