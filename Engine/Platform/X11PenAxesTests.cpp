#include <gtest/gtest.h>

// Its header has macros such as None.
#include "Engine/Platform/X11PenAxes.h"

namespace quenrel {
namespace {

constexpr int kPen = 7;

// A tablet of 10000 x 5000 steps, after whose first two axes comes the pressure.
class PenAxesTest : public testing::Test {
protected:
    PenAxesTest() {
        for (int i = 0; i < 3; ++i) {
            infos[i] = {.type = XIValuatorClass, .number = i, .max = i == 0 ? 9999.0 : 4999.0, .mode = XIModeAbsolute};
            classes[i] = reinterpret_cast<XIAnyClassInfo*>(&infos[i]);
        }
    }
    XIDeviceInfo Pen() { return {.deviceid = kPen, .num_classes = 3, .classes = classes}; }

    // The window is at 200,100 on the desktop, and the shared pointer at 700,900.
    XIDeviceEvent Event(std::vector<std::pair<int, double>> values) {
        mask = 0;
        count = 0;
        for (const auto& [axis, value] : values) {
            mask |= static_cast<unsigned char>(1 << axis);
            numbers[count++] = value;
        }
        XIDeviceEvent event{.deviceid = kPen, .root_x = 700, .root_y = 900, .event_x = 500, .event_y = 800};
        event.valuators = {.mask_len = 1, .mask = &mask, .values = numbers};
        return event;
    }

    XIValuatorClassInfo infos[3]{};
    XIAnyClassInfo* classes[3];
    unsigned char mask = 0;
    double numbers[3];
    size_t count = 0;
    X11PenAxes axes;
};

TEST_F(PenAxesTest, ThePenIsWhereItPointsWhateverElseMovesThePointer) {
    ASSERT_TRUE(axes.Learn(Pen()));
    const Vec2 desktop{4000, 1000};  // two monitors
    EXPECT_EQ(axes.PlaceOf(Event({{0, 7500}, {1, 2500}, {2, 30}}), desktop), (Vec2{2800, 400}));
    EXPECT_EQ(axes.PlaceOf(Event({{1, 3000}, {2, 30}}), desktop), (Vec2{2800, 500})) << "it only went down";
    EXPECT_EQ(axes.PlaceOf(Event({}), desktop), (Vec2{2800, 500})) << "a button";
}

TEST_F(PenAxesTest, WhatOnlyTellsItsMovementsIsNoPen) {
    infos[1].mode = XIModeRelative;
    EXPECT_FALSE(axes.Learn(Pen()));
    EXPECT_TRUE(axes.AreNone());
}

}  // namespace
}  // namespace quenrel
