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

TEST(FinalStrokeThinning, KeepsEveryTurnOfColouringToAndFro) {
    constexpr int kRows = 33, kPointsOfARow = 43;
    FinalStrokeData stroke;
    for (int i = 0; i <= kRows * kPointsOfARow; ++i) {
        stroke.xs.push_back(0.1f * static_cast<float>(std::abs(i % (2 * kPointsOfARow) - kPointsOfARow)));
        stroke.ys.push_back(0.004f * static_cast<float>(i));
    }
    const FinalStrokeData thin = Optimizer::SimplifyFinalStroke(Optimizer::SimplifyFinalStroke(stroke));
    ASSERT_EQ(thin.xs.size(), 200u);
    EXPECT_EQ(std::ranges::count_if(thin.xs, [](float x) { return x < 0.05f || x > 4.25f; }), kRows + 1);
}

TEST(FinalStrokeThinning, DropsPointsThatCrowdOrHaveNoPartnerButNeverTheLast) {
    const FinalStrokeData thin =
        Optimizer::SimplifyFinalStroke({.xs = {0, 0.005f, 0.011f, 0.013f, 0.02f, 0.021f, 9}, .ys = {0, 0, 0, 0, 0, 0}});
    EXPECT_EQ(thin.xs, (std::vector{0.0f, 0.013f, 0.021f}));
    EXPECT_EQ(thin.ys.size(), 3u);
}

}  // namespace
}  // namespace quenrel
