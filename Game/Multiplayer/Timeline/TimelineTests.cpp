#include <gmock/gmock.h>

#include "Game/Multiplayer/Timeline/HumanizedTimeline.h"
#include "Game/Multiplayer/Timeline/LegacyRemoteDrawingTiming.h"
#include "Game/Multiplayer/Timeline/PreparedReplay.h"
#include "Game/Multiplayer/Timeline/ReplayPoints.h"

namespace quenrel {
namespace {

using namespace testing;
using enum PerformanceLevel;
using enum LineDrawnType;

LineDataForSave Stroke(int step, int startMs = 0, int endMs = 0) {
    return {.Points = {{0, 0}, {1, 0}}, .LineWidth = 0.1f, .StepIndex = step, .StartMs = startMs, .EndMs = endMs};
}

RemoteDrawingData Record(std::vector<LineDataForSave> lines, int seconds = 0) {
    RemoteDrawingData record;
    record.Lines = std::move(lines);
    record.DrawingDurationSeconds = seconds;
    return record;
}

std::vector<float> Durations(const ReplaySchedule& schedule) {
    std::vector<float> durations;
    for (const auto& [step, lines] : schedule.LinesByStep) {
        for (const LinePlaybackInfo& line : lines) durations.push_back(line.CurrentDuration());
    }
    return durations;
}

auto Near(std::vector<float> values) { return Pointwise(FloatNear(0.002f), values); }

// --- points ---------------------------------------------------------------------------------------------------------

TEST(ReplayPointsTest, WeakDevicesAndCostlyBrushesGetFewerPoints) {
    struct Case {
        LineDrawnType type;
        int stored;
        PerformanceLevel level;
        int piecesOfASegment;  // filling in makes 2 of one, and smoothing multiplies that
    };
    for (const Case c : std::initializer_list<Case>{{Sketch, 17, High, 6},
                                                    {Sketch, 18, Ultra, 4},
                                                    {Sketch, 500, High, 4},
                                                    {Fill, 17, High, 4},
                                                    {Fill, 17, Medium, 2},
                                                    {Sketch, 17, Medium, 4},
                                                    {Sketch, 139, Medium, 2},
                                                    {Sketch, 140, Medium, 1},
                                                    {Sketch, 79, Low, 2},
                                                    {Sketch, 80, Low, 1},
                                                    {StampSpray, 119, High, 2},
                                                    {StampSpray, 120, High, 1},
                                                    {StampPencil, 69, Medium, 2},
                                                    {StampPencil, 70, Medium, 1},
                                                    {StampSpray, 10, Medium, 1},
                                                    {StampSpray, 79, Low, 2}}) {
        LineDataForSave stroke{.LineWidth = 0.05f, .LineType = c.type};
        for (int i = 0; i < c.stored; ++i) stroke.Points.push_back({0.09f * static_cast<float>(i), 0});
        EXPECT_THAT(ReplayPointsOf(stroke, c.level), SizeIs(1 + (c.stored - 1) * c.piecesOfASegment))
            << ToString(c.type) << ", " << c.stored << " points, level " << static_cast<int>(c.level);
    }
}

TEST(ReplayPointsTest, ACornerIsRoundedThroughItsPointsAndADotHasTwo) {
    const Vec3 start{0, 0}, corner{0.045f, 0}, end{0.045f, 0.045f};
    const std::vector<Vec3> curve = ReplayPointsOf({.Points = {start, corner, end}}, High);
    ASSERT_THAT(curve, ElementsAre(start, _, _, corner, _, _, end));
    EXPECT_LT(Distance(curve[2], Vec3(0.045f * 19 / 27, -0.045f * 2 / 27)), 1e-6f);

    EXPECT_THAT(ReplayPointsOf({.Points = {end}}, High), ElementsAre(end, end));
    EXPECT_THAT(ReplayPointsOf({.Points = {end, end, end}}, High), ElementsAre(end, end));
    EXPECT_THAT(ReplayPointsOf({.Points = {start, {0.001f, 0}, {0.002f, 0}}}, High),
                ElementsAre(start, Vec3(0.002f, 0)));
}

// --- the whole preparation ------------------------------------------------------------------------------------------

TEST(PreparedReplayTest, RecordAndSlotDecideAllChanceAndThePlaybackDrawsOnFromThere) {
    RemoteDrawingData record = Record({Stroke(0, 1000, 2000), {}, Stroke(0, 2500, 3000), Stroke(1, 4000, 5000)}, 7);
    record.Accuracy = 0.5f;
    PreparedReplay replay = PrepareReplay(record, 1, High);

    SeededRandom expected(static_cast<int32_t>((((17u * 31 + 4) * 31 + 7000) * 31 + 0x3F000000u) * 31 + 1));
    EXPECT_EQ(replay.Personality.ProgressWaveB, InitPersonality(expected).ProgressWaveB);
    for (int i = 0; i < 3 + 2; ++i) expected.NextDouble();  // strokes with points, and gaps
    EXPECT_EQ(replay.Rng.NextDouble(), expected.NextDouble());

    record.PlayerName = "Renamed";
    record.Index = 2;
    EXPECT_EQ(Durations(PrepareReplay(record, 1, High)), Durations(replay));
    EXPECT_NE(Durations(PrepareReplay(record, 0, High)), Durations(replay));
}

TEST(PreparedReplayTest, StrokesGoToTheirStepsByTimeOrElseByLayer) {
    std::vector lines{Stroke(-1), Stroke(-1), Stroke(2), Stroke(5), Stroke(6)};
    lines[0].SortingOrder = 250;
    lines[1].SortingOrder = -150;
    lines[2].SortingOrder = 201;
    lines[3].Kind = SavedLineKind::Tile;
    lines[4].Points.clear();
    const auto withOrder = [](int order) {
        return Field(&LinePlaybackInfo::Data, Field(&LineDataForSave::SortingOrder, order));
    };
    const PreparedReplay old = PrepareReplay(Record(lines, 30), 0, High);
    EXPECT_THAT(old.LinesByStep,
                ElementsAre(Pair(-1, SizeIs(1)), Pair(2, ElementsAre(withOrder(201), withOrder(250)))));
    EXPECT_FALSE(old.UseTimeline);
    EXPECT_EQ(old.InitialDelaySec, 1.5f);
    EXPECT_EQ(old.DrawingDurationSeconds, 30);

    lines[2].StartMs = 2000;
    lines[2].EndMs = 4500;
    const PreparedReplay timed = PrepareReplay(Record(lines, 30), 0, High);
    EXPECT_THAT(timed.LinesByStep.at(2), ElementsAre(withOrder(250), withOrder(201)));
    EXPECT_TRUE(timed.UseTimeline);
    EXPECT_EQ(timed.DrawingDurationSeconds, 4);  // halves go to even

    EXPECT_THAT(PrepareReplay(Record({lines[3], lines[4]}), 0, High).LinesByStep, IsEmpty());
}

TEST(PreparedReplayTest, WithoutAnyTimesEvenTheQuickestStrokeGoesAtTheSlowestBaseSpeed) {
    LineDataForSave broadFill = Stroke(0);
    broadFill.LineType = Fill;
    broadFill.LineWidth = 1;
    EXPECT_EQ(PrepareReplay(Record({broadFill}), 0, High).LinesByStep.at(0).at(0).SecPerPoint, 0.06f);
}

// --- timing ---------------------------------------------------------------------------------------------------------

// Of 100 points, which take 2 s unless something else is known.
LinePlaybackInfo Timed(int startMs, int endMs, int durationMs = 0, Vec3 at = {}) {
    return {{.DurationMs = durationMs, .StartMs = startMs, .EndMs = endMs}, std::vector(100, at), 0.02f};
}

TEST(HumanizedTimelineTest, HabitsShiftTimeBetweenStrokesAndPausesButKeepTheWhole) {
    ReplaySchedule schedule{.LinesByStep = {{0, {Timed(1000, 2000), Timed(2500, 3000), Timed(4000, 6000, 0, {1, 0})}},
                                            {1, {Timed(8000, 9000)}},
                                            {2, {Timed(10'000, 11'000)}}}};
    SeededRandom rng(5), same(5);
    EXPECT_EQ(NormalizeTimelineHumanized(schedule, {.StrokeSpeedMultiplier = 1.25f, .PauseMultiplier = 1.1f}, rng), 11);
    EXPECT_EQ(schedule.InitialDelaySec, 1);

    const float nearby = 0.5f * 1.1f * 0.75f * DrawBetween(same, 0.92f, 1.1f);
    const float faraway = 1.1f * 1.18f * DrawBetween(same, 0.92f, 1.1f);
    const float firstStep = 2 * 1.1f * 1.15f * DrawBetween(same, 0.95f, 1.12f);
    const float lastStep = 1.1f * DrawBetween(same, 0.95f, 1.12f);
    const float scale = 10 / (5.5f / 1.25f + nearby + faraway + firstStep + lastStep), second = scale / 1.25f;
    EXPECT_THAT(schedule.LinePauses, Near({nearby * scale, faraway * scale}));
    EXPECT_THAT(schedule.StepPauses, Near({firstStep * scale, 0}));
    EXPECT_THAT(Durations(schedule), Near({second, second / 2, second * 2, second, second}));
}

TEST(HumanizedTimelineTest, StretchingAndSpeedsHaveTheirLimits) {
    const std::vector<std::pair<ReplaySchedule, std::vector<float>>> cases = {
        {{.LinesByStep = {{0, {Timed(60'000, 61'000)}}, {1, {Timed(1000, 2000)}}}}, {3, 3}},
        {{.LinesByStep = {{0, std::vector(4, Timed(1000, 3000))}}}, {0.7f, 0.7f, 0.7f, 0.7f}},
        {{.LinesByStep = {{0, {Timed(0, 1), Timed(1, 90'000)}}}}, {0.2f, 20}},
        {{.LinesByStep = {{0, {Timed(0, 0), Timed(2000, 9000, 1000)}}}}, {2, 1}},
    };
    for (auto [schedule, durations] : cases) {
        SeededRandom rng(1);
        NormalizeTimelineHumanized(schedule, {}, rng);
        EXPECT_THAT(Durations(schedule), Near(durations));
    }
}

TEST(LegacyTimingTest, FitsStrokesAndPausesToTheRecordedTotal) {
    struct Case {
        int total, storedMs;
        float stroke, linePause, stepPause;
    };
    // Three steps of two strokes: 12 s of drawing, 1.5 s before it, 2.6 s of shortest pauses, and weights of 5.4.
    for (const Case c : std::initializer_list<Case>{
             {0, 0, 2, 1.35f, 3},
             {10, 0, 5.9f / 6, 0.2f, 1},
             {1, 0, 0.5f, 0.2f, 1},
             {20, 0, 2 + (1 + 3.9f * 1.2f / 5.4f) / 6, 0.2f + 3.9f / 5.4f, 1 + 3.9f * 1.2f / 5.4f},
             {500, 0, 4, 2.5f, 5},
             {0, 1000, 1, 1.35f, 3},
             {5, 1000, 1, 0.2f, 1},
             {15, 1000, 1, 0.2f + 4.9f / 5.4f, 1 + 4.9f * 1.2f / 5.4f}}) {
        SCOPED_TRACE(Message() << c.total << " s in all, strokes of " << c.storedMs << " ms");
        const std::vector step(2, Timed(0, 0, c.storedMs));
        ReplaySchedule schedule{.LinesByStep = {{0, step}, {1, step}, {2, step}}};
        LegacyRemoteDrawingTiming::Normalize(schedule, c.total, nullptr);
        EXPECT_THAT(Durations(schedule), Near(std::vector(6, c.stroke)));
        EXPECT_THAT(schedule.LinePauses, Near(std::vector(3, c.linePause)));
        EXPECT_THAT(schedule.StepPauses, Near({c.stepPause, 0}));
    }
}

TEST(LegacyTimingTest, TakesOneDrawForEachGapInTheOrderOfTheReplay) {
    const std::vector step(2, Timed(0, 0));
    ReplaySchedule schedule{.LinesByStep = {{0, step}, {1, step}}};
    SeededRandom rng(9), same(9);
    LegacyRemoteDrawingTiming::Normalize(schedule, 0, &rng);
    const float first = DrawBetween(same, 0.2f, 2.5f);
    same.NextDouble();  // for the pause before the last step, though that is 0
    EXPECT_THAT(schedule.LinePauses, Near({first, DrawBetween(same, 0.2f, 2.5f)}));
    EXPECT_EQ(rng.NextDouble(), same.NextDouble());
}

}  // namespace
}  // namespace quenrel
