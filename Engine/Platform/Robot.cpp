#include "Engine/Platform/Robot.h"

#include <ctime>
#include <optional>

#include "Engine/Base/Text.h"
#include "Engine/Base/Time.h"
#include "Engine/Platform/RobotSight.h"
#include "Engine/Platform/System.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Pointer.h"
#include "Engine/UI/Widgets.h"

namespace quenrel {

namespace {

// What a window's frames last, in milliseconds. Most wait for their beat; one that input has woken is short, and the
// next one sees that input almost at once. Now and then the machine is busy.
constexpr double kWindowFrames[] = {16.7, 16.7, 7.9,  0.04, 16.7, 16.8, 16.6, 3.1,  0.04, 33.4, 16.7, 12.2, 0.06,
                                    16.7, 21.5, 0.04, 16.7, 16.7, 100,  0.3,  16.7, 14.8, 0.04, 16.7, 0.9,  0.04};

constexpr double kReportsASecond = 240;  // from a touch screen, however many frames are drawn meanwhile

// The places along the way that are so many pixels apart, and its end.
Way PlacesAlong(const Way& way, float stride) {
    Way places;
    Vec2 at = way.front();
    float left = stride;
    for (const Vec2 corner : way) {
        for (float straight; (straight = Distance(at, corner)) > left; left = stride) {
            at += (corner - at) * (left / straight);
            places.push_back(at);
        }
        left -= Distance(at, corner);
        at = corner;
    }
    places.push_back(at);
    return places;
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

}  // namespace

Robot::Robot(FrameLoop& loop) : _loop(loop) { _loop.paintEvery = 10; }

void Robot::WriteFrameTimes(const Path& file) {
    _loop.paintEvery = 1;
    _frameTimes.open(file);
    if (!_frameTimes) throw RobotError("can't write " + file.string());
}

void Robot::SetFrameRate(const std::string& rate) {
    _frameSeconds.clear();
    if (rate == "uneven") {
        for (const double milliseconds : kWindowFrames) _frameSeconds.push_back(milliseconds / 1000);
        return;
    }
    const double perSecond = RobotScript::Number(rate);
    if (perSecond < 10 || perSecond > 240) throw RobotError("from 10 to 240 frames a second, or uneven");
    _frameSeconds.push_back(1 / perSecond);
}

void Robot::Step() {
    if (beforeStep) beforeStep();
    const double seconds = NextFrameSeconds();
    ++_frame;
    if (!_frameTimes.is_open()) {
        _loop.Step(seconds);
        return;
    }
    const std::clock_t start = std::clock();
    _loop.Step(seconds);
    _frameTimes << 1000.0 * static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC << '\n';
}

void Robot::Sleep(double seconds) {
    for (const double end = Time::Now() + seconds; Time::Now() < end - 1e-6;) Step();
}

Node& Robot::WaitFor(const std::string& name, double seconds) { return Await(*this, name, seconds, TakesTaps); }
void Robot::WaitToSee(const std::string& name, double seconds) { Await(*this, name, seconds, TakesTapsOrIsSeen); }

// Where to tap it, once it doesn't move any more: nobody hits a tile that is just coming in.
Vec2 Robot::PlaceAtRest(const std::string& name) {
    // A button that waits for the server gets its time. One that stays disabled is tapped all the same.
    for (const double end = Time::Now() + 10; IsDisabled(WaitFor(name)) && Time::Now() < end;) Step();
    std::optional<Vec2> before;
    double since = Time::Now();
    for (const double end = since + 2;; Step()) {
        const std::optional<Vec2> place = TapPlace(WaitFor(name));
        if (!place) throw RobotError("'" + name + "' has no place on the screen");
        if (place != before) since = Time::Now();
        if (Time::Now() >= std::min(end, since + FrameSeconds - kTimeSlack)) return *place;
        before = place;
    }
}

// For one frame. The places are those that were reported since the last one.
void Robot::Touch(Tool tool, const Way& places, bool down) {
    Devices& devices = Devices::Current();
    const bool began = down && !_isDown, ended = !down && _isDown;
    _isDown = down;
    Way way;
    if (!places.empty()) {
        if (!began) way = {_at};
        _at = places.back();
        way.insert(way.end(), places.begin(), places.end() - 1);
    }
    devices.touches.clear();
    devices.pen = {};
    devices.mouse = {};
    switch (tool) {
        case Tool::Finger:
            if (down || ended) {
                const TouchPhase phase = began         ? TouchPhase::Began
                                         : ended       ? TouchPhase::Ended
                                         : way.empty() ? TouchPhase::Stationary
                                                       : TouchPhase::Moved;
                devices.touches.push_back({1, phase, _at, way});
            }
            break;
        case Tool::Pen:
            devices.pen = {true, true, down, began, ended, _at, way};
            break;
        case Tool::Mouse:
            devices.mouse.present = true;
            devices.mouse.position = _at;
            devices.mouse.left = down;
            devices.mouse.leftPressed = began;
            devices.mouse.leftReleased = ended;
            devices.mouse.way = way;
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
    Touch(Tool::Finger, {pixel}, true);
    for (const double end = Time::Now() + seconds; Time::Now() < end - 1e-6;) Touch(Tool::Finger, {}, true);
    Touch(Tool::Finger, {pixel}, false);
}

void Robot::Tap(const std::string& name, double seconds) { Press(PlaceAtRest(name), seconds); }

void Robot::Draw(Tool tool, const std::vector<Vec2>& pixels, float pixelsPerSecond) {
    Touch(tool, {pixels.front()}, true);
    // A finger rests for a moment before it moves, as fingers do: that is how the game tells a stroke from a brush.
    double nextReport = Time::Now() + 4 * FrameSeconds;
    const Way way = PlacesAlong(pixels, pixelsPerSecond / kReportsASecond);
    for (auto at = way.begin(); at != way.end();) {
        Way places;
        const double nextFrame = Time::Now() + NextFrameSeconds() + kTimeSlack;
        for (; at != way.end() && nextReport <= nextFrame; nextReport += 1 / kReportsASecond) places.push_back(*at++);
        Touch(tool, places, true);
    }
    Touch(tool, {way.back()}, false);
}

// Puts the caret into the field, with all that it holds selected.
void Robot::SelectField(const std::string& name) {
    Tap(name);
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

void Robot::Paste(const std::string& name) {
    SelectField(name);
    Keyboard(Clipboard::GetLine());
}

void Robot::PressKey(const std::string& name) { Keyboard("", {KeyNamed(name)}); }

void Robot::Choose(const std::string& name, const std::string& option) {
    Tap(name);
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

void Robot::Play(std::string_view script) {
    RobotScript::Play(script, memory, [this](const Words& words) { Run(words); });
}

}  // namespace quenrel
