#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeFinalStrokeTrafficOptimizer.h"

#include <gtest/gtest.h>

#include "Game/Testing/RoomStrokes.h"

namespace quenrel {
namespace {

using Optimizer = RealtimeFinalStrokeTrafficOptimizer;

TEST(FinalStrokeThinning, KeepsBothEndsAndAsManyPointsAsTheLengthAllows) {
    const struct {
        int points, maxPoints, kept;
    } cases[] = {{1, 0, 1},      {150, 0, 150}, {500, 0, 200}, {600, 0, 500},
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
    const FinalStrokeData thin =
        Optimizer::SimplifyFinalStroke({.xs = {0, 0.005f, 0.011f, 0.013f, 0.02f, 0.021f, 9}, .ys = {0, 0, 0, 0, 0, 0}});
    EXPECT_EQ(thin.xs, (std::vector{0.0f, 0.013f, 0.021f}));
    EXPECT_EQ(thin.ys.size(), 3u);
}

}  // namespace
}  // namespace quenrel
