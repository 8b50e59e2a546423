/*
 * Checks tweens that take a node along a path, by stepping them by hand and recording where the
 * node is after each step. The tests then examine the recorded way: it has to pass its points, end
 * exactly at the last one and cover about the same distance in each step.
 */
#include "Engine/Tween/PathTween.h"

#include "Engine/Testing/TestWorld.h"

namespace quenrel {
namespace {

class PathTweenTest : public TestWorld {
protected:
    ~PathTweenTest() override { Tweens::Reset(); }

    std::vector<Vec3> Way(std::vector<Vec3> points, int steps) {
        Node& node = Node::Create("Flyer");
        MoveAlong(node, std::move(points), 1).Ease(Easing::Linear);
        std::vector<Vec3> way = {node.Position()};
        for (int i = 0; i < steps; ++i) {
            // The steps add up to 1.0001 s, so rounding can't leave the tween of 1 s short of its
            // end.
            Tweens::Step(1.0001f / static_cast<float>(steps), 0);
            way.push_back(node.Position());
        }
        return way;
    }
};

TEST_F(PathTweenTest, PassesThroughItsPointsAtOneSpeed) {
    const std::vector<Vec3> way = Way({{2, 1, 0}, {9, 0, 3}}, 100);
    EXPECT_EQ(way.back(), (Vec3{9, 0, 3}));
    float nearest = 1;
    const float step = (way[50] - way[49]).Length();
    for (size_t i = 1; i < way.size(); ++i) {
        nearest = std::min(nearest, (way[i] - Vec3{2, 1, 0}).Length());
        EXPECT_NEAR((way[i] - way[i - 1]).Length(), step, step * 0.2f) << i;
    }
    EXPECT_LT(nearest, step);
}

TEST_F(PathTweenTest, AWayOfNoLengthStaysWhereItIs) {
    for (const size_t points : {0u, 2u}) EXPECT_EQ(Way(std::vector<Vec3>(points), 2), std::vector<Vec3>(3));
}

}  // namespace
}  // namespace quenrel
