// Where the picture goes and where fingers, pen and mouse come from.
#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string>

#include "Engine/Graphics/Bitmap.h"
#include "Engine/UI/Devices.h"

namespace quenrel {

class IWindow {
public:
    virtual ~IWindow() = default;

    // Fills Devices::Current() and Screen with what happened since the last call, and tells of focus, pause and
    // the end.
    struct Events {
        bool quit = false;          // by a signal, or with the desktop's session
        bool closePressed = false;  // the window's close button
        bool focusChanged = false, focused = true;
        bool pauseChanged = false, paused = false;
    };
    virtual Events Poll() = 0;
    // Sleeps until there is input, somebody calls WakeUp, or the time has passed.
    virtual void Wait(double seconds) = 0;
    virtual void WakeUp() = 0;  // from any thread

    virtual void MakeCurrent() = 0;
    virtual bool KeepsPicture() const { return false; }  // what was drawn is still there in the next frame
    // Shows what Graphics::Paint has drawn there.
    virtual void Present(std::span<const Rect> changed) = 0;
};

struct WindowOptions {
    std::string title = "Quenrel";
    int width = 1280, height = 720;
    bool maximised = false;  // then this is its size once it is put back
};

// A window on the desktop. Throws std::runtime_error, with one line that a player understands, when there is no
// display.
std::unique_ptr<IWindow> OpenWindow(const WindowOptions& options);
// A picture of this size in memory, without any display. Its devices are whatever the caller writes into
// Devices::Current() before a step.
std::unique_ptr<IWindow> OpenOffscreen(int width, int height);

}  // namespace quenrel
