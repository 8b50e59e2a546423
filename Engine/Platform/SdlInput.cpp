/*
 * Queues SDL's events and deals them out to frames so that none hides another. Add puts each event
 * in line with its time, and turns the unfinished words of an input method into plain text and
 * backspaces. Fill starts a frame by clearing what lasts for one frame only, then takes events
 * from the front until one doesn't fit. That one stays in front and holds up all behind it, which
 * keeps the order between fingers, mouse and keys.
 */
#include "Engine/Platform/SdlInput.h"

#include "Engine/Base/Text.h"
#include "Engine/Base/Time.h"
#include "Engine/Graphics/Camera.h"
#include "Engine/Platform/System.h"

namespace quenrel {

namespace {

// An ended touch has been seen for one frame and goes now; the others rest until an event moves
// them. Of the mouse, the position and the held buttons stay, while presses, releases and
// scrolling count for one frame.
void BeginFrame(Devices& devices) {
    std::erase_if(devices.touches, [](const Touch& touch) { return touch.phase == TouchPhase::Ended; });
    for (Touch& touch : devices.touches) {
        touch.phase = TouchPhase::Stationary;
        touch.way.clear();
        touch.late = 0;
    }
    MouseState& mouse = devices.mouse;
    mouse.leftPressed = mouse.leftReleased = mouse.middlePressed = mouse.middleReleased = false;
    mouse.scroll = 0;
    mouse.way.clear();
    devices.typed.clear();
    devices.keys.clear();
    devices.copy = Clipboard::SetText;
}

// These answer whether the frame could take the event in.

bool TakeFinger(const SDL_TouchFingerEvent& finger, double late, std::vector<Touch>& touches) {
    // SDL counts from 0 to 1 and from the top, we in pixels from the bottom: y = 0.2 on a height
    // of 500 gives 400.
    const Vec2 position = Vec2{finger.x, 1 - finger.y} * Screen::Size();
    const auto id = static_cast<int>(finger.fingerId);
    const auto touch = std::ranges::find(touches, id, &Touch::id);
    if (finger.type == SDL_FINGERDOWN) {
        if (touch != touches.end()) return false;  // its last stroke still has to be seen to end
        touches.push_back({id, TouchPhase::Began, position, {}, late});
        return true;
    }
    // Of a finger that isn't known to be down. It is dropped but reported as taken, or it would
    // block the queue for good.
    if (touch == touches.end()) return true;
    const bool moves = finger.type == SDL_FINGERMOTION;
    // Several moves fit into one frame. A move after Began, or an end after Began or Moved, has to
    // wait, or the earlier phase would never be seen.
    if (touch->phase != TouchPhase::Stationary && !(moves && touch->phase == TouchPhase::Moved)) return false;
    // The way holds the places left behind, position the newest: from 100 by 200 to 300, the way
    // is {100, 200}.
    touch->way.push_back(std::exchange(touch->position, position));
    touch->phase = moves ? TouchPhase::Moved : TouchPhase::Ended;
    touch->late = late;
    return true;
}

bool TakeMouse(const SDL_Event& event, MouseState& mouse, float pixelsPerPoint) {
    // After a press or release the frame takes nothing more of the mouse, not even a move, so the
    // position stays where the click was. Moves before the click still fit in.
    if (mouse.leftPressed || mouse.leftReleased || mouse.middlePressed || mouse.middleReleased) return false;
    const auto moveTo = [&](int x, int y) {
        mouse.way.push_back(mouse.position);
        // With two pixels a point and a height of 500, the point (20, 10) becomes the pixel (40,
        // 480).
        mouse.position = {static_cast<float>(x) * pixelsPerPoint,
                          static_cast<float>(Screen::Height()) - static_cast<float>(y) * pixelsPerPoint};
    };
    mouse.present = true;
    if (event.type == SDL_MOUSEMOTION) {
        moveTo(event.motion.x, event.motion.y);
    } else if (event.type == SDL_MOUSEWHEEL) {
        const float notches = event.wheel.preciseY;
        // A notch counts 120, parts of it accordingly. A flipped wheel reports the opposite sign,
        // which is turned back here.
        mouse.scroll += 120 * (event.wheel.direction == SDL_MOUSEWHEEL_FLIPPED ? -notches : notches);
    } else {
        moveTo(event.button.x, event.button.y);
        const bool down = event.type == SDL_MOUSEBUTTONDOWN;
        if (event.button.button == SDL_BUTTON_LEFT) {
            mouse.left = down;
            (down ? mouse.leftPressed : mouse.leftReleased) = true;
            // The way to the button is no part of the stroke that begins with the press.
            if (down) mouse.way.clear();
        } else if (event.button.button == SDL_BUTTON_MIDDLE) {
            mouse.middle = down;
            (down ? mouse.middlePressed : mouse.middleReleased) = true;
        }
    }
    return true;
}

// A field takes a frame's text before its keys, so text that follows a key such as Backspace waits.
bool TakeText(const std::string& text, Devices& devices) {
    // Keys that write a plain character don't hold text up, as each letter typed comes as a key
    // and a text; otherwise fast typing would get one letter a frame.
    const auto isNoLetter = [](const Devices::Key& key) { return key.control || key.code < ' ' || key.code > '~'; };
    if (std::ranges::any_of(devices.keys, isNoLetter)) return false;
    devices.typed += text;
    return true;
}

// A keyboard of another script has Latin letters, and so its shortcuts, where other keyboards have them.
int LatinOf(const SDL_Keysym& key) {
    const auto isAscii = [](SDL_Keycode code) { return code > 0 && code < 128; };
    // The key's own code counts only if the layout has a Latin character on the A key too. A Greek
    // layout may give ';' for Q, which is ASCII but not the letter meant.
    if (isAscii(key.sym) && isAscii(SDL_GetKeyFromScancode(SDL_SCANCODE_A))) return key.sym;
    // SDL numbers these places in a row: the key at V gives 'v' whatever is written on it. The
    // digits run from 1 to 9, and 0 comes after them, hence the line of its own. Other keys, such
    // as Enter, keep their code.
    if (key.scancode >= SDL_SCANCODE_A && key.scancode <= SDL_SCANCODE_Z) return 'a' + key.scancode - SDL_SCANCODE_A;
    if (key.scancode >= SDL_SCANCODE_1 && key.scancode <= SDL_SCANCODE_9) return '1' + key.scancode - SDL_SCANCODE_1;
    return key.scancode == SDL_SCANCODE_0 ? '0' : key.sym;
}

// The letter or digit that a key writes on a Latin keyboard; 0 where it writes none.
char LatinTextOf(const SDL_Keysym& key) {
    const int code = LatinOf(key);
    const bool shift = key.mod & KMOD_SHIFT, caps = key.mod & KMOD_CAPS;
    // AltGr writes signs, such as @ on a German keyboard, so such a key has no letter here. Codes
    // above 127 go first, because isalnum is defined just for the range of a char.
    if (code > 127 || !std::isalnum(code) || key.mod & (KMOD_RALT | KMOD_MODE)) return 0;
    // Shift with a digit writes a sign, and which one depends on the layout.
    if (std::isdigit(code)) return shift ? 0 : static_cast<char>(code);
    // Shift and Caps Lock together cancel each other out.
    return static_cast<char>(shift != caps ? std::toupper(code) : code);
}

// Judges by the first character. Latin letters with accents, up to U+024F, are no other script, so
// a French é stays as typed. An ASCII sign counts as other, which matters only where LatinTextOf
// has found a letter for the key.
bool IsOfOtherScript(std::string_view text) {
    constexpr char32_t kLastLatin = 0x24F;
    const char32_t first = NextCodePoint(text);
    // Greek, Hebrew and Thai have signs on some of these keys.
    return first > kLastLatin || (first < 128 && !IsLetterOrNumber(first));
}

bool TakeKey(const SDL_Keysym& key, Devices& devices) {
    const bool control = key.mod & KMOD_CTRL, shift = key.mod & KMOD_SHIFT;
    const int code = LatinOf(key);
    // Pasting becomes text and not a key, so it follows the rule of TakeText and may have to wait
    // for the next frame.
    if ((control && code == SDLK_v) || (shift && code == SDLK_INSERT)) return TakeText(Clipboard::GetLine(), devices);
    devices.keys.push_back({code, control, shift});
    return true;
}

bool Take(const SDL_Event& event, double late, char latin, Devices& devices, float pixelsPerPoint) {
    switch (event.type) {
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP:
            return TakeFinger(event.tfinger, late, devices.touches);
        case SDL_MOUSEMOTION:
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
        case SDL_MOUSEWHEEL:
            // A pen moves the pointer too.
            return devices.pen.inRange || TakeMouse(event, devices.mouse, pixelsPerPoint);
        case SDL_TEXTINPUT:
            // Swapped only if the field asks for Latin, the key has a Latin letter and the text is
            // of another script. All of the event's text gives way to the one letter: an Arabic
            // key that writes two letters still gives one "b".
            if (devices.wantsLatin && latin && IsOfOtherScript(event.text.text)) return TakeText({latin}, devices);
            return TakeText(event.text.text, devices);
        case SDL_KEYDOWN:
            return TakeKey(event.key.keysym, devices);
        default:
            return true;
    }
}

}  // namespace

// Pumps once and then empties SDL's queue, oldest first, handing each event over after it has been
// removed.
void TakeSdlEvents(const std::function<void(const SDL_Event&)>& take) {
    SDL_PumpEvents();
    for (SDL_Event event; SDL_PeepEvents(&event, 1, SDL_GETEVENT, SDL_FIRSTEVENT, SDL_LASTEVENT) > 0;) take(event);
}

void SdlInput::Add(const SDL_Event& event) {
    if (event.type == SDL_KEYDOWN || event.type == SDL_KEYUP) {
        const int held = event.key.keysym.mod;
        // Control together with Alt is no shortcut, as some layouts write signs with the two.
        // Letting a key go ends the shortcut as well, so text that comes later isn't swallowed.
        _isShortcut = event.type == SDL_KEYDOWN && (held & KMOD_CTRL) && !(held & KMOD_ALT);
        if (event.type == SDL_KEYDOWN) _latin = LatinTextOf(event.key.keysym);
    }
    const bool isText = event.type == SDL_TEXTINPUT;
    if (isText && _isShortcut) return;  // with a letter that isn't Latin, it comes as text too
    if (event.type == SDL_TEXTEDITING) {
        // An unfinished word isn't queued as such; Compose queues the difference from the last
        // state.
        Compose(event.edit.text);
    } else if (isText && !_composed.empty()) {
        // The finished text replaces what is already typed of the word: after "rôm", "rôm " adds
        // just the space. Then the word is forgotten, so the next one doesn't take it back.
        Compose(event.text.text);
        _composed.clear();
    } else {
        // The time tells Fill how late the event is. The letter goes with the first text after its
        // key and is then cleared, so a second text isn't swapped for the same letter.
        _waiting.push_back({event, Time::UnscaledNow(), isText ? std::exchange(_latin, 0) : char(0)});
    }
}

// An input method holds a word back until it is done. What it has so far is typed all the same, and taken back where it
// changes.
void SdlInput::Compose(std::string_view word) {
    const auto add = [this](const SDL_Event& event) { _waiting.push_back({event, Time::UnscaledNow(), 0}); };
    const std::u32string before = ToCodePoints(_composed), now = ToCodePoints(word);
    // Keeps the common beginning: from "rô" to "rồ" takes one backspace and then "ồ". Compared by
    // code points, not bytes, as each backspace is meant to take one character.
    const auto [gone, added] = std::ranges::mismatch(before, now);
    for (auto letter = gone; letter != before.end(); ++letter) {
        add({.key = {.type = SDL_KEYDOWN, .keysym = {.sym = SDLK_BACKSPACE}}});
    }
    if (added != now.end()) {
        SDL_Event text{.text = {.type = SDL_TEXTINPUT}};
        // At most one byte less than the field holds; the rest was set to zero and ends the
        // string.
        ToUtf8({added, now.end()}).copy(text.text.text, sizeof text.text.text - 1);
        add(text);
    }
    _composed = word;
}

void SdlInput::Fill(Devices& devices, float pixelsPerPoint) {
    BeginFrame(devices);
    // Once no field wants text, the word is forgotten. Otherwise its next change would send
    // backspaces to a field that never had it.
    if (!devices.wantsText) _composed.clear();
    const auto takeNext = [&] {
        const auto& [event, since, latin] = _waiting.front();
        // Works on the front event without removing it; it is popped after Take has said yes. The
        // lateness is reckoned anew at each try, so it includes the frames an event had to wait.
        return Take(event, Time::UnscaledNow() - since, latin, devices, pixelsPerPoint);
    };
    while (!_waiting.empty() && takeNext()) _waiting.pop_front();
}

}  // namespace quenrel
