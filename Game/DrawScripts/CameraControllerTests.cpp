/*
 * Checks how the camera answers to gestures, the wheel and moves by itself, and how a device's
 * performance level is chosen. The camera tests raise input events directly on the router and then
 * read the camera; the glide also needs the loop to be stepped for time to pass.
 */
#include "Game/DrawScripts/DrawingFixture.h"

namespace quenrel {
namespace {

class CameraControllerTest : public DrawingFixture {
protected:
    CameraControllerTest() {
        controller.OnZoomChanged.Subscribe(this, [this](float) { ++zooms; });
        loop.Step(kFrame);
    }
    int zooms = 0;
};

TEST_F(CameraControllerTest, WhatIsUnderTheFingersStaysThere) {
    const Vec2 place{700, 300};
    const Vec3 world = camera.ScreenToWorld(place);
    router.Pinch.Raise(-40, place);
    EXPECT_LT(camera.orthographicSize, 5);
    router.TwoFingerRotate.Raise(20, place);
    EXPECT_NEAR(Distance(camera.ScreenToWorld(place), world), 0, 1e-3f);
    router.TwoFingerPan.Raise(place, {900, 400});
    EXPECT_NEAR(Distance(camera.ScreenToWorld({900, 400}), world), 0, 1e-3f);
    // Only the pinch changes the size; turning and panning must not raise OnZoomChanged.
    EXPECT_EQ(zooms, 1);
}

TEST_F(CameraControllerTest, TheViewKeepsToItsLimits) {
    for (int i = 0; i < 9; ++i) router.Wheel.Raise(-1);
    EXPECT_FLOAT_EQ(camera.orthographicSize, 11);
    // From 5, notches of 2.5 lead to 7.5, 10 and then 11, where the limit cuts off 12.5. The other
    // six change nothing and so raise no event.
    EXPECT_EQ(zooms, 3);
    for (int i = 0; i < 9; ++i) router.TwoFingerPan.Raise({1900, 900}, {0, 0});
    EXPECT_EQ(camera.GetNode().Position(), Vec3(20, 10, -10));
    controller.EnableControl(false);
    router.Wheel.Raise(3);
    EXPECT_FLOAT_EQ(camera.orthographicSize, 11);
}

TEST_F(CameraControllerTest, GlidesToAPlaceAndLetsThePlayerSteerAgain) {
    camera.GetNode().SetLocalRotation(Quat::AboutZ(30));
    controller.MoveToPosition({3, 2, -10}, 2, 1);
    loop.StepFor(0.5);
    // Has to be ignored during the glide: a notch of 2.5 would push the size far from the 3.5
    // expected halfway between 5 and 2.
    router.Wheel.Raise(1);
    EXPECT_NEAR(camera.GetNode().Position().x, 1.5f, 0.15f);
    EXPECT_NEAR(camera.orthographicSize, 3.5f, 0.15f);
    // Makes 1.1 seconds in all, past the duration of 1, so the end values can be compared exactly.
    loop.StepFor(0.6);
    EXPECT_EQ(camera.GetNode().Position(), Vec3(3, 2, -10));
    EXPECT_EQ(camera.GetNode().Rotation(), Quat{});
    EXPECT_FLOAT_EQ(camera.orthographicSize, 2);
    router.Wheel.Raise(-1);
    EXPECT_FLOAT_EQ(camera.orthographicSize, 4.5f);
}

TEST(DevicePerformanceManager, JudgesADeviceByWhatItTells) {
    using enum PerformanceLevel;
    const struct {
        int memory, cores, videoMemory;
        // A zero for cores or video memory doesn't lower the level: 12000 stays Ultra with either
        // at 0, whereas 4 cores make it Low and 1536 of video memory makes it High.
        PerformanceLevel level;
    } cases[] = {{2000, 8, 4096, Low}, {12000, 4, 4096, Low},  {4000, 8, 2048, Medium}, {6000, 8, 0, High},
                 {12000, 8, 0, Ultra}, {12000, 8, 1536, High}, {0, 8, 0, High},         {12000, 0, 0, Ultra}};
    for (const auto& c : cases) {
        EXPECT_EQ(DevicePerformanceManager::ResolveAutoLevel(c.memory, c.cores, c.videoMemory), c.level)
            << c.memory << ' ' << c.cores << ' ' << c.videoMemory;
    }
}

}  // namespace
}  // namespace quenrel
