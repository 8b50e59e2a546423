/*
 * Gives the engine an OpenGL ES 3 context without a surface, through Mesa's surfaceless EGL
 * platform, so that it can draw where there is no display server. The constructor creates the
 * context and sets the Screen's size, but MakeCurrent has to come before any drawing. Wait and
 * WakeUp share a flag under a mutex, so that another thread can cut a wait short.
 */
#define EGL_EGLEXT_PROTOTYPES
#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GLES3/gl3.h>

#include <condition_variable>
#include <stdexcept>

#include "Engine/Graphics/Camera.h"
#include "Engine/Platform/Window.h"

namespace quenrel {

namespace {

class OffscreenWindow : public IWindow {
public:
    OffscreenWindow(int width, int height) {
        _display = eglGetPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
        const EGLint wanted[] = {EGL_SURFACE_TYPE, EGL_PBUFFER_BIT, EGL_RENDERABLE_TYPE, EGL_OPENGL_ES3_BIT, EGL_NONE};
        const EGLint version[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_NONE};
        EGLConfig config = nullptr;
        EGLint found = 0;
        if (eglInitialize(_display, nullptr, nullptr) && eglBindAPI(EGL_OPENGL_ES_API) &&
            eglChooseConfig(_display, wanted, &config, 1, &found)) {
            // eglChooseConfig succeeds even when nothing matches, and then `found` is 0. A null
            // config asks for a context without one, which some drivers allow.
            _context = eglCreateContext(_display, found ? config : nullptr, EGL_NO_CONTEXT, version);
        }
        // Whichever step above failed, the context is still EGL_NO_CONTEXT, so one check covers
        // them all.
        if (_context == EGL_NO_CONTEXT) {
            throw std::runtime_error("Quenrel can't draw: OpenGL ES 3 is missing (package libegl-mesa0)");
        }
        Screen::Set(width, height, {0, 0, static_cast<float>(width), static_cast<float>(height)});
    }
    ~OffscreenWindow() override {
        // EGL puts off destroying a context that is still current, so this thread lets go of it
        // first.
        eglMakeCurrent(_display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
        eglDestroyContext(_display, _context);
    }

    Events Poll() override { return {}; }
    void Wait(double seconds) override {
        std::unique_lock lock(_mutex);
        // The flag, not the notification, ends the wait: a WakeUp that came before it isn't lost,
        // and a spurious wake-up doesn't count.
        _wake.wait_for(lock, std::chrono::duration<double>(seconds), [this] { return _awake; });
        _awake = false;
    }
    void WakeUp() override {
        {
            const std::lock_guard lock(_mutex);
            _awake = true;
        }
        _wake.notify_one();
    }
    // Without a surface there is no default framebuffer, so drawing needs a framebuffer object.
    void MakeCurrent() override { eglMakeCurrent(_display, EGL_NO_SURFACE, EGL_NO_SURFACE, _context); }
    // Nothing else waits for the picture here, and frames that pile up keep all that they were drawn with.
    void Present(std::span<const Rect>) override { glFinish(); }

private:
    EGLDisplay _display;
    EGLContext _context = EGL_NO_CONTEXT;
    std::mutex _mutex;
    std::condition_variable _wake;
    bool _awake = false;
};

}  // namespace

std::unique_ptr<IWindow> OpenOffscreen(int width, int height) {
    return std::make_unique<OffscreenWindow>(width, height);
}

}  // namespace quenrel
