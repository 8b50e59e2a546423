#include <GLES3/gl3.h>
#include <SDL2/SDL.h>
#include <X11/Xutil.h>
#include <dlfcn.h>
#include <gmock/gmock.h>

#include "Engine/Graphics/Camera.h"
#include "Engine/Platform/FrameLoop.h"
#include "Engine/Services/ChildProcess.h"

namespace {

// What a graphics driver does whether the game likes it or not.
struct Driver {
    bool isTooOld = false;    // it draws nothing of ours, and only Mesa without a card does
    bool brightens = false;   // the window takes all colours for linear ones
    bool isSmoothed = false;  // by the player's settings for all programs
} gDriver;

}  // namespace

// These two take the place of SDL's own.
SDL_Window* SDL_CreateWindow(const char* title, int x, int y, int width, int height, uint32_t flags) {
    SDL_GL_SetAttribute(SDL_GL_FRAMEBUFFER_SRGB_CAPABLE, gDriver.brightens);
    SDL_GL_SetAttribute(SDL_GL_MULTISAMPLEBUFFERS, gDriver.isSmoothed);
    static const auto open = reinterpret_cast<decltype(&SDL_CreateWindow)>(dlsym(RTLD_NEXT, "SDL_CreateWindow"));
    return open(title, x, y, width, height, flags);
}
SDL_GLContext SDL_GL_CreateContext(SDL_Window* window) {
    if (gDriver.isTooOld && !std::getenv("LIBGL_ALWAYS_SOFTWARE")) return nullptr;
    static const auto create =
        reinterpret_cast<decltype(&SDL_GL_CreateContext)>(dlsym(RTLD_NEXT, "SDL_GL_CreateContext"));
    return create(window);
}

namespace quenrel {
namespace {

using testing::StartsWith;

// A screen of the test's own, just as large as the window.
class SdlWindowTest : public testing::Test {
protected:
    SdlWindowTest() {
        OpenOffscreen(1, 1);  // so that the driver stays: unloading it would leave memory that looks leaked
        setenv("DISPLAY", (":" + _server.Pipe().ReadLine().value()).c_str(), 1);
        _screen = XOpenDisplay(nullptr);
    }
    ~SdlWindowTest() override {
        XCloseDisplay(_screen);
        gDriver = {};
    }

    // As 0xRRGGBB.
    unsigned long SeenAt(int x, int y) {
        XImage* image = XGetImage(_screen, DefaultRootWindow(_screen), x, y, 1, 1, AllPlanes, ZPixmap);
        const unsigned long pixel = XGetPixel(image, 0, 0);
        XDestroyImage(image);
        return pixel;
    }

private:
    ChildProcess _server{"/usr/bin/Xvfb", {"-displayfd", "1", "-nolisten", "tcp", "-screen", "0", "640x360x24"}};
    Display* _screen = nullptr;
};

// Off screen it is always OpenGL ES 3, so players shall have the same.
TEST_F(SdlWindowTest, EveryDriverShowsTheColoursThatWereDrawn) {
    struct Case {
        const char* name;
        const char* isByEgl;
        Driver driver;
        const char* version;
    };
    for (const Case& c : {
             Case{"by GLX", "0", {}, "OpenGL ES 3"},
             Case{"by EGL", "1", {}, "OpenGL ES 3"},
             Case{"brightened", "0", {.brightens = true}, "OpenGL ES 3"},
             Case{"smoothed", "1", {.isSmoothed = true}, "4"},  // ES copies no picture there
             Case{"too old", "0", {.isTooOld = true}, "OpenGL ES 3"},
         }) {
        SCOPED_TRACE(c.name);
        setenv("SDL_VIDEO_X11_FORCE_EGL", c.isByEgl, 1);
        gDriver = c.driver;
        FrameLoop loop(OpenWindow({.width = 640, .height = 360}));
        EXPECT_THAT(reinterpret_cast<const char*>(glGetString(GL_VERSION)), StartsWith(c.version));
        auto& camera = Node::Create("Camera").Add<Camera>();
        camera.isMain = true;
        camera.background = Rgba8{0x33, 0x66, 0x99}.ToColor();
        camera.GetNode().SetLocalPosition({0, 0, -10});
        loop.Step();
        EXPECT_EQ(SeenAt(320, 180), 0x336699u);
    }
}

}  // namespace
}  // namespace quenrel
