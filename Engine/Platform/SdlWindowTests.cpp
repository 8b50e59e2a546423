#include <GLES3/gl3.h>
#include <SDL2/SDL.h>
#include <SDL2/SDL_syswm.h>
#include <X11/Xutil.h>
#include <dlfcn.h>
#include <gmock/gmock.h>

#include <csignal>
#include <thread>

#include "Engine/Async/Workers.h"
#include "Engine/Graphics/Camera.h"
#include "Engine/Platform/FrameLoop.h"
#include "Engine/Services/ChildProcess.h"
#include "Engine/Testing/OwnBus.h"

namespace {

// What a graphics driver does whether the game likes it or not.
struct Driver {
    bool isTooOld = false;    // it draws nothing of ours, and only Mesa without a card does
    bool brightens = false;   // the window takes all colours for linear ones
    bool isSmoothed = false;  // by the player's settings for all programs
    bool isCard = false;
} gDriver;
SDL_Window* gWindow;

}  // namespace

// These take the place of SDL's and the driver's own.
SDL_Window* SDL_CreateWindow(const char* title, int x, int y, int width, int height, uint32_t flags) {
    SDL_GL_SetAttribute(SDL_GL_FRAMEBUFFER_SRGB_CAPABLE, gDriver.brightens);
    SDL_GL_SetAttribute(SDL_GL_MULTISAMPLEBUFFERS, gDriver.isSmoothed);
    static const auto open = reinterpret_cast<decltype(&SDL_CreateWindow)>(dlsym(RTLD_NEXT, "SDL_CreateWindow"));
    return gWindow = open(title, x, y, width, height, flags);
}
SDL_GLContext SDL_GL_CreateContext(SDL_Window* window) {
    if (gDriver.isTooOld && !std::getenv("LIBGL_ALWAYS_SOFTWARE")) return nullptr;
    static const auto create =
        reinterpret_cast<decltype(&SDL_GL_CreateContext)>(dlsym(RTLD_NEXT, "SDL_GL_CreateContext"));
    return create(window);
}
const GLubyte* glGetString(GLenum what) {
    static const auto get = reinterpret_cast<decltype(&glGetString)>(dlsym(RTLD_NEXT, "glGetString"));
    return what == GL_RENDERER && gDriver.isCard ? reinterpret_cast<const GLubyte*>("A card") : get(what);
}

namespace quenrel {
namespace {

using testing::ElementsAre;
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

    static Window GameWindow() {
        SDL_SysWMinfo info{};
        SDL_VERSION(&info.version);
        SDL_GetWindowWMInfo(gWindow, &info);
        return info.info.x11.window;
    }
    void Press(KeySym key) {
        for (const int type : {KeyPress, KeyRelease}) {
            XEvent event{};
            event.xkey = {.type = type,
                          .window = GameWindow(),
                          .root = DefaultRootWindow(_screen),
                          .keycode = XKeysymToKeycode(_screen, key),
                          .same_screen = true};
            XSendEvent(_screen, GameWindow(), true, 0, &event);
        }
        XSync(_screen, false);
    }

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

// Such a method would take every key, and give back words that it has changed.
TEST_F(SdlWindowTest, TheInputMethodGetsTheFocusForItsKeyboardButNoKey) {
    OwnBus bus("org.freedesktop.portal.IBus",
               {{"CreateInputContext", "(objectpath '/context',)"}, {"ProcessKeyEvent", "(true,)"}});
    const TemporaryFolder folder;
    Files::WriteAtomically(folder / "address", "IBUS_ADDRESS=disabled:\n");
    setenv("IBUS_ADDRESS", (folder / "address").c_str(), 1);
    FrameLoop loop(OpenWindow({.width = 640, .height = 360}));
    loop.Step();
    XSetInputFocus(_screen, GameWindow(), RevertToParent, CurrentTime);
    XSync(_screen, false);
    Devices::Current().wantsText = true;
    ASSERT_TRUE(loop.StepUntil([] { return SDL_GetKeyboardFocus() == gWindow; }, 60));
    loop.StepFor(0.1);
    for (const KeySym key : {XK_r, XK_o, XK_o, XK_m}) Press(key);
    std::string typed;
    loop.StepUntil([&] { return (typed += Devices::Current().typed).size() == 4; }, 60);
    Devices::Current().wantsText = false;
    loop.StepFor(0.1);
    EXPECT_EQ(typed, "room");
    EXPECT_THAT(bus.TakeCalls(),
                ElementsAre("CreateInputContext('Quenrel',)", "SetCapabilities(8,)", "FocusIn", "FocusOut"));
    EXPECT_EQ(std::getenv("IBUS_ADDRESS"), folder / "address") << "for the programs that we start";
    unsetenv("IBUS_ADDRESS");
}

TEST_F(SdlWindowTest, ACardDrawsAnewWhatItMayHaveLostButNotAllTheTime) {
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"uncovered", [&] { XClearArea(_screen, GameWindow(), 0, 0, 0, 0, true); }},
        {"resized", [&, width = 400u]() mutable { XResizeWindow(_screen, GameWindow(), ++width, 300); }},
        {"a projector",
         [] {
             SDL_Event event{.display = {.type = SDL_DISPLAYEVENT, .event = SDL_DISPLAYEVENT_CONNECTED}};
             SDL_PushEvent(&event);
         }},
    };
    for (const bool isCard : {true, false}) {
        gDriver.isCard = isCard;
        FrameLoop loop(OpenWindow({.width = 640, .height = 360}));
        for (const auto& [name, change] : changes) {
            loop.StepFor(3);
            int times = 0;
            for (int i = 0; i < 20; ++i) {
                const RenderTarget picture(8, 8);
                change();
                XSync(_screen, false);
                loop.Step();
                times += picture.IsDoubtful();
            }
            EXPECT_EQ(times, isCard) << name << ", for a while";
            const RenderTarget picture(8, 8);
            loop.StepFor(3);
            EXPECT_EQ(picture.IsDoubtful(), isCard) << name << ", after that";
        }
    }
}

TEST_F(SdlWindowTest, WhatIsBeingWrittenOutlivesTheDesktop) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto loseDesktop = [this] {
        FrameLoop loop(OpenWindow({.width = 640, .height = 360}));
        const Task<> writing = Background([] {
            std::this_thread::sleep_for(std::chrono::milliseconds(300));
            std::fputs("Written", stderr);
        });
        XKillClient(_screen, GameWindow());
        XSync(_screen, false);
        for (;;) SDL_PumpEvents();
    };
    EXPECT_EXIT(loseDesktop(), testing::ExitedWithCode(1), "The desktop has closed.*\nWritten");
}

TEST_F(SdlWindowTest, AClosedTerminalEndsNeitherTheGameNorWhatItHasStarted) {
    FrameLoop loop(OpenWindow({.width = 640, .height = 360}));
    std::raise(SIGHUP);
    loop.Step();
    EXPECT_FALSE(FrameLoop::IsEnding());
    ChildProcess started("/bin/sh", {"-c", "kill -HUP $$; echo alive"});
    EXPECT_EQ(started.Pipe().ReadLine(), "alive");
}

}  // namespace
}  // namespace quenrel
