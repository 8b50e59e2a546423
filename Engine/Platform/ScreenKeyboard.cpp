/*
 * Asks the desktop's input method for its focus, or gives it back, so that its on-screen keyboard
 * opens and closes. Show notes the wish and leaves the slow talk over the session bus to a
 * background job. The job compares the wish with the state last told to the bus, so jobs may run
 * late or in any order and still end at the newest wish. Without an input method nothing happens.
 */
#include "Engine/Platform/ScreenKeyboard.h"

#include <atomic>
#include <mutex>
#include <optional>
#include <stdexcept>
#include <string>

#include "Engine/Async/Workers.h"
#include "Engine/Platform/SessionBus.h"

namespace quenrel {

namespace {

// Fcitx answers there too.
constexpr BusService kInputMethods{"org.freedesktop.portal.IBus", "/org/freedesktop/IBus",
                                   "org.freedesktop.IBus.Portal"};
constexpr uint32_t kCanFocus = 8;

}  // namespace

class ScreenKeyboard::Focus {
public:
    // Written by Show without the lock, so that it never waits for a slow bus.
    std::atomic<bool> isWanted = false;

    // On any worker: the bus may be slow.
    void Update() {
        const std::lock_guard lock(_mutex);
        if (_isIn == isWanted) return;
        try {
            if (!_bus) Open();
            // Flipped before the call; if that throws, the handler sets it to false and drops the
            // bus, and the next wish to show opens a new one.
            _isIn = !_isIn;
            Call(_isIn ? "FocusIn" : "FocusOut");
        } catch (const std::runtime_error&) {  // many desktops have none
            _bus.reset();
            _isIn = false;
        }
    }

private:
    void Open() {
        _bus.emplace();
        if (!_bus->Has(kInputMethods)) throw std::runtime_error("There is no input method");  // and none is started
        const auto path = _bus->Call(kInputMethods, "CreateInputContext", g_variant_new("(s)", "Quenrel"));
        const char* text = "";
        g_variant_get(path.get(), "(&o)", &text);
        // "&o" lends a pointer into the reply, which goes at the end of Open, so the path is
        // copied.
        _path = text;
        Call("SetCapabilities", g_variant_new("(u)", kCanFocus));
    }
    void Call(const char* method, GVariant* arguments = nullptr) const {
        _bus->Call({kInputMethods.name, _path.c_str(), "org.freedesktop.IBus.InputContext"}, method, arguments);
    }

    std::mutex _mutex;
    std::optional<SessionBus> _bus;
    std::string _path;
    bool _isIn = false;
};

ScreenKeyboard::ScreenKeyboard() : _focus(std::make_shared<Focus>()) {}

void ScreenKeyboard::Show(bool shown) {
    if (std::exchange(_isShown, shown) == shown) return;
    _focus->isWanted = shown;
    // The job has its own share of the Focus, which so outlives the ScreenKeyboard if need be.
    RunSafe(Background([focus = _focus] { focus->Update(); }), "The on-screen keyboard");
}

}  // namespace quenrel
