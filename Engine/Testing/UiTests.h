// A screen of 1920 x 1080 to put widgets on, and a finger to touch them with. Nothing is drawn.
#pragma once

#include <gmock/gmock.h>

#include "Engine/Platform/FrameLoop.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Devices.h"
#include "Engine/UI/Widgets.h"

namespace quenrel {

class UiTest : public testing::Test {
protected:
    UiTest() : screen(Node::Create("Screen")) { screen.Add<Canvas>(); }
    ~UiTest() override {
        Devices::Current() = {};
        Rectangle::SetMirrored(false);
    }

    // `rect` as in templates.
    Node& Make(const std::string& name, const std::string& rect, Node* parent = nullptr) {
        Node& node = MakeUiNode(name, parent ? *parent : screen);
        Rectangle::Of(node)->SetPlace(rect);
        return node;
    }
    Button& MakeButton(const std::string& name, const std::string& rect, Node* parent = nullptr) {
        Button& button = Make(name, rect, parent).Add<Button>();
        button.Clicked.Subscribe(this, [this, name] { clicks += name + " "; });
        return button;
    }

    // Each is one frame. Positions are pixels from the lower left.
    void Touch(TouchPhase phase, Vec2 position) {
        Devices::Current().touches = {{1, phase, position, {}}};
        loop.Step();
        Devices::Current().touches.clear();
    }
    void Tap(Vec2 position) {
        Touch(TouchPhase::Began, position);
        Touch(TouchPhase::Ended, position);
    }
    void Drag(Vec2 from, Vec2 to, int frames = 10) {
        Touch(TouchPhase::Began, from);
        for (int i = 1; i <= frames; ++i) {
            Touch(TouchPhase::Moved, Lerp(from, to, static_cast<float>(i) / static_cast<float>(frames)));
        }
        Touch(TouchPhase::Ended, to);
    }

    FrameLoop loop;
    Node& screen;
    std::string clicks;
};

}  // namespace quenrel
