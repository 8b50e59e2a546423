/*
 * Feeds made-up SDL events into an SdlInput and checks frame by frame what the devices show. Most
 * tests add all events at once and then call NextFrame, so that they see how the queue spreads
 * them. The fixture's screen is 1000 x 500 with two pixels a point, from which the expected places
 * follow. A test's frames share one Devices, so what stays from one frame to the next is tested
 * too.
 */
#include "Engine/Platform/SdlInput.h"

#include <SDL2/SDL.h>
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "Engine/Base/Text.h"
#include "Engine/Graphics/Camera.h"
#include "Engine/Platform/System.h"

namespace quenrel {
namespace {

// x and y go from 0 to 1 with y from the top, as SDL has them, not in pixels.
SDL_Event Finger(uint32_t what, int id, float x, float y) {
    SDL_Event event{};
    event.tfinger.type = what;
    event.tfinger.fingerId = id;
    event.tfinger.x = x;
    event.tfinger.y = y;
    return event;
}

// Places are in points from the top left. Anything but a motion is about the left button.
SDL_Event Mouse(uint32_t what, int x, int y) {
    SDL_Event event{};
    event.type = what;
    if (what == SDL_MOUSEMOTION) {
        event.motion.x = x;
        event.motion.y = y;
    } else {
        event.button.button = SDL_BUTTON_LEFT;
        event.button.x = x;
        event.button.y = y;
    }
    return event;
}

class SdlInputTest : public testing::Test {
protected:
    SdlInputTest() { Screen::Set(1000, 500, {}); }

    // One word for each touch of the next frame: its finger, phase and place.
    std::string NextFrame() {
        _input.Fill(_devices, 2);
        std::string seen;
        for (const Touch& touch : _devices.touches) {
            // Indexed by the value of TouchPhase, so the order has to match that of the enum.
            static constexpr const char* kPhases[] = {"began", "moved", "stays", "ended", "cancelled"};
            seen += fmt::format("{}{} {},{} ", touch.id, kPhases[static_cast<int>(touch.phase)], touch.position.x,
                                touch.position.y);
        }
        return seen;
    }

    SdlInput _input;
    Devices _devices;
};

// Frame 1 takes the first event; the move doesn't fit on top of Began. Frame 2 takes both moves
// and the second finger, but not the end after Moved. Frame 3 shows the end, and the new stroke
// waits because the old touch is still listed. In frame 4 that one is gone and the new one is
// added behind finger 2.
TEST_F(SdlInputTest, EveryPhaseOfATouchIsSeenWhereItWas) {
    _input.Add(Finger(SDL_FINGERDOWN, 1, 0.1f, 0.2f));
    _input.Add(Finger(SDL_FINGERMOTION, 1, 0.2f, 0.2f));
    _input.Add(Finger(SDL_FINGERMOTION, 1, 0.3f, 0.2f));
    _input.Add(Finger(SDL_FINGERDOWN, 2, 0.5f, 1));
    _input.Add(Finger(SDL_FINGERUP, 1, 0.3f, 0.2f));
    _input.Add(Finger(SDL_FINGERDOWN, 1, 0.9f, 0));  // the next stroke of the same finger
    EXPECT_EQ(NextFrame(), "1began 100,400 ");
    EXPECT_EQ(NextFrame(), "1moved 300,400 2began 500,0 ");
    EXPECT_EQ(_devices.touches[0].way, (Way{{100, 400}, {200, 400}})) << "where it came along";
    EXPECT_EQ(NextFrame(), "1ended 300,400 2stays 500,0 ");
    EXPECT_EQ(NextFrame(), "2stays 500,0 1began 900,500 ");
    EXPECT_FALSE(_input.HasMore());
}

TEST_F(SdlInputTest, WhatHasEndedAWaitIsThereAtOnce) {
    ASSERT_EQ(SDL_InitSubSystem(SDL_INIT_EVENTS), 0);
    SDL_WaitEventTimeout(nullptr, 1);
    SDL_Event tap = Finger(SDL_FINGERDOWN, 1, 0.5f, 0.5f);
    SDL_PushEvent(&tap);
    // Called without an event to fill, SDL leaves the tap in its queue, where TakeSdlEvents has to
    // find it without another wait.
    SDL_WaitEventTimeout(nullptr, 1000);
    TakeSdlEvents([this](const SDL_Event& event) { _input.Add(event); });
    EXPECT_EQ(NextFrame(), "1began 500,250 ");
    SDL_QuitSubSystem(SDL_INIT_EVENTS);
}

// The first frame takes the move and the press at 20, and stops. The second takes the move to 30
// and the release at 40, which is pixel 80.
TEST_F(SdlInputTest, AClickIsPressedThenReleased) {
    _input.Add(Mouse(SDL_MOUSEMOTION, 10, 10));
    _input.Add(Mouse(SDL_MOUSEBUTTONDOWN, 20, 10));
    _input.Add(Mouse(SDL_MOUSEMOTION, 30, 10));
    _input.Add(Mouse(SDL_MOUSEBUTTONUP, 40, 10));
    const MouseState& mouse = _devices.mouse;
    NextFrame();
    EXPECT_TRUE(mouse.left && mouse.leftPressed && !mouse.leftReleased);
    EXPECT_EQ(mouse.position, (Vec2{40, 480})) << "two pixels a point, and pressed where it was";
    EXPECT_TRUE(mouse.way.empty()) << "a stroke begins there";
    NextFrame();
    EXPECT_TRUE(!mouse.left && !mouse.leftPressed && mouse.leftReleased);
    EXPECT_EQ(mouse.position.x, 80);
    NextFrame();
    EXPECT_FALSE(mouse.left || mouse.leftPressed || mouse.leftReleased);
}

// "a" and the backspace fit into one frame, as a field takes text before keys. "b" in the same
// frame would be typed before the backspace and then deleted by it, so it has to come in the
// second.
TEST_F(SdlInputTest, TextThatFollowsABackspaceIsSeenAfterIt) {
    _input.Add({.text = {.type = SDL_TEXTINPUT, .text = "a"}});
    _input.Add({.key = {.type = SDL_KEYDOWN, .keysym = {.sym = SDLK_BACKSPACE}}});
    _input.Add({.text = {.type = SDL_TEXTINPUT, .text = "b"}});
    for (const std::string_view typed : {"a", "b"}) {
        NextFrame();
        EXPECT_EQ(_devices.typed, typed);
    }
}

TEST_F(SdlInputTest, ControlVPastesOnARussianKeyboardToo) {
    // The line break at the end must not reach the field.
    Clipboard::SetText("ABC-123\n");
    // The second letter is Cyrillic and no ASCII, so the shortcut is known by the place of the
    // key.
    for (const SDL_Keycode letter : {U'v', U'м'}) {
        SDL_Event event{};
        event.type = SDL_KEYDOWN;
        event.key.keysym = {.scancode = SDL_SCANCODE_V, .sym = letter, .mod = KMOD_LCTRL};
        _input.Add(event);
        // SDL sends this letter as text too. It has to be dropped because Control is held, or it
        // would follow what was pasted.
        if (letter != 'v') _input.Add({.text = {.type = SDL_TEXTINPUT, .text = "м"}});
        NextFrame();
        EXPECT_EQ(_devices.typed, "ABC-123");
    }
}

TEST_F(SdlInputTest, CodesAreTypedOnKeyboardsOfOtherScripts) {
    struct Case {
        // A name for the failure message, the key's place and code, the modifiers held, and then
        // what a field gets that wants Latin and one that doesn't. The last is also the text the
        // key sends.
        const char* typed;
        SDL_Scancode place;
        SDL_Keycode key;
        int held;
        const char *latin, *any;
    };
    for (const Case& c : {
             // Swapped by place, with the case from Shift or Caps Lock. In the second case the
             // code is Latin already while the text is Cyrillic, so the text has to decide. The
             // last four show the limits: a sign without AltGr or Shift is swapped, but "@", "!"
             // and "é" are left alone.
             Case{"Russian", SDL_SCANCODE_C, U'с', KMOD_SHIFT, "C", "С"},
             Case{"Russian, which was switched to", SDL_SCANCODE_C, 'c', KMOD_CAPS, "C", "С"},
             Case{"two Arabic letters", SDL_SCANCODE_B, U'ﻻ', 0, "b", "لا"},
             Case{"an Arabic digit", SDL_SCANCODE_0, U'٠', 0, "0", "٠"},
             Case{"a Greek sign", SDL_SCANCODE_Q, 'q', 0, "q", ";"},
             Case{"a Thai sign", SDL_SCANCODE_2, '2', 0, "2", "/"},
             Case{"a German sign", SDL_SCANCODE_Q, 'q', KMOD_RALT, "@", "@"},
             Case{"a French letter", SDL_SCANCODE_2, U'é', 0, "é", "é"},
             Case{"a sign", SDL_SCANCODE_1, '1', KMOD_SHIFT, "!", "!"},
         }) {
        // Without wantsLatin each text has to pass through as it was sent, whatever the key.
        for (const bool latin : {true, false}) {
            _devices.wantsLatin = latin;
            SDL_Event key{.key = {.type = SDL_KEYDOWN}}, text{.text = {.type = SDL_TEXTINPUT}};
            key.key.keysym = {.scancode = c.place, .sym = c.key, .mod = static_cast<uint16_t>(c.held)};
            std::strcpy(text.text.text, c.any);
            _input.Add(key);
            _input.Add(text);
            NextFrame();
            EXPECT_EQ(_devices.typed, latin ? c.latin : c.any) << c.typed;
        }
    }
}

TEST_F(SdlInputTest, AWordThatAnInputMethodHoldsBackIsThereAtOnce) {
    // Otherwise Fill would forget the unfinished word at each frame, and nothing would be taken
    // back.
    _devices.wantsText = true;
    std::string field = "my ";
    // Plays one event to a field and returns what it holds afterwards.
    const auto play = [&](uint32_t type, const char* text) {
        SDL_Event event{.text = {.type = type}};
        std::strcpy(type == SDL_TEXTINPUT ? event.text.text : event.edit.text, text);
        _input.Add(event);
        // A change may need two frames: the text that replaces a letter waits until the backspace
        // before it has been seen. Within a frame the text is applied before the keys, as a field
        // does.
        while (_input.HasMore()) {
            NextFrame();
            field += _devices.typed;
            for (const Devices::Key& key : _devices.keys) {
                EXPECT_EQ(key.code, SDLK_BACKSPACE);
                // Takes off one code point; one byte would leave half of "ô".
                field = ToUtf8(ToCodePoints(field).substr(0, ToCodePoints(field).size() - 1));
            }
        }
        return field;
    };
    // The word grows, has its vowel replaced twice and once turned back, and grows again. After
    // each step the field has to show the whole word, with "my " untouched.
    for (const char* word : {"r", "ro", "rô", "rồ", "rô", "rôm"}) {
        EXPECT_EQ(play(SDL_TEXTEDITING, word), std::string("my ") + word);
    }
    EXPECT_EQ(play(SDL_TEXTINPUT, "rôm "), "my rôm ");
    // The word is done, so an empty edit must not take it back. The "1" after it then goes the
    // plain way, with nothing to compare it to.
    EXPECT_EQ(play(SDL_TEXTEDITING, ""), "my rôm ");
    EXPECT_EQ(play(SDL_TEXTINPUT, "1"), "my rôm 1");
}

// One and a half notches down give -1.5 * 120 = -180.
TEST_F(SdlInputTest, APenIsNoMouseAndAWheelCounts120ANotch) {
    SDL_Event wheel{};
    wheel.type = SDL_MOUSEWHEEL;
    wheel.wheel.preciseY = -1.5f;
    _input.Add(wheel);
    NextFrame();
    EXPECT_EQ(_devices.mouse.scroll, -180);
    // While a pen is in range the press is dropped, not kept for later, so a click made by the
    // pen's pointer can't come up once the pen has gone. The scrolling is back at 0 because a new
    // frame has begun.
    _devices.pen.inRange = true;
    _input.Add(Mouse(SDL_MOUSEBUTTONDOWN, 20, 10));
    NextFrame();
    EXPECT_FALSE(_devices.mouse.left);
    EXPECT_EQ(_devices.mouse.scroll, 0);
}

}  // namespace
}  // namespace quenrel
