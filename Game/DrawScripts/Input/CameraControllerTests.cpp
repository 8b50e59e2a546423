/*
 * Tests the camera controller through raised router events, simulated fingers and mouse, and
 * scripted glides, and then the two visibility queries. The fixture supplies the camera, router,
 * controller and loop; the camera starts at (0, 0, -10) with size 5, from which the expected
 * numbers follow.
 */
#include "Engine/Testing/TimedFingers.h"
#include "Game/DrawScripts/Input/CameraExtensions.h"
#include "Game/Testing/DrawingFixture.h"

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
    // Both the zoom and the turn must keep the same world point under the place, so it is checked
    // once after the two.
    EXPECT_LT(camera.orthographicSize, 5);
    router.TwoFingerRotate.Raise(20, place);
    EXPECT_NEAR(Distance(camera.ScreenToWorld(place), world), 0, 1e-3f);
    router.TwoFingerPan.Raise(place, {900, 400});
    EXPECT_NEAR(Distance(camera.ScreenToWorld({900, 400}), world), 0, 1e-3f);
    // Only the pinch changes the size, so turning and panning must not raise the event.
    EXPECT_EQ(zooms, 1);
}

TEST_F(CameraControllerTest, TwoFingersZoomEquallyFarOnEveryScreen) {
    for (const std::vector<double>& frames : TimedFingers::AllFrames()) {
        for (const double reportsASecond : {60, 120, 240}) {
            camera.orthographicSize = 5;
            const auto finger = [](float from, float speed) {
                return [=](double t) { return Vec2{from + speed * static_cast<float>(t), 500}; };
            };
            // Each finger moves 150 pixels in half a second, so the gap grows by 300 and the size
            // falls by 0.25 * 300 / 60 = 1.25 to 3.75. The tolerance covers reports and frames
            // that don't line up.
            TimedFingers{loop, frames, reportsASecond}.Draw(0.5, {finger(800, -300), finger(1000, 300)});
            EXPECT_NEAR(camera.orthographicSize, 3.75f, 0.12f) << frames[0] << ' ' << reportsASecond;
        }
    }
}

TEST_F(CameraControllerTest, TheViewKeepsToItsLimits) {
    // The size goes 7.5, 10, 11 and then stays, so nine notches raise only three events.
    for (int i = 0; i < 9; ++i) router.Wheel.Raise(-1);
    EXPECT_FLOAT_EQ(camera.orthographicSize, 11);
    EXPECT_EQ(zooms, 3);
    // More than enough to pass the limits, so the camera must stop at the corner (20, 10).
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
    // Must be ignored in mid-glide; a notch that counted would take 2.5 off the size.
    router.Wheel.Raise(1);
    // At half time the eased share is a half too: x is between 0 and 3, the size between 5 and 2.
    EXPECT_NEAR(camera.GetNode().Position().x, 1.5f, 0.15f);
    EXPECT_NEAR(camera.orthographicSize, 3.5f, 0.15f);
    loop.StepFor(0.6);
    EXPECT_EQ(camera.GetNode().Position(), Vec3(3, 2, -10));
    EXPECT_EQ(camera.GetNode().Rotation(), Quat{});
    EXPECT_FLOAT_EQ(camera.orthographicSize, 2);
    // Proves that control is back: one notch outwards makes 2 into 4.5.
    router.Wheel.Raise(-1);
    EXPECT_FLOAT_EQ(camera.orthographicSize, 4.5f);
}

TEST_F(CameraControllerTest, RestsWhileAStrokeIsDrawnAndThenGlidesOn) {
    controller.MoveToPosition({3, 2, -10}, 2, 1);
    loop.StepFor(0.5);
    Fingers({{500, 500}});
    // Taken once the finger is down, as the glide has to halt there for all 60 frames.
    const Vec3 place = camera.GetNode().Position();
    for (int i = 0; i < 60; ++i) Fingers({{500.0f + static_cast<float>(i), 500}});
    EXPECT_EQ(camera.GetNode().Position(), place);
    Fingers({});
    // About half a second of the glide is left, since the time of the stroke doesn't count.
    loop.StepFor(0.6);
    EXPECT_EQ(camera.GetNode().Position(), Vec3(3, 2, -10));
}

TEST_F(CameraControllerTest, AWheelUnderTheDrawingHandMovesNothing) {
    MouseState& mouse = Devices::Current().mouse;
    Mouse({500, 500}, true);
    mouse.scroll = 120;
    // The middle button goes down during the stroke. After the release, the same held button must
    // pan again.
    mouse.middle = true;
    Mouse({520, 500}, true);
    EXPECT_FLOAT_EQ(camera.orthographicSize, 5);
    EXPECT_EQ(camera.GetNode().Position(), Vec3(0, 0, -10));
    Mouse({520, 500}, false);
    Mouse({560, 500}, false);
    EXPECT_LT(camera.orthographicSize, 5);
    EXPECT_NE(camera.GetNode().Position(), Vec3(0, 0, -10));
}

TEST_F(CameraControllerTest, KnowsWhatItSeesOfABox) {
    const struct {
        Vec3 center;
        float turn;
        bool some, all;
    } cases[] = {
        {{7, 0}, 0, true, true}, {{0, 5}, 0, true, false}, {{0, 7}, 0, false, false}, {{0, 7}, 90, true, true}};
    // With a half height of 5, the box at y 5 spans 4 to 6 and is cut, and the one at 7 is
    // outside. Turned by 90 degrees, the view's wider axis lies along y and takes it in whole.
    for (const auto& c : cases) {
        camera.GetNode().SetLocalRotation(Quat::AboutZ(c.turn));
        const Bounds box = Bounds::Around(c.center, {2, 2, 0});
        EXPECT_EQ(CameraExtensions::IsObjectVisible(camera, box), c.some) << c.center.y << ' ' << c.turn;
        EXPECT_EQ(CameraExtensions::IsBoundsFullyVisible(camera, box), c.all) << c.center.y << ' ' << c.turn;
    }
}

}  // namespace
}  // namespace quenrel
