// The desktop's on-screen keyboard, for a window on X.
#pragma once

#include <memory>

namespace quenrel {

// Such keyboards, as GNOME's, open for whoever has the focus of the desktop's input method. Ours is only that: no key
// ever goes to the method, see SdlWindow.
class ScreenKeyboard {
public:
    ScreenKeyboard();
    void Show(bool shown);

private:
    class Focus;
    std::shared_ptr<Focus> _focus;  // also of the work in the background
    bool _isShown = false;
};

}  // namespace quenrel
