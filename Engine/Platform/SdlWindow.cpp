#include <SDL2/SDL.h>
#include <SDL2/SDL_syswm.h>

#include <EGL/egl.h>
#include <wayland-client-core.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <optional>
#include <stdexcept>

#include "Engine/Async/Workers.h"
#include "Engine/Base/Log.h"
#include "Engine/Graphics/Camera.h"
#include "Engine/Graphics/Painting/Damage.h"
#include "Engine/Graphics/Painting/Device.h"
#include "Engine/Platform/Pen.h"
#include "Engine/Platform/ScreenKeyboard.h"
#include "Engine/Platform/SdlIcon.h"
#include "Engine/Platform/SdlInput.h"
#include "Engine/Platform/Window.h"

namespace quenrel {

namespace {

// Shows a part of what was drawn, which stays there for the next frame. Only X11 has it, and it pays where the
// processor draws: there everything is saved that isn't drawn, copied and shown again.
using ShowPart = void (*)(Display*, XID, int x, int y, int width, int height);

// The connection to the desktop is gone for good, and with it the window.
[[noreturn]] int EndWithDesktop(Display* = nullptr) {
    std::fputs("The desktop has closed, and Quenrel with it.\n", stderr);
    EndInTime(1);
    FinishBackgroundWork();  // a drawing may be on its way to the disk
    std::_Exit(1);           // ending in order would need the connection
}

// An environment variable for what looks at it while it starts. It isn't meant for the programs that we start.
class Variable {
public:
    Variable(const char* name, const char* value) : _name(name) {
        if (const char* before = std::getenv(name)) _before = before;
        setenv(name, value, true);
    }
    ~Variable() { _before ? setenv(_name, _before->c_str(), true) : unsetenv(_name); }
    Variable(const Variable&) = delete;

private:
    const char* _name;
    std::optional<std::string> _before;
};

class SdlWindow : public IWindow {
public:
    explicit SdlWindow(const WindowOptions& options) {
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");  // a finger is no mouse
        SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
        SDL_SetHint(SDL_HINT_MOUSE_AUTO_CAPTURE, "0");        // see CaptureMouse
        SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");  // a tap or stroke that brings the focus counts too
        SDL_SetHint(SDL_HINT_ORIENTATIONS, "LandscapeLeft LandscapeRight");
        SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
        SDL_SetHint(SDL_HINT_QUIT_ON_LAST_WINDOW_CLOSE, "0");  // the close button may ask first, a signal never does
        // Wayland needs this folder, and without it its library would complain in words of its own.
        if (!std::getenv("XDG_RUNTIME_DIR")) SDL_SetHint(SDL_HINT_VIDEODRIVER, "x11");
        std::signal(SIGPIPE, SIG_IGN);  // or a desktop that closes may end us without a word
        // Who closes the terminal that started us doesn't mean the drawing. The game's own server inherits this.
        std::signal(SIGHUP, SIG_IGN);
        StartVideo();
        if (!Open(options) && !OpenWithoutCard(options)) {
            const std::string reason = SDL_GetError();
            Close();
            throw std::runtime_error("Quenrel can't draw here: " + reason +
                                     ". It needs OpenGL ES 3; ./robot plays it without a screen.");
        }
        SDL_SetWindowMinimumSize(_window, 640, 360);  // this also sets its size, and would undo the next line
        const bool isWayland = std::string_view(SDL_GetCurrentVideoDriver()) == "wayland";
        if (options.maximised && !isWayland) SDL_MaximizeWindow(_window);
        SDL_ShowWindow(_window);
        if (options.maximised && isWayland) {
            // The first picture has the size of before. Once the window is maximised, Wayland may end us for that.
            SDL_GL_SwapWindow(_window);
            SDL_MaximizeWindow(_window);
        }
        FindShowPart();
        SDL_GL_SetSwapInterval(_showPart ? 0 : 1);
        _wakeUp = SDL_RegisterEvents(1);
        Resize();
    }
    ~SdlWindow() override { Close(); }

    Events Poll() override {
        EndIfWaylandIsLost();
        Events events;
        TakeSdlEvents([&](const SDL_Event& event) {
            if (event.type == SDL_QUIT) {
                EndIfWaylandIsLost();
                events.quit = true;
            } else if (event.type == SDL_WINDOWEVENT) {
                Handle(event.window.event, events);
            } else if (event.type == SDL_DISPLAYEVENT) {
                Graphics::DoubtPictures();
            } else {
                _input.Add(event);
            }
        });
        Devices& devices = Devices::Current();
        if (devices.wantsText != static_cast<bool>(SDL_IsTextInputActive())) {
            devices.wantsText ? SDL_StartTextInput() : SDL_StopTextInput();
        }
        if (_system.subsystem == SDL_SYSWM_X11) {
            _screenKeyboard.Show(devices.wantsText && SDL_GetKeyboardFocus() == _window);
        }
        if (_pen) _pen->Poll(devices.pen, Screen::Height());
        _input.Fill(devices, _pixelsPerPoint);
        CaptureMouse(devices);
        return events;
    }

    void Wait(double seconds) override {
        EndIfWaylandIsLost();
        if (!_input.HasMore()) SDL_WaitEventTimeout(nullptr, std::max(1, static_cast<int>(seconds * 1000)));
    }
    void WakeUp() override {
        SDL_Event event{};
        event.type = _wakeUp;
        SDL_PushEvent(&event);
    }

    void MakeCurrent() override { SDL_GL_MakeCurrent(_window, _context); }
    bool KeepsPicture() const override { return _showPart != nullptr; }
    void Present(std::span<const Rect> changed) override {
        if (!_showPart) {
            Graphics::CopyToWindow();
            SDL_GL_SwapWindow(_window);
        } else {
            ShowParts(changed);
        }
        if (!_isShown) SetWindowIcon(_window);  // the window is older than the resources
        // A pen isn't looked for until there is something to draw on.
        if (!std::exchange(_isShown, true) && _system.subsystem == SDL_SYSWM_X11) {
            _pen = OpenX11Pen(DisplayString(_system.info.x11.display), _system.info.x11.window);
        }
    }

private:
    void StartVideo() {
        // A Vietnamese input method makes "Rôm" of "Room", and "Á" of a code's "A1". On X we do without any; dead keys
        // and Compose need none. On Wayland it belongs to the desktop, as the on-screen keyboard does.
        const Variable noXim("XMODIFIERS", "@im=none"), noFcitx("SDL_IM_MODULE", "none"),
            noIBus("IBUS_ADDRESS", "/dev/null");
        // Without a display SDL turns to drivers that show nothing.
        const bool hasVideo = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
        const std::string_view driver = hasVideo ? SDL_GetCurrentVideoDriver() : "";
        if (!hasVideo || driver == "offscreen" || driver == "dummy" || driver == "evdev") {
            Close();
            throw std::runtime_error(
                "Quenrel needs a screen, and there is none here. ./robot plays it without one, by a script.");
        }
        // By itself Xlib ends the program at any error, in words of its own.
        XSetErrorHandler([](Display*, XErrorEvent*) { return 0; });
        XSetIOErrorHandler(EndWithDesktop);
    }

    // By OpenGL ES 3, as off screen. The desktop's OpenGL, of which 2.1 gives the newest, may know all of that too.
    bool Open(const WindowOptions& options) {
        return OpenWith(SDL_GL_CONTEXT_PROFILE_ES, 3, 0, options) || OpenWith(0, 2, 1, options);
    }

    // The card is too old, or its driver fails. Mesa can do without, if it is told so before it meets the display.
    bool OpenWithoutCard(const WindowOptions& options) {
        Close();
        const Variable software("LIBGL_ALWAYS_SOFTWARE", "1");
        StartVideo();
        const bool isOpen = Open(options);
        if (isOpen) LogWarning("The graphics card can't draw this, so the processor does");
        return isOpen;
    }

    bool OpenWith(int profile, int major, int minor, const WindowOptions& options) {
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, profile);  // SDL forgets all that was set before it started
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, major);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, minor);
        SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
        const uint32_t flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | SDL_WINDOW_HIDDEN;
        _window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, options.width,
                                   options.height, flags);
        if (_window) _context = SDL_GL_CreateContext(_window);
        if (_context && CanDraw(profile == SDL_GL_CONTEXT_PROFILE_ES)) return true;
        CloseWindow();
        return false;
    }

    // ES copies no picture into a window that the driver smooths by itself. The desktop's OpenGL does.
    static bool CanDraw(bool isES) {
        int isSmoothed = 0;
        SDL_GL_GetAttribute(SDL_GL_MULTISAMPLEBUFFERS, &isSmoothed);
        if (isES ? !isSmoothed : SDL_GL_ExtensionSupported("GL_ARB_ES3_compatibility")) return true;
        SDL_SetError("the driver's OpenGL is too old");
        return false;
    }

    void ShowParts(std::span<const Rect> changed) {
        // Each part is a message of its own: many small ones take longer than one large one.
        Rect all = changed[0];
        for (const Rect& part : changed) all = all.Union(part);
        if (changed.size() > 4) changed = {&all, 1};
        for (const Rect& part : changed) {
            _showPart(_system.info.x11.display, _system.info.x11.window, static_cast<int>(part.x),
                      static_cast<int>(part.y), static_cast<int>(part.width), static_cast<int>(part.height));
        }
    }

    void CloseWindow() {
        if (_context) SDL_GL_DeleteContext(std::exchange(_context, nullptr));
        if (_window) SDL_DestroyWindow(std::exchange(_window, nullptr));
    }

    void Close() {
        _pen.reset();
        CloseWindow();
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }

    // A mouse is followed beyond the window, for as long as it is pressed. A pen isn't: X would take the hand that
    // rests on the screen away from us, and never tell that it lifts.
    static void CaptureMouse(const Devices& devices) {
        const bool isPressed = SDL_GetMouseState(nullptr, nullptr) & SDL_BUTTON_LMASK;
        SDL_CaptureMouse(isPressed && !devices.pen.inRange && devices.touches.empty() ? SDL_TRUE : SDL_FALSE);
    }

    // SDL tells it by a request to quit, but may as well ask the lost connection for events for ever.
    void EndIfWaylandIsLost() const {
        if (_system.subsystem == SDL_SYSWM_WAYLAND && wl_display_get_error(_system.info.wl.display) != 0) {
            EndWithDesktop();
        }
    }

    void FindShowPart() {
        SDL_VERSION(&_system.version);
        if (!SDL_GetWindowWMInfo(_window, &_system) || _system.subsystem != SDL_SYSWM_X11) return;
        if (!Graphics::IsSoftware() || eglGetCurrentContext() != EGL_NO_CONTEXT) return;  // it belongs to GLX
        _showPart = reinterpret_cast<ShowPart>(SDL_GL_GetProcAddress("glXCopySubBufferMESA"));
    }

    void Resize() {
        int width = 0, height = 0, pointWidth = 1, pointHeight = 1;
        SDL_GL_GetDrawableSize(_window, &width, &height);
        SDL_GetWindowSize(_window, &pointWidth, &pointHeight);
        Screen::Set(width, height, {0, 0, static_cast<float>(width), static_cast<float>(height)});
        _pixelsPerPoint = static_cast<float>(width) / static_cast<float>(std::max(pointWidth, 1));
    }

    void Handle(uint8_t what, Events& events) {
        switch (what) {
            case SDL_WINDOWEVENT_SIZE_CHANGED:
                Resize();
                // What is shown in parts notices a new size only after a whole one.
                if (_showPart) SDL_GL_SwapWindow(_window);
                [[fallthrough]];
            case SDL_WINDOWEVENT_EXPOSED:
                Graphics::PaintAll();
                Graphics::DoubtPictures();
                break;
            case SDL_WINDOWEVENT_FOCUS_GAINED:
            case SDL_WINDOWEVENT_FOCUS_LOST:
                events.focusChanged = true;
                events.focused = what == SDL_WINDOWEVENT_FOCUS_GAINED;
                break;
            case SDL_WINDOWEVENT_MINIMIZED:
            case SDL_WINDOWEVENT_MAXIMIZED:
            case SDL_WINDOWEVENT_RESTORED:
                events.pauseChanged = true;
                events.paused = what == SDL_WINDOWEVENT_MINIMIZED;
                break;
            case SDL_WINDOWEVENT_CLOSE:
                events.closePressed = true;
                break;
            default:
                break;
        }
    }

    SDL_Window* _window = nullptr;
    SDL_GLContext _context = nullptr;
    SDL_SysWMinfo _system{};
    ShowPart _showPart = nullptr;
    SdlInput _input;
    std::unique_ptr<IPen> _pen;
    ScreenKeyboard _screenKeyboard;
    bool _isShown = false;
    float _pixelsPerPoint = 1;
    uint32_t _wakeUp = 0;
};

}  // namespace

std::unique_ptr<IWindow> OpenWindow(const WindowOptions& options) { return std::make_unique<SdlWindow>(options); }

}  // namespace quenrel
