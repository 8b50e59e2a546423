#include <SDL2/SDL.h>
#include <SDL2/SDL_syswm.h>

#include <deque>
#include <stdexcept>

#include "Engine/Graphics/Camera.h"
#include "Engine/Graphics/Device.h"
#include "Engine/Platform/Pen.h"
#include "Engine/Platform/Window.h"

namespace quenrel {

namespace {

// Shows a part of what was drawn, which stays there for the next frame. Only X11 has it, and it pays where the
// processor draws: there everything is saved that isn't drawn, copied and shown again.
using ShowPart = void (*)(Display*, XID, int x, int y, int width, int height);

class SdlWindow : public IWindow {
public:
    explicit SdlWindow(const WindowOptions& options) {
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");  // a finger is no mouse
        SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
        SDL_SetHint(SDL_HINT_ORIENTATIONS, "LandscapeLeft LandscapeRight");
        SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
        // Without a display SDL turns to drivers that show nothing.
        const bool hasVideo = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
        const std::string_view driver = hasVideo ? SDL_GetCurrentVideoDriver() : "";
        if (!hasVideo || driver == "offscreen" || driver == "dummy" || driver == "evdev") {
            Close();
            throw std::runtime_error(
                "Quenrel needs a screen, and there is none here. ./robot plays it without one, by a script.");
        }
        const uint32_t flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI |
                               (options.fullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
        _window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, options.width,
                                   options.height, flags);
        if (_window) _context = SDL_GL_CreateContext(_window);
        if (!_context) {
            const std::string reason = SDL_GetError();
            Close();
            throw std::runtime_error("Quenrel can't draw here: " + reason +
                                     ". It needs OpenGL ES 3; ./robot plays it without a screen.");
        }
        SDL_SetWindowMinimumSize(_window, 640, 360);
        FindShowPart();
        SDL_GL_SetSwapInterval(_showPart ? 0 : 1);
        _wakeUp = SDL_RegisterEvents(1);
        Resize();
    }
    ~SdlWindow() override { Close(); }

    Events Poll() override {
        // Looked for only now, so that it doesn't hold up the first picture.
        if (std::exchange(_penIsUnknown, false) && _system.subsystem == SDL_SYSWM_X11) {
            _pen = OpenX11Pen(DisplayString(_system.info.x11.display), _system.info.x11.window);
        }
        SDL_Event event;
        while (SDL_PollEvent(&event)) _waiting.push_back(event);

        Devices& devices = Devices::Current();
        BeginFrame(devices);
        if (_pen) _pen->Poll(devices.pen, Screen::Height());
        Events events;
        // What can't be seen in this frame, because it would cover something else up, waits for the next one.
        while (!_waiting.empty() && Handle(_waiting.front(), devices, events)) _waiting.pop_front();
        return events;
    }

    void Wait(double seconds) override {
        if (_waiting.empty()) SDL_WaitEventTimeout(nullptr, std::max(1, static_cast<int>(seconds * 1000)));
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
            return;
        }
        for (const Rect& part : changed) {
            _showPart(_system.info.x11.display, _system.info.x11.window, static_cast<int>(part.x),
                      static_cast<int>(part.y), static_cast<int>(part.width), static_cast<int>(part.height));
        }
    }

private:
    void Close() {
        _pen.reset();
        if (_context) SDL_GL_DeleteContext(_context);
        if (_window) SDL_DestroyWindow(_window);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }

    void FindShowPart() {
        SDL_VERSION(&_system.version);
        if (!SDL_GetWindowWMInfo(_window, &_system) || _system.subsystem != SDL_SYSWM_X11) return;
        if (!Graphics::IsSoftware()) return;
        _showPart = reinterpret_cast<ShowPart>(SDL_GL_GetProcAddress("glXCopySubBufferMESA"));
    }

    void Resize() {
        int width = 0, height = 0, pointWidth = 1, pointHeight = 1;
        SDL_GL_GetDrawableSize(_window, &width, &height);
        SDL_GetWindowSize(_window, &pointWidth, &pointHeight);
        Screen::Set(width, height, {0, 0, static_cast<float>(width), static_cast<float>(height)});
        _pixelsPerPoint = static_cast<float>(width) / static_cast<float>(std::max(pointWidth, 1));
    }

    // From points of the window, the upper left corner first.
    Vec2 ToPixels(float x, float y) const {
        return {x * _pixelsPerPoint, static_cast<float>(Screen::Height()) - y * _pixelsPerPoint};
    }

    void BeginFrame(Devices& devices) {
        std::erase_if(devices.touches, [](const Touch& touch) {
            return touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled;
        });
        for (Touch& touch : devices.touches) {
            touch.phase = TouchPhase::Stationary;
            touch.delta = {};
        }
        MouseState& mouse = devices.mouse;
        mouse.leftPressed = mouse.leftReleased = mouse.middlePressed = mouse.middleReleased = false;
        mouse.scroll = 0;
        devices.typed.clear();
        devices.keys.clear();
    }

    // False: it has to wait for the next frame, and everything after it too.
    bool Handle(const SDL_Event& event, Devices& devices, Events& events) {
        switch (event.type) {
            case SDL_QUIT:
                events.quit = true;
                return true;
            case SDL_WINDOWEVENT:
                HandleWindow(event.window.event, events);
                return true;
            case SDL_FINGERDOWN:
            case SDL_FINGERMOTION:
            case SDL_FINGERUP:
                return HandleFinger(event.tfinger, devices.touches);
            case SDL_MOUSEMOTION:
            case SDL_MOUSEBUTTONDOWN:
            case SDL_MOUSEBUTTONUP:
            case SDL_MOUSEWHEEL:
                // A pen moves the pointer too.
                return devices.pen.inRange || HandleMouse(event, devices.mouse);
            case SDL_TEXTINPUT:
                devices.typed += event.text.text;
                return true;
            case SDL_KEYDOWN: {
                const uint16_t modifiers = event.key.keysym.mod;
                devices.keys.push_back(
                    {event.key.keysym.sym, (modifiers & KMOD_CTRL) != 0, (modifiers & KMOD_SHIFT) != 0});
                return true;
            }
            default:
                return true;
        }
    }

    void HandleWindow(uint8_t what, Events& events) {
        switch (what) {
            case SDL_WINDOWEVENT_SIZE_CHANGED:
                Resize();
                break;
            case SDL_WINDOWEVENT_EXPOSED:
                Graphics::PaintAll();
                break;
            case SDL_WINDOWEVENT_FOCUS_GAINED:
            case SDL_WINDOWEVENT_FOCUS_LOST:
                events.focusChanged = true;
                events.focused = what == SDL_WINDOWEVENT_FOCUS_GAINED;
                break;
            case SDL_WINDOWEVENT_MINIMIZED:
            case SDL_WINDOWEVENT_RESTORED:
                events.pauseChanged = true;
                events.paused = what == SDL_WINDOWEVENT_MINIMIZED;
                break;
            default:
                break;
        }
    }

    bool HandleFinger(const SDL_TouchFingerEvent& finger, std::vector<Touch>& touches) {
        const Vec2 position = Vec2{finger.x, 1 - finger.y} * Screen::Size();
        const auto id = static_cast<int>(finger.fingerId);
        const auto touch = std::ranges::find(touches, id, &Touch::id);
        if (finger.type == SDL_FINGERDOWN) {
            if (touch != touches.end()) return false;  // its last stroke still has to be seen to end
            touches.push_back({id, TouchPhase::Began, position, {}});
            return true;
        }
        if (touch == touches.end()) return true;
        const bool moves = finger.type == SDL_FINGERMOTION;
        if (touch->phase != TouchPhase::Stationary && !(moves && touch->phase == TouchPhase::Moved)) return false;
        touch->delta += position - touch->position;
        touch->position = position;
        touch->phase = moves ? TouchPhase::Moved : TouchPhase::Ended;
        return true;
    }

    bool HandleMouse(const SDL_Event& event, MouseState& mouse) {
        if (mouse.leftPressed || mouse.leftReleased || mouse.middlePressed || mouse.middleReleased) return false;
        mouse.present = true;
        if (event.type == SDL_MOUSEMOTION) {
            mouse.position = ToPixels(static_cast<float>(event.motion.x), static_cast<float>(event.motion.y));
        } else if (event.type == SDL_MOUSEWHEEL) {
            mouse.scroll += 120 * event.wheel.preciseY * (event.wheel.direction == SDL_MOUSEWHEEL_FLIPPED ? -1.f : 1.f);
        } else {
            mouse.position = ToPixels(static_cast<float>(event.button.x), static_cast<float>(event.button.y));
            const bool down = event.type == SDL_MOUSEBUTTONDOWN;
            if (event.button.button == SDL_BUTTON_LEFT) {
                mouse.left = down;
                (down ? mouse.leftPressed : mouse.leftReleased) = true;
            } else if (event.button.button == SDL_BUTTON_MIDDLE) {
                mouse.middle = down;
                (down ? mouse.middlePressed : mouse.middleReleased) = true;
            }
        }
        return true;
    }

    SDL_Window* _window = nullptr;
    SDL_GLContext _context = nullptr;
    SDL_SysWMinfo _system{};
    ShowPart _showPart = nullptr;
    std::unique_ptr<IPen> _pen;
    bool _penIsUnknown = true;
    std::deque<SDL_Event> _waiting;
    float _pixelsPerPoint = 1;
    uint32_t _wakeUp = 0;
};

}  // namespace

std::unique_ptr<IWindow> OpenWindow(const WindowOptions& options) { return std::make_unique<SdlWindow>(options); }

}  // namespace quenrel
