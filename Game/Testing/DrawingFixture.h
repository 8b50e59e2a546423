// For tests: an empty page with a camera and a router, and hands to draw on it.
#pragma once

#include <gtest/gtest.h>

#include <functional>

#include "Engine/Platform/FrameLoop.h"
#include "Engine/Scene/Node.h"
#include "Game/DrawScripts/Brushes/LineRuntimeSettings.h"
#include "Game/DrawScripts/Input/CameraController.h"
#include "Game/DrawScripts/Input/InputRouter.h"
#include "Game/Services/Device/DevicePerformanceManager.h"

namespace quenrel {

class DrawingFixture : public testing::Test {
protected:
    static constexpr double kFrame = 1.0 / 60;

    explicit DrawingFixture(std::unique_ptr<IWindow> window = nullptr) : loop(std::move(window)) {
        // Covers the body of the constructor only. The members below are made before it, and what
        // a test logs comes after it.
        const LogCapture quiet;
        DevicePerformanceManager::ForceLevelForTesting(PerformanceLevel::High);
        // The devices are shared by the whole process, so fingers or buttons left by another test
        // would otherwise be down here too.
        Devices::Current() = {};
        camera.isMain = true;
        camera.GetNode().SetLocalPosition({0, 0, -10});
        controller.Construct(&router);
        router.Construct();
        router.StartInput();
    }
    ~DrawingFixture() override { Devices::Current() = {}; }

    // One frame with fingers at these places. A finger that wasn't there has touched down, one that is missing is up.
    void Fingers(std::vector<Vec2> places) {
        std::vector<Touch>& touches = Devices::Current().touches;
        // Fingers are told apart by their place in the list alone. With two down at a and b,
        // Fingers({b}) moves the first to b and ends the second.
        for (size_t i = 0; i < std::max(touches.size(), places.size()); ++i) {
            if (i >= places.size()) {
                touches[i].phase = TouchPhase::Ended;
            } else if (i >= touches.size()) {
                // A new id each time, so a finger that comes down again is another touch, not the
                // old one going on.
                touches.push_back({++_lastTouch, TouchPhase::Began, places[i], {}});
            } else {
                Touch& touch = touches[i];
                const Vec2 old = std::exchange(touch.position, places[i]);
                touch.phase = old == touch.position ? TouchPhase::Stationary : TouchPhase::Moved;
            }
        }
        Step();
    }
    void Pen(Vec2 place, bool tip) {
        PenState& pen = Devices::Current().pen;
        // The right side is built before it is assigned, so `pen.tip` in it is still that of the
        // last call: two calls with `tip` true give one press, then a tip held down.
        pen = {true, true, tip, tip && !pen.tip, !tip && pen.tip, place};
        Step();
    }
    void Mouse(Vec2 place, bool pressed) {
        MouseState& mouse = Devices::Current().mouse;
        // Both changes are worked out against the old `left`, so they must come before it is
        // overwritten.
        mouse.leftPressed = pressed && !mouse.left;
        mouse.leftReleased = !pressed && mouse.left;
        mouse.left = pressed;
        mouse.present = true;
        mouse.position = place;
        Step();
    }
    // One frame; what happened in it is over afterwards, and who held still goes on doing so.
    void Step() {
        loop.Step(kFrame);
        Devices& devices = Devices::Current();
        devices.pen.pressed = devices.pen.released = false;
        devices.mouse.leftPressed = devices.mouse.leftReleased = false;
        std::erase_if(devices.touches, [](const Touch& touch) { return touch.phase == TouchPhase::Ended; });
        // A finger that has just begun must not begin again in the next frame.
        for (Touch& touch : devices.touches) touch.phase = TouchPhase::Stationary;
    }
    // A whole stroke with the mouse, `path` going from 0 to 1.
    void Stroke(const std::function<Vec2(float)>& path, int frames = 30) {
        // One call more than `frames`: with 30 the button is down for 30 frames, from path(0) to
        // path(29/30), and comes up at path(1). `frames` must be above zero, as it divides.
        for (int i = 0; i <= frames; ++i) Mouse(path(static_cast<float>(i) / static_cast<float>(frames)), i < frames);
    }
    void Stroke(Vec2 from, Vec2 to, int frames = 30) {
        Stroke([=](float t) { return Lerp(from, to, t); }, frames);
    }

    FrameLoop loop;
    Camera& camera = Node::Create("Camera").Add<Camera>();
    // Sits on the camera's node, so `camera` must stay declared above it: members are initialised
    // in the order of their declaration.
    CameraController& controller = camera.GetNode().Add<CameraController>();
    InputRouter& router = Node::Create("Router").Add<InputRouter>();

private:
    int _lastTouch = 0;
};

// Gives new settings at each call, so a test may change its own without touching another's.
inline std::shared_ptr<LineRuntimeSettings> PlainInk(float width = 0.1f) {
    auto settings = std::make_shared<LineRuntimeSettings>();
    settings->lineColor = {0.1f, 0.2f, 0.8f, 1};
    settings->lineWidth = width;
    settings->sortingLayerName = "Contour";
    return settings;
}

}  // namespace quenrel
