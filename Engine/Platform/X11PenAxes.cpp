/*
 * Turns the values of a tablet's own axes into a place in the window. Learn keeps the ranges and
 * first values, which PlaceOf updates and scales to the desktop.
 */
#include "Engine/Platform/X11PenAxes.h"

namespace quenrel {

bool X11PenAxes::Learn(const XIDeviceInfo& device) {
    std::array<Axis, 2> axes;
    for (const XIAnyClassInfo* info : std::span(device.classes, static_cast<size_t>(device.num_classes))) {
        if (info->type != XIValuatorClass) continue;
        const auto& axis = *reinterpret_cast<const XIValuatorClassInfo*>(info);
        if (axis.mode == XIModeAbsolute && axis.number < 2) {
            axes[static_cast<size_t>(axis.number)] = {axis.min, axis.max, axis.value};
        }
    }
    // A missing or relative axis still has 0 for both ends and fails here, before anything is
    // stored.
    if (std::ranges::any_of(axes, [](const Axis& axis) { return axis.most <= axis.least; })) return false;
    _axes[device.deviceid] = axes;
    return true;
}

Vec2 X11PenAxes::PlaceOf(const XIDeviceEvent& event, Vec2 desktop) {
    auto& [x, y] = _axes[event.deviceid];
    const double* value = event.valuators.values;  // only of the axes that the event speaks of
    for (int number = 0; number < 2; ++number) {
        // Values are packed: if only axis 1 is reported, the first value is y, and x keeps its old
        // one.
        if (XIMaskIsSet(event.valuators.mask, number)) (number == 0 ? x : y).value = *value++;
    }
    const double left = event.root_x - event.event_x, top = event.root_y - event.event_y;
    return {static_cast<float>(x.On(desktop.x) - left), static_cast<float>(y.On(desktop.y) - top)};
}

}  // namespace quenrel
