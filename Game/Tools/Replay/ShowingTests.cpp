#include <gmock/gmock.h>

#include "Game/Tools/Replay/Showing.h"

namespace quenrel {
namespace {

using namespace testing;
using enum PerformanceLevel;

// From second to second, to the right.
LineDataForSave Stroke(Vec3 from, int begin, int end, float width = 0.2f) {
    LineDataForSave stroke{
        .LineWidth = width, .LineType = LineDrawnType::Contour, .StartMs = 1000 * begin, .EndMs = 1000 * end};
    for (int i = 0; i < 40; ++i) stroke.Points.push_back(from + Vec3{0.05f * static_cast<float>(i), 0});
    return stroke;
}

std::vector<Showing> Plan(std::vector<LineDataForSave> lines, const InkMap& others = {}) {
    RemoteDrawingData record;
    record.Lines = std::move(lines);
    return PlanShowings(record, others, 2);
}

InkMap InkAt(Vec3 place) {
    InkMap ink;
    ink.Add({{.LineWidth = 0.2f}, {place, place}, 0});
    return ink;
}

auto Shows(PerformanceLevel level, bool isAmongOthers, float height) {
    return AllOf(Field(&Showing::Level, level), Field(&Showing::IsAmongOthers, isAmongOthers),
                 Field(&Showing::View, Field(&Rect::height, FloatNear(height, 0.01f))));
}

TEST(Showing, WaitsAreShortAndWhatIsDrawnOrLookedAtIsNot) {
    std::vector lines{Stroke({0, 0}, 1, 3), Stroke({0, 1}, 30, 32), Stroke({0, 2}, 33, 34)};
    lines[1].IsDeleted = true;
    lines[1].DeletedBy = DeletionReason::AutoClearByError;
    const Showing first = Plan(lines).at(0);
    const auto strokes = first.Replay->LinesByStep.at(0);
    const auto half = [&](int i) { return static_cast<double>(strokes[i].Pace.Duration()) / 2; };
    std::vector<double> seconds;
    for (const Showing::Stretch& stretch : first.Stretches) seconds.push_back(stretch.Seconds);
    const double afterDissolving = std::max(strokes[2].Begins - strokes[1].Goes - 1, 0.0) / 2;
    EXPECT_THAT(seconds, Pointwise(DoubleNear(0.01), {0.5, half(0), 0.6, half(1), 1.0, afterDissolving, half(2), 1.0}));
    EXPECT_NEAR(first.GhostTimeAt(0.5 + half(0) / 2), strokes[0].Begins + half(0), 0.01);
    EXPECT_EQ(first.GhostTimeAt(first.Seconds() + 1), first.Replay->EndSec);
}

TEST(Showing, WhatStandsThereForMinutesIsNoFlash) {
    const Showing showing = Plan({Stroke({0, 0}, 1, 2), Stroke({0, 1}, 302, 303)}).at(0);
    EXPECT_GT(showing.Stretches.at(2).Seconds, 5);
}

TEST(Showing, NoPauseIsShortThatMayBeLongInAnotherSlot) {
    std::vector strokes(10, Stroke({0, 0}, 0, 0));
    for (LineDataForSave& stroke : strokes) stroke.DurationMs = 100;
    const Showing showing = Plan(strokes).at(0);
    for (size_t i = 2; i + 1 < showing.Stretches.size(); i += 2) EXPECT_NEAR(showing.Stretches[i].Seconds, 0.6, 0.001);
}

TEST(Showing, AllThatMayLookDifferentIsShown) {
    EXPECT_THAT(Plan({}), IsEmpty());
    LineDataForSave stamps = Stroke({0, 0}, 1, 3);
    stamps.LineType = LineDrawnType::StampCrayon;
    EXPECT_THAT(Plan({Stroke({0, 0}, 1, 3)}), ElementsAre(Shows(High, false, 0.2f), Shows(High, true, 0.2f)));
    EXPECT_THAT(Plan({stamps}), ElementsAre(Shows(High, false, 0.2f), Shows(High, true, 0.2f),
                                            Shows(Medium, false, 0.2f), Shows(Low, false, 0.2f)));
    EXPECT_THAT(Plan({Stroke({0, 0}, 1, 3), Stroke({0, 5}, 4, 5, 0.014f)}, InkAt({0, 5})),
                ElementsAre(Shows(High, false, 5.1f), Shows(High, true, 5.1f), Shows(High, false, 2.6f),
                            Shows(High, true, 2.6f)));
}

TEST(Showing, TheTimesAfterTheFirstHurryThroughWhatLooksTheSame) {
    const std::vector<Showing> showings = Plan({Stroke({0, 0}, 1, 20), Stroke({0, 5}, 20, 24)}, InkAt({1, 5}));
    EXPECT_NEAR(showings.at(0).Seconds(), 0.5 + 4 + 2 + 1, 1);  // no stroke takes longer than 8 s
    EXPECT_NEAR(showings.at(1).Seconds(), 1 + 2 + 1, 0.5);
}

}  // namespace
}  // namespace quenrel
