/*
 * Checks the two ways of thinning on lines whose result can be worked out by hand: by budget and
 * distance for whole strokes, by shape for straight stretches.
 */
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeFinalStrokeTrafficOptimizer.h"

#include <gtest/gtest.h>

#include "Game/Testing/RoomStrokes.h"

namespace quenrel {
namespace {

using Optimizer = RealtimeFinalStrokeTrafficOptimizer;

TEST(FinalStrokeThinning, KeepsBothEndsAndAsManyPointsAsTheLengthAllows) {
    // With 0 the length decides: 150 points are within their budget of 200. A limit of 1 is raised
    // to 2 for the sake of both ends, and 99 is lowered to the 10 there are.
    const struct {
        int points, maxPoints, kept;
    } cases[] = {{1, 0, 1},      {150, 0, 150}, {200, 0, 200}, {500, 0, 200}, {600, 0, 500},
                 {1501, 0, 375}, {10, 1, 2},    {10, 4, 4},    {10, 99, 10}};
    for (const auto [points, maxPoints, kept] : cases) {
        const FinalStrokeData stroke = NumberedStroke(1, points);
        const FinalStrokeData thin = Optimizer::SimplifyFinalStroke(stroke, maxPoints);
        ASSERT_EQ(Optimizer::GetPointCount(thin), kept) << points;
        EXPECT_EQ(thin.xs.front(), stroke.xs.front());
        EXPECT_EQ(thin.ys.back(), stroke.ys.back());
    }
}

TEST(FinalStrokeThinning, DropsPointsThatCrowdOrHaveNoPartnerButNeverTheLast) {
    // The 9 has no y and is left out, which makes 0.021 the end. Of the rest, 0.005 and 0.011 are
    // nearer than 0.012 to 0, and 0.02 is only 0.007 from 0.013.
    const FinalStrokeData thin =
        Optimizer::SimplifyFinalStroke({.xs = {0, 0.005f, 0.011f, 0.013f, 0.02f, 0.021f, 9}, .ys = {0, 0, 0, 0, 0, 0}});
    EXPECT_EQ(thin.xs, (std::vector{0.0f, 0.013f, 0.021f}));
    EXPECT_EQ(thin.ys.size(), 3u);
}

TEST(FinalStrokeThinning, LeavesOutStraightStretchesButNoneOfTheWayThereAndBack) {
    std::vector<Vec2> line;
    const auto goTo = [&line](Vec2 end) {
        const Vec2 start = line.empty() ? end : line.back();
        for (int i = 1; i <= 20; ++i) line.push_back(Lerp(start, end, static_cast<float>(i) / 20));
    };
    // Legs of 0.4 are too short for a neighbour to be kept beside a corner, so the corners alone
    // remain.
    for (const Vec2 corner : {Vec2{0, 0}, {0.4f, 0}, {0, 0}, {0, 0.4f}, {0, 0}}) goTo(corner);
    EXPECT_EQ(Optimizer::DropStraightStretches(line, 0.01f),
              (std::vector<Vec2>{{0, 0}, {0.4f, 0}, {0, 0}, {0, 0.4f}, {0, 0}}));

    line.clear();
    for (const Vec2 corner : {Vec2{0, 0}, {4, 0}, {8, 1}}) goTo(corner);
    const std::vector<Vec2> bend = Optimizer::DropStraightStretches(line, 0.01f);
    ASSERT_GT(bend.size(), 3u);
    EXPECT_LT(Distance(bend[1], bend[2]), 0.5f) << "or a ribbon would round it off from afar";
    EXPECT_EQ(bend[2], (Vec2{4, 0}));
}

}  // namespace
}  // namespace quenrel
