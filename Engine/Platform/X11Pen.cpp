#include <X11/Xlib.h>
#include <X11/extensions/XInput2.h>

#include <chrono>
#include <cstring>
#include <deque>

#include "Engine/Platform/Pen.h"

namespace quenrel {

namespace {

// Nothing tells when a pen leaves, but a hand is never quite still: near the tablet it reports all the time.
constexpr std::chrono::milliseconds kSilence{400};

template <class T>
using Owned = std::unique_ptr<T, int (*)(T*)>;

class X11Pen : public IPen {
public:
    X11Pen(Owned<Display> display, Window window, int opcode)
        : _display(std::move(display)), _window(window), _opcode(opcode) {
        unsigned char mask[XIMaskLen(XI_LASTEVENT)] = {};
        XISetMask(mask, XI_HierarchyChanged);
        XIEventMask events{XIAllDevices, sizeof mask, mask};
        XISelectEvents(_display.get(), DefaultRootWindow(_display.get()), &events, 1);
        FindPens();
    }

    void Poll(PenState& pen, int height) override {
        while (XPending(_display.get()) > 0) Read();
        pen.pressed = pen.released = false;
        pen.attached = !_pens.empty();
        // Going down and coming up are seen for a frame each, where they happened, also when both came at once.
        while (!_samples.empty() && !pen.pressed && !pen.released) {
            const Sample sample = _samples.front();
            _samples.pop_front();
            pen.position = {sample.position.x, static_cast<float>(height) - sample.position.y};
            pen.pressed = sample.tip && !pen.tip;
            pen.released = !sample.tip && pen.tip;
            pen.tip = sample.tip;
        }
        pen.inRange = pen.attached && (pen.tip || std::chrono::steady_clock::now() - _lastSeen < kSilence);
    }

private:
    struct Sample {
        Vec2 position;  // from the upper left corner
        bool tip = false;
    };

    void Read() {
        XEvent event;
        XNextEvent(_display.get(), &event);
        XGenericEventCookie& cookie = event.xcookie;
        if (cookie.type != GenericEvent || cookie.extension != _opcode || !XGetEventData(_display.get(), &cookie)) {
            return;
        }
        if (cookie.evtype == XI_HierarchyChanged) {
            FindPens();
        } else {
            const auto& what = *static_cast<const XIDeviceEvent*>(cookie.data);
            if (cookie.evtype != XI_Motion && what.detail == 1) _last.tip = cookie.evtype == XI_ButtonPress;
            _last.position = {static_cast<float>(what.event_x), static_cast<float>(what.event_y)};
            _samples.push_back(_last);
            _lastSeen = std::chrono::steady_clock::now();
        }
        XFreeEventData(_display.get(), &cookie);
    }

    // A pen points at a place, feels pressure and isn't touched.
    bool IsPen(const XIDeviceInfo& device) const {
        bool pressure = false, absolute = false;
        for (int i = 0; i < device.num_classes; ++i) {
            if (device.classes[i]->type == XITouchClass) return false;
            if (device.classes[i]->type != XIValuatorClass) continue;
            const auto& axis = *reinterpret_cast<const XIValuatorClassInfo*>(device.classes[i]);
            absolute |= axis.number == 0 && axis.mode == XIModeAbsolute;
            pressure |= axis.label != None && axis.label == _pressure;
        }
        return device.use == XISlavePointer && pressure && absolute;
    }

    void FindPens() {
        _pressure = XInternAtom(_display.get(), "Abs Pressure", True);
        _pens.clear();
        int count = 0;
        XIDeviceInfo* devices = XIQueryDevice(_display.get(), XIAllDevices, &count);
        for (const XIDeviceInfo& device : std::span(devices, static_cast<size_t>(count))) {
            if (!IsPen(device)) continue;
            unsigned char mask[XIMaskLen(XI_LASTEVENT)] = {};
            for (const int event : {XI_Motion, XI_ButtonPress, XI_ButtonRelease}) XISetMask(mask, event);
            XIEventMask events{device.deviceid, sizeof mask, mask};
            XISelectEvents(_display.get(), _window, &events, 1);
            _pens.push_back(device.deviceid);
        }
        XIFreeDeviceInfo(devices);
        XFlush(_display.get());
        if (_pens.empty() && _last.tip) {  // pulled out in the middle of a stroke
            _last.tip = false;
            _samples.push_back(_last);
        }
    }

    Owned<Display> _display;
    Window _window;
    int _opcode;
    Atom _pressure = None;
    std::vector<int> _pens;
    std::deque<Sample> _samples;  // not seen by a frame yet
    Sample _last;
    std::chrono::steady_clock::time_point _lastSeen{};
};

}  // namespace

std::unique_ptr<IPen> OpenX11Pen(const char* display, unsigned long window) {
    Owned<Display> connection(XOpenDisplay(display), XCloseDisplay);
    int opcode = 0, event = 0, error = 0, major = 2, minor = 0;
    if (!connection || !XQueryExtension(connection.get(), "XInputExtension", &opcode, &event, &error) ||
        XIQueryVersion(connection.get(), &major, &minor) != Success) {
        return nullptr;
    }
    return std::make_unique<X11Pen>(std::move(connection), window, opcode);
}

}  // namespace quenrel
