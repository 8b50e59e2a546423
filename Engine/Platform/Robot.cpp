#include "Engine/Platform/Robot.h"

#include <fmt/format.h>

#include <cstdio>
#include <ctime>
#include <optional>
#include <sstream>

#include "Engine/Base/Text.h"
#include "Engine/Base/Time.h"
#include "Engine/Graphics/Bitmap.h"
#include "Engine/Platform/RobotSight.h"
#include "Engine/Platform/System.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Pointer.h"
#include "Engine/UI/Widgets.h"

namespace quenrel {

namespace {

constexpr double kTapSeconds = 0.05;
constexpr auto Number = RobotScript::Number;

std::vector<Vec2> Pixels(const Robot::Words& words) {
    std::vector<Vec2> pixels;
    for (size_t i = 1; i < words.size(); ++i) pixels.push_back(RobotScript::Pixel(words[i]));
    if (pixels.empty()) throw RobotError("no places given");
    return pixels;
}

void Resize(const std::string& size) {
    int width = 0, height = 0;
    if (std::sscanf(size.c_str(), "%dx%d", &width, &height) != 2 || width < 1 || height < 1) {
        throw RobotError("'" + size + "' is not a size like 960x1050");
    }
    Screen::Set(width, height, {0, 0, static_cast<float>(width), static_cast<float>(height)});
}

Devices::Key KeyNamed(const std::string& name) {
    for (const auto& [known, code] : {std::pair{"enter", 13}, {"backspace", 8}, {"escape", 27}}) {
        if (name == known) return {code, false, false};
    }
    throw RobotError("key enter | backspace | escape");
}

std::optional<Vec2> TapPlace(const Node& node) {
    const Rectangle* rectangle = node.Get<Rectangle>();
    if (!rectangle) return std::nullopt;
    const Vec2 middle = rectangle->WorldRect().Center();
    if (!Pointer::Reaches(middle, node)) return std::nullopt;
    return middle;
}

bool TakesTaps(const Node& node) { return !node.Get<Rectangle>() || TapPlace(node); }

// A label, a bar or an open frame never takes a tap: it is enough that it is seen.
bool TakesTapsOrIsSeen(const Node& node) {
    if (TakesTaps(node)) return true;
    const Selectable* control = node.Get<Selectable>();
    const Group::Sum groups = Group::Above(&node);
    if ((control && control->CatchesPointer()) || groups.alpha <= 0 || !groups.interactable) return false;
    const Vec2 middle = node.Get<Rectangle>()->WorldRect().Center();
    const ScrollView* list = node.GetAbove<ScrollView>();
    if (list && list->Viewport() && !list->Viewport()->WorldRect().Contains(middle)) return false;
    std::vector<Node*> hits;
    Pointer::HitTest(middle, hits);
    const bool wouldCatch = std::ranges::any_of(hits, [&](const Node* hit) { return hit->IsBelow(node); });
    return !wouldCatch && middle.x >= 0 && middle.y >= 0 && middle.x < Screen::Width() && middle.y < Screen::Height();
}

bool IsDisabled(const Node& node) {
    const Selectable* control = node.Get<Selectable>();
    return control && !control->IsInteractable();
}

// Moves the list around the node so that the node comes into view; without a node, moves every list on by a part of
// its height, from the top to the bottom and again, since lists make their tiles only where they are seen.
void ScrollTowards(const Node* node) {
    if (node) {
        if (ScrollView* list = node->GetAbove<ScrollView>()) list->Reveal(*node->Get<Rectangle>());
        return;
    }
    for (ScrollView* list : World::Current().FindAll<ScrollView>(false)) {
        if (!list->vertical || !list->Viewport() || !list->Content()) continue;
        const float view = list->Viewport()->WorldRect().height;
        const float hidden = list->Content()->WorldRect().height - view;
        if (hidden <= 0) continue;
        const float position = list->VerticalPosition();
        list->SetVerticalPosition(position <= 0.001f ? 1 : std::max(0.0f, position - 0.6f * view / hidden));
    }
}

Node& Await(Robot& robot, const std::string& name, double seconds, bool (*isReady)(const Node&)) {
    const double start = Time::Now();
    double nextScroll = start + 0.5;
    for (;;) {
        Node* node = RobotSight::Find(name);
        if (node && isReady(*node)) return *node;
        if (Time::Now() - start >= seconds) {
            throw RobotError(node ? "'" + name + "' is there but can't be tapped" : "there is no '" + name + "'");
        }
        if (Time::Now() >= nextScroll) {
            ScrollTowards(node);
            nextScroll = Time::Now() + 0.25;
        }
        robot.Step();
    }
}

std::string LinkIn(const std::string& text) {
    std::istringstream words(text);
    for (std::string word; words >> word;) {
        if (word.find("://") != word.npos) return word;
    }
    return {};
}

}  // namespace

const char* const Robot::Help =
    R"(  wait NAME [SECONDS]        until a visible node of that name is there and, if it takes taps, would take one
  tap NAME                   a finger on its middle, once it is enabled or after 10 s; also: hold NAME SECONDS
  stroke X,Y X,Y ...         a finger across the screen; also: pen X,Y ... and mouse X,Y ...
  type NAME "..."            into a field, in place of what it holds; also: paste NAME
  key enter | backspace | escape
  clipboard "..."            as if another program had copied it
  choose NAME "option"       from a dropdown
  expect NAME visible | hidden | enabled | disabled | text "..." | contains "..." | value N
  expect clipboard [contains] "..."
  expect X,Y color 232B7A    every expect has a second to come true, or ends with: within SECONDS
  remember WORD text NAME    or: remember WORD clipboard | link (the one in the clipboard's text).
                             $WORD stands for it in every later line
  shot FILE                  the finished picture as a PNG
  focus lost | gained
  pause, resume              the window is minimised, and comes back
  resize 960x1050            the window gets this size
  link URL                   a link reaches the game
  sleep SECONDS
  quit
A NAME may be Row[text]/NAME: that name in the row that shows this text. Pixels count from the bottom left.
)";

Robot::Robot(FrameLoop& loop) : _loop(loop) { _loop.paintEvery = 10; }

void Robot::WriteFrameTimes(const Path& file) {
    _loop.paintEvery = 1;
    _frameTimes.open(file);
    if (!_frameTimes) throw RobotError("can't write " + file.string());
}

void Robot::Step() {
    if (beforeStep) beforeStep();
    if (!_frameTimes.is_open()) {
        _loop.Step(FrameSeconds);
        return;
    }
    const std::clock_t start = std::clock();
    _loop.Step(FrameSeconds);
    _frameTimes << 1000.0 * static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC << '\n';
}

void Robot::Sleep(double seconds) {
    for (const double end = Time::Now() + seconds; Time::Now() < end - 1e-6;) Step();
}

Node& Robot::WaitFor(const std::string& name, double seconds) { return Await(*this, name, seconds, TakesTaps); }

// Where to tap it, once it doesn't move any more: nobody hits a tile that is just coming in.
Vec2 Robot::PlaceAtRest(const std::string& name) {
    // A button that waits for the server gets its time. One that stays disabled is tapped all the same.
    for (const double end = Time::Now() + 10; IsDisabled(WaitFor(name)) && Time::Now() < end;) Step();
    std::optional<Vec2> before;
    for (const double end = Time::Now() + 2;; Step()) {
        const std::optional<Vec2> place = TapPlace(WaitFor(name));
        if (!place) throw RobotError("'" + name + "' has no place on the screen");
        if (place == before || Time::Now() >= end) return *place;
        before = place;
    }
}

void Robot::Touch(Tool tool, Vec2 pixel, bool down) {
    Devices& devices = Devices::Current();
    const bool began = down && !_isDown, ended = !down && _isDown;
    const Vec2 way = began ? Vec2{} : pixel - _at;
    _isDown = down;
    _at = pixel;
    devices.touches.clear();
    devices.pen = {};
    devices.mouse = {};
    switch (tool) {
        case Tool::Finger:
            if (down || ended) {
                const TouchPhase phase = began ? TouchPhase::Began : ended ? TouchPhase::Ended : TouchPhase::Moved;
                devices.touches.push_back({1, phase, pixel, way});
            }
            break;
        case Tool::Pen:
            devices.pen = {true, true, down, began, ended, pixel};
            break;
        case Tool::Mouse:
            devices.mouse.present = true;
            devices.mouse.position = pixel;
            devices.mouse.left = down;
            devices.mouse.leftPressed = began;
            devices.mouse.leftReleased = ended;
            break;
    }
    Step();
    if (ended) {
        devices.touches.clear();
        devices.pen.released = false;
        devices.mouse.leftReleased = false;
    }
}

void Robot::Press(Vec2 pixel, double seconds) {
    Touch(Tool::Finger, pixel, true);
    for (const double end = Time::Now() + seconds; Time::Now() < end - 1e-6;) Touch(Tool::Finger, pixel, true);
    Touch(Tool::Finger, pixel, false);
}

void Robot::Draw(Tool tool, const std::vector<Vec2>& pixels, float pixelsPerSecond) {
    const float stride = pixelsPerSecond * static_cast<float>(FrameSeconds);
    Vec2 at = pixels.front();
    // A finger rests for a moment before it moves, as fingers do: that is how the game tells a stroke from a brush.
    for (int i = 0; i < 4; ++i) Touch(tool, at, true);
    float left = stride;  // on the way until the next frame
    for (size_t i = 1; i < pixels.size(); ++i) {
        for (float way; (way = Distance(at, pixels[i])) > left; left = stride) {
            at += (pixels[i] - at) * (left / way);
            Touch(tool, at, true);
        }
        left -= Distance(at, pixels[i]);
        at = pixels[i];
    }
    Touch(tool, at, true);
    Touch(tool, at, false);
}

// Puts the caret into the field, with all that it holds selected.
void Robot::SelectField(const std::string& name) {
    Press(PlaceAtRest(name), kTapSeconds);
    const InputField* field = WaitFor(name).GetBelow<InputField>(false);
    if (!field || !field->IsFocused()) throw RobotError("'" + name + "' takes no text");
    Keyboard("", {{'a', true, false}});
}

void Robot::Keyboard(std::string typed, std::vector<Devices::Key> keys) {
    Devices& devices = Devices::Current();
    devices.typed = std::move(typed);
    devices.keys = std::move(keys);
    Step();
    devices.typed.clear();
    devices.keys.clear();
}

void Robot::Type(const std::string& name, std::string_view text) {
    SelectField(name);
    if (text.empty()) Keyboard("", {KeyNamed("backspace")});
    for (const char32_t letter : ToCodePoints(text)) Keyboard(ToUtf8({&letter, 1}));
}

void Robot::Choose(const std::string& name, const std::string& option) {
    Press(PlaceAtRest(name), kTapSeconds);
    Step();  // the list is laid out
    Node* list = RobotSight::Find(name);
    const Node* label = list ? RobotSight::FindText(*list, option) : nullptr;
    const Button* row = label ? label->GetAbove<Button>() : nullptr;
    if (row) ScrollTowards(&row->GetNode());
    std::optional<Vec2> place;  // where the list opens under the finger, it takes no tap at once
    for (const double end = Time::Now() + 1; row && !place && Time::Now() < end;) {
        Step();
        place = TapPlace(row->GetNode());
    }
    if (!place) throw RobotError("'" + name + "' doesn't offer \"" + option + "\"");
    Press(*place, kTapSeconds);
}

void Robot::Remember(const Words& words) {
    const bool isLink = words.size() == 3 && words[2] == "link";
    const bool isClipboard = isLink || (words.size() == 3 && words[2] == "clipboard");
    if (!isClipboard && (words.size() != 4 || words[2] != "text"))
        throw RobotError("remember WORD text NAME | clipboard | link");
    for (const double end = Time::Now() + 10; Time::Now() < end; Step()) {
        const Node* node = isClipboard ? nullptr : RobotSight::Find(words[3]);
        const std::string text = isLink        ? LinkIn(Clipboard::GetText())
                                 : isClipboard ? Clipboard::GetText()
                                 : node        ? RobotSight::TextOf(*node).value_or("")
                                               : "";
        if (text.empty()) continue;
        memory[words[1]] = text;
        return;
    }
    throw RobotError("there is no text to remember");
}

void Robot::Run(const Words& words) {
    const std::string& command = words[0];
    auto need = [&](size_t count) {
        if (words.size() <= count) throw RobotError("'" + command + "' needs more words");
    };
    if (const auto own = _commands.find(command); own != _commands.end()) {
        own->second(words);
    } else if (command == "wait") {
        need(1);
        Await(*this, words[1], words.size() > 2 ? Number(words[2]) : 10, TakesTapsOrIsSeen);
    } else if (command == "tap" || command == "hold") {
        need(command == "tap" ? 1 : 2);
        Press(PlaceAtRest(words[1]), command == "tap" ? kTapSeconds : Number(words[2]));
    } else if (command == "stroke") {
        Draw(Tool::Finger, Pixels(words));
    } else if (command == "pen") {
        Draw(Tool::Pen, Pixels(words));
    } else if (command == "mouse") {
        Draw(Tool::Mouse, Pixels(words));
    } else if (command == "expect") {
        Expect(words);
    } else if (command == "remember") {
        Remember(words);
    } else if (command == "type") {
        need(2);
        Type(words[1], words[2]);
    } else if (command == "paste") {
        need(1);
        SelectField(words[1]);
        Keyboard(Clipboard::GetLine());
    } else if (command == "key") {
        need(1);
        Keyboard("", {KeyNamed(words[1])});
    } else if (command == "clipboard") {
        need(1);
        Clipboard::SetText(words[1]);
    } else if (command == "choose") {
        need(2);
        Choose(words[1], words[2]);
    } else if (command == "pause" || command == "resume") {
        _loop.SetPaused(command == "pause");
        Step();
    } else if (command == "shot") {
        need(1);
        // Pictures are made when they are first seen, so the first painting after a while may still miss some.
        const int paintEvery = std::exchange(_loop.paintEvery, 1);
        for (int i = 0; i < 3; ++i) Step();
        _loop.paintEvery = paintEvery;
        Files::WriteAtomically(shotFolder / words[1], EncodePng(FrameLoop::ReadPicture()));
    } else if (command == "focus") {
        need(1);
        if (words[1] != "lost" && words[1] != "gained") throw RobotError("focus lost | gained");
        _loop.SetFocus(words[1] == "gained");
        Step();
    } else if (command == "resize") {
        need(1);
        Resize(words[1]);
        Step();
    } else if (command == "link") {
        need(1);
        Links::Opened().Raise(words[1]);
        Step();
    } else if (command == "sleep") {
        need(1);
        Sleep(Number(words[1]));
    } else {
        throw RobotError("unknown command '" + command + "'");
    }
}

void Robot::Play(std::string_view script) {
    RobotScript::Play(script, memory, [this](const Words& words) { Run(words); });
}

}  // namespace quenrel
