/*
 * Holds the numeric rules of Math.h to known answers: rounding, angles, distances, rotations,
 * matrices and noise. Rotations and poses are judged by where they take a point, through
 * ExpectNear, because different angles can mean the same rotation. The cases share no state, so
 * their order doesn't matter.
 */
#include "Engine/Base/Math.h"

#include <gtest/gtest.h>

namespace quenrel {
namespace {

void ExpectNear(Vec3 a, Vec3 b, float tolerance = 1e-3f) {
    EXPECT_LT(Distance(a, b), tolerance) << a.x << ' ' << a.y << ' ' << a.z << " instead of " << b.x << ' ' << b.y
                                         << ' ' << b.z;
}

TEST(Math, RoundsHalvesToEvenAndSurvivesAnyNumber) {
    const std::pair<double, int> cases[] = {
        {0.5, 0},  {1.5, 2},    {2.5, 2},        {-0.5, 0},           {-1.5, -2},
        {2.51, 3}, {-2.51, -3}, {0.49999999, 0}, {1e300, 2147483647}, {-1e300, -2147483647 - 1},
        {NAN, 0}};
    for (const auto& [value, rounded] : cases) EXPECT_EQ(RoundHalfEven(value), rounded) << value;
    EXPECT_EQ(RoundHalfAwayFromZero(2.5), 3);
    EXPECT_EQ(RoundHalfAwayFromZero(-2.5), -3);
}

TEST(Math, SignedAngleNeverGivesMinus180) {
    EXPECT_FLOAT_EQ(SignedAngle({1, 0}, {0, 1}), 90);
    EXPECT_FLOAT_EQ(SignedAngle({0, 1}, {1, 0}), -90);
    // Opposite vectors lie where atan2 chooses between 180 and -180 by the sign of a zero cross
    // product.
    for (const Vec2 v : {Vec2{1, 0}, Vec2{-1, 0}, Vec2{0, 1}, Vec2{0, -1}}) EXPECT_FLOAT_EQ(SignedAngle(v, -v), 180);
}

TEST(Math, DistanceToASegmentEndsAtItsEnds) {
    EXPECT_FLOAT_EQ(SquaredDistanceToSegment(Vec2{1, 2}, {0, 0}, {4, 0}), 4);
    // The share along the segment is -12 / 16, clamped to 0, so the nearest point is (0, 0): 9 +
    // 16 = 25.
    EXPECT_FLOAT_EQ(SquaredDistanceToSegment(Vec2{-3, 4}, {0, 0}, {4, 0}), 25);
    // A segment without length must not divide by zero; its start counts as the nearest point.
    EXPECT_FLOAT_EQ(SquaredDistanceToSegment(Vec2{3, 4}, {0, 0}, {0, 0}), 25);
}

TEST(Math, EulerAnglesTurnAboutZThenXThenY) {
    // About z, (0, 1, 0) goes to (-1, 0, 0); x leaves it there; y takes it to (0, 0, 1). Another
    // order ends elsewhere.
    ExpectNear(Quat::FromEuler({90, 90, 90}) * Vec3{0, 1, 0}, {0, 0, 1});
    // Whatever angles come back, they mean the same rotation and lie in one turn; straight up and down included.
    for (float x = -90; x <= 90; x += 15) {
        for (float y = -180; y < 360; y += 45) {
            for (float z = -180; z < 360; z += 45) {
                const Quat rotation = Quat::FromEuler({x, y, z});
                const Vec3 angles = rotation.ToEuler();
                const Quat again = Quat::FromEuler(angles);
                ExpectNear(again * Vec3{1, 2, 3}, rotation * Vec3{1, 2, 3}, 1e-2f);
                for (const float angle : {angles.x, angles.y, angles.z}) {
                    EXPECT_GE(angle, 0);
                    EXPECT_LT(angle, 360);
                }
            }
        }
    }
    // Adding 360 to so small a negative angle rounds to exactly 360 in a float, which is outside
    // the range.
    EXPECT_LT(Quat::FromEuler({0, 0, -1e-6f}).ToEuler().z, 360);
}

TEST(Math, APoseAndItsInverseUndoEachOther) {
    // The negative y scale makes this pose a mirrored one, which has to be invertible too.
    const Mat4 pose = Mat4::Pose({3, -2, 10}, Quat::FromEuler({10, 20, 30}), {2, -0.5f, 1});
    ExpectNear(pose.Inverse().Point(pose.Point({1, 2, 3})), {1, 2, 3});
    ExpectNear(Mat4::Pose({3, -2, 10}, {}, {2, 3, 4}).Point({1, 1, 1}), {5, 1, 14});
    EXPECT_EQ(Mat4::Pose({1, 2, 3}, {}, {0, 0, 0}).Inverse(), Mat4{});  // a node scaled to nothing
}

TEST(Math, NoiseIsSmoothAndStaysInItsRange) {
    float last = PerlinNoise(-3, 1000.3f);
    for (float x = -3; x < 300; x += 0.01f) {
        const float value = PerlinNoise(x, 1000.3f);
        EXPECT_NEAR(value, last, 0.03f);
        EXPECT_GE(value, -0.01f);
        EXPECT_LE(value, 1.01f);
        last = value;
    }
}

}  // namespace
}  // namespace quenrel
