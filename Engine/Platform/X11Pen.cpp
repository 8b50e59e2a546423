/*
 * Reads a tablet's pen over an X connection of its own and hands it to the game frame by frame.
 * Poll first drains the connection through Read, which turns pen events into samples in a queue,
 * then replays samples into PenState only up to the next change of the tip. FindPens decides which
 * devices are listened to, at the start and again when devices come or go.
 */
#include <X11/Xlib.h>

#include <chrono>
#include <cstring>
#include <deque>

#include "Engine/Platform/Pen.h"
#include "Engine/Platform/X11PenAxes.h"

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
        const Window desktop = DefaultRootWindow(_display.get());
        XISelectEvents(_display.get(), desktop, &events, 1);
        // A change of the root window's size arrives as ConfigureNotify. Read then updates
        // _desktop, without which the axes would be scaled to the old size.
        XSelectInput(_display.get(), desktop, StructureNotifyMask);
        const int screen = DefaultScreen(_display.get());
        SetDesktop(DisplayWidth(_display.get(), screen), DisplayHeight(_display.get(), screen));
        FindPens();
    }

    void Poll(PenState& pen, int height) override {
        while (XPending(_display.get()) > 0) Read();
        // These last for one call, but position and tip carry over from the call before, so the
        // caller must pass the same PenState each time.
        pen.pressed = pen.released = false;
        pen.way.clear();
        pen.attached = !_axes.AreNone();
        // Going down and coming up are seen for a frame each, where they happened, also when both came at once.
        while (!_samples.empty() && !pen.pressed && !pen.released) {
            const Sample sample = _samples.front();
            _samples.pop_front();
            // The way holds the places left behind, not the newest one. A press clears it, so that
            // a stroke doesn't begin with the hovering before it.
            pen.way.push_back(pen.position);
            // X counts from the top, PenState from the bottom: in a window 720 high, 100 becomes
            // 620.
            pen.position = {sample.position.x, static_cast<float>(height) - sample.position.y};
            pen.pressed = sample.tip && !pen.tip;
            if (pen.pressed) pen.way.clear();
            pen.released = !sample.tip && pen.tip;
            pen.tip = sample.tip;
        }
        // A tip held down counts as near however long it is silent.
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
        if (event.type == ConfigureNotify) SetDesktop(event.xconfigure.width, event.xconfigure.height);
        XGenericEventCookie& cookie = event.xcookie;
        // XGetEventData stands last because its success must be matched by XFreeEventData; this
        // early return then owes nothing.
        if (cookie.type != GenericEvent || cookie.extension != _opcode || !XGetEventData(_display.get(), &cookie)) {
            return;
        }
        if (cookie.evtype == XI_HierarchyChanged) {
            FindPens();
        } else {
            const auto& what = *static_cast<const XIDeviceEvent*>(cookie.data);
            // In a press or release, detail is the button's number, and 1 is the tip. Other
            // buttons and movements still make a sample, with the tip as it was.
            if (cookie.evtype != XI_Motion && what.detail == 1) _last.tip = cookie.evtype == XI_ButtonPress;
            _last.position = _axes.PlaceOf(what, _desktop);
            _samples.push_back(_last);
            _lastSeen = std::chrono::steady_clock::now();
        }
        XFreeEventData(_display.get(), &cookie);
    }

    void SetDesktop(int width, int height) { _desktop = {static_cast<float>(width), static_cast<float>(height)}; }

    // A pen points at a place, feels pressure and isn't touched.
    bool IsPen(const XIDeviceInfo& device) {
        bool pressure = false;
        for (int i = 0; i < device.num_classes; ++i) {
            if (device.classes[i]->type == XITouchClass) return false;
            if (device.classes[i]->type != XIValuatorClass) continue;
            const auto& axis = *reinterpret_cast<const XIValuatorClassInfo*>(device.classes[i]);
            // Both sides can be None: the atom when nobody has made it yet, the label when an axis
            // has no name. Without the first test they would match, and a mouse could pass for a
            // pen.
            pressure |= axis.label != None && axis.label == _pressure;
        }
        // Learn stands last because it also stores the device, which AreNone then counts.
        return device.use == XISlavePointer && pressure && _axes.Learn(device);
    }

    // Starts over each time instead of comparing lists. The atom is asked for again too, since it
    // may not have existed before the first tablet came.
    void FindPens() {
        _pressure = XInternAtom(_display.get(), "Abs Pressure", True);
        _axes.ForgetAll();
        int count = 0;
        XIDeviceInfo* devices = XIQueryDevice(_display.get(), XIAllDevices, &count);
        for (const XIDeviceInfo& device : std::span(devices, static_cast<size_t>(count))) {
            if (!IsPen(device)) continue;
            unsigned char mask[XIMaskLen(XI_LASTEVENT)] = {};
            for (const int event : {XI_Motion, XI_ButtonPress, XI_ButtonRelease}) XISetMask(mask, event);
            XIEventMask events{device.deviceid, sizeof mask, mask};
            XISelectEvents(_display.get(), _window, &events, 1);
        }
        XIFreeDeviceInfo(devices);
        XFlush(_display.get());
        // No release will come from a device that is gone, so one is made up at the last place.
        if (_axes.AreNone() && _last.tip) {  // pulled out in the middle of a stroke
            _last.tip = false;
            _samples.push_back(_last);
        }
    }

    Owned<Display> _display;
    Window _window;
    int _opcode;
    Atom _pressure = None;
    X11PenAxes _axes;             // of every pen
    Vec2 _desktop;                // all monitors
    std::deque<Sample> _samples;  // not seen by a frame yet
    // The newest state read; the caller's PenState lags behind it while samples are queued.
    Sample _last;
    std::chrono::steady_clock::time_point _lastSeen{};
};

}  // namespace

std::unique_ptr<IPen> OpenX11Pen(const char* display, unsigned long window) {
    Owned<Display> connection(XOpenDisplay(display), XCloseDisplay);
    int opcode = 0, event = 0, error = 0, major = 2, minor = 0;
    // Read knows the extension's events by this opcode. The version has to be settled before other
    // XInput 2 requests. On failure the connection closes itself.
    if (!connection || !XQueryExtension(connection.get(), "XInputExtension", &opcode, &event, &error) ||
        XIQueryVersion(connection.get(), &major, &minor) != Success) {
        return nullptr;
    }
    return std::make_unique<X11Pen>(std::move(connection), window, opcode);
}

}  // namespace quenrel
