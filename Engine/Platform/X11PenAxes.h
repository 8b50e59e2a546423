// Where a tablet's pen is, by its own axes. Its events also have the place of the pointer that all devices share, but
// that may be where a thumb rests or a mouse was knocked.
#pragma once

#include <X11/extensions/XInput2.h>

#include <array>
#include <map>

#include "Engine/Base/Math.h"

namespace quenrel {

class X11PenAxes {
public:
    // From the device's classes. False when it doesn't point at places.
    bool Learn(const XIDeviceInfo& device);
    void ForgetAll() { _axes.clear(); }
    bool AreNone() const { return _axes.empty(); }

    // In the event's window, from its upper left corner. The desktop is that of all monitors.
    Vec2 PlaceOf(const XIDeviceEvent& event, Vec2 desktop);

private:
    struct Axis {
        double least = 0, most = 0, value = 0;
        double On(float length) const { return (value - least) * length / (most + 1 - least); }
    };
    std::map<int, std::array<Axis, 2>> _axes;  // by device
};

}  // namespace quenrel
