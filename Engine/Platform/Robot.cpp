#include "Engine/Platform/Robot.h"

#include <fmt/format.h>

#include <cstdio>
#include <ctime>
#include <optional>

#include "Engine/Base/Text.h"
#include "Engine/Base/Time.h"
#include "Engine/Graphics/Bitmap.h"
#include "Engine/Platform/System.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Pointer.h"
#include "Engine/UI/Widgets.h"

namespace quenrel {

namespace {

constexpr double kFrame = 1.0 / 60;

// Words are parted by blanks; "..." holds them together, with \n and \" inside.
Robot::Words Split(std::string_view line) {
    Robot::Words words;
    bool inWord = false, quoted = false;
    for (size_t i = 0; i < line.size(); ++i) {
        const char c = line[i];
        if (!quoted && (c == ' ' || c == '\t' || c == '\r')) {
            inWord = false;
            continue;
        }
        if (!quoted && !inWord && c == '#') break;
        if (!inWord) words.emplace_back();
        inWord = true;
        if (c == '"') {
            quoted = !quoted;
        } else if (quoted && c == '\\' && i + 1 < line.size()) {
            const char next = line[++i];
            words.back() += next == 'n' ? '\n' : next;
        } else {
            words.back() += c;
        }
    }
    return words;
}

double Number(const std::string& word) {
    size_t end = 0;
    double value = 0;
    try {
        value = std::stod(word, &end);
    } catch (const std::exception&) {
    }
    if (end == 0 || end != word.size()) throw RobotError("'" + word + "' is not a number");
    return value;
}

Vec2 Pixel(const std::string& word) {
    const size_t comma = word.find(',');
    if (comma == std::string::npos) throw RobotError("'" + word + "' is not a place like 300,400");
    return {static_cast<float>(Number(word.substr(0, comma))), static_cast<float>(Number(word.substr(comma + 1)))};
}

std::vector<Vec2> Pixels(const Robot::Words& words) {
    std::vector<Vec2> pixels;
    for (size_t i = 1; i < words.size(); ++i) pixels.push_back(Pixel(words[i]));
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

std::string HexOf(Rgba8 color) { return fmt::format("{:02X}{:02X}{:02X}", color.r, color.g, color.b); }

// The youngest of that name that can be seen: a screen that is about to go may still have one.
Node* FindVisible(const std::string& name) {
    Node* found = nullptr;
    std::function<void(Node&)> look = [&](Node& node) {
        if (!node.IsActive()) return;
        if (node.Name() == name && (!found || node.InstanceId() > found->InstanceId())) found = &node;
        for (Node* child : node.Children()) look(*child);
    };
    for (Node* root : World::Current().Roots()) look(*root);
    return found;
}

std::optional<Vec2> TapPlace(const Node& node) {
    const Rectangle* rectangle = node.Get<Rectangle>();
    if (!rectangle) return std::nullopt;
    const Vec2 middle = rectangle->WorldRect().Center();
    if (!Pointer::Reaches(middle, node)) return std::nullopt;
    return middle;
}

// Moves the list around the node so that the node comes into view; without a node, moves every list on by a part of
// its height, from the top to the bottom and again, since lists make their tiles only where they are seen.
void ScrollTowards(const Node* node) {
    if (node) {
        ScrollView* list = node->GetAbove<ScrollView>();
        const Rectangle* place = node->Get<Rectangle>();
        if (!list || !place || !list->Viewport() || !list->Content()) return;
        const Rect view = list->Viewport()->WorldRect(), tile = place->WorldRect();
        const float hidden = list->Content()->WorldRect().height - view.height;
        if (hidden <= 0 || (tile.y >= view.y && tile.y + tile.height <= view.y + view.height)) return;
        list->SetVerticalPosition(Clamp01(list->VerticalPosition() + (tile.Center().y - view.Center().y) / hidden));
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

}  // namespace

Robot::Robot(FrameLoop& loop) : _loop(loop) { _loop.paintEvery = 10; }

void Robot::WriteFrameTimes(const Path& file) {
    _loop.paintEvery = 1;
    _frameTimes.open(file);
    if (!_frameTimes) throw RobotError("can't write " + file.string());
}

void Robot::Step() {
    if (!_frameTimes.is_open()) {
        _loop.Step(kFrame);
        return;
    }
    const std::clock_t start = std::clock();
    _loop.Step(kFrame);
    _frameTimes << 1000.0 * static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC << '\n';
}

void Robot::Sleep(double seconds) {
    for (const double end = Time::Now() + seconds; Time::Now() < end - 1e-6;) Step();
}

Node& Robot::WaitFor(const std::string& name, double seconds) {
    const double start = Time::Now();
    double nextScroll = start + 0.5;
    for (;;) {
        Node* node = FindVisible(name);
        if (node && (!node->Get<Rectangle>() || TapPlace(*node))) return *node;
        if (Time::Now() - start >= seconds) {
            throw RobotError(node ? "'" + name + "' is there but can't be tapped" : "there is no '" + name + "'");
        }
        if (Time::Now() >= nextScroll) {
            ScrollTowards(node);
            nextScroll = Time::Now() + 0.25;
        }
        Step();
    }
}

// Where to tap it, once it doesn't move any more: nobody hits a tile that is just coming in.
Vec2 Robot::PlaceAtRest(const std::string& name) {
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
    const float stride = pixelsPerSecond * static_cast<float>(kFrame);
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

void Robot::Expect(const Words& words) {
    if (words.size() < 3) throw RobotError("expect NAME visible | hidden | text \"...\" | value N");
    const std::string& name = words[1];
    const std::string& what = words[2];
    const std::string wanted = words.size() > 3 ? words[3] : "";
    std::string found;
    auto holds = [&] {
        if (what == "color") {
            const Vec2 place = Pixel(name);
            found = HexOf(FrameLoop::ReadPixel(static_cast<int>(place.x), static_cast<int>(place.y)));
            return found == wanted;
        }
        const Node* node = FindVisible(name);
        if (what == "visible" || what == "hidden") {
            found = node ? "visible" : "hidden";
            return found == what;
        }
        if (!node) {
            found = "not there";
            return false;
        }
        if (what == "text") {
            const Label* label = node->GetBelow<Label>(false);
            // As it is read: without the marks that keep numbers in order between words from right to left.
            const std::string text = label ? ReplaceAll(label->GetText(), "\u200E", "") : "";
            found = label ? "\"" + text + "\"" : "without a text";
            return label && text == wanted;
        }
        if (what == "value") {
            double value;
            if (const Slider* slider = node->GetBelow<Slider>(false)) {
                value = slider->Value();
            } else if (const Toggle* toggle = node->GetBelow<Toggle>(false)) {
                value = toggle->IsOn();
            } else if (const Image* image = node->GetBelow<Image>(false)) {
                value = image->FillAmount();
            } else {
                found = "without a value";
                return false;
            }
            found = std::to_string(value);
            return std::abs(value - Number(wanted)) <= 0.01 * std::max(1.0, std::abs(Number(wanted)));
        }
        throw RobotError("can't expect '" + what + "'");
    };
    for (const double end = Time::Now() + 1; !holds(); Step()) {
        if (Time::Now() >= end) throw RobotError("'" + name + "' is " + found);
    }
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
        WaitFor(words[1], words.size() > 2 ? Number(words[2]) : 10);
    } else if (command == "tap" || command == "hold") {
        need(command == "tap" ? 1 : 2);
        Press(PlaceAtRest(words[1]), command == "tap" ? 0.05 : Number(words[2]));
    } else if (command == "stroke") {
        Draw(Tool::Finger, Pixels(words));
    } else if (command == "pen") {
        Draw(Tool::Pen, Pixels(words));
    } else if (command == "mouse") {
        Draw(Tool::Mouse, Pixels(words));
    } else if (command == "expect") {
        Expect(words);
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
    } else if (command == "quit") {
        _hasQuit = true;
    } else {
        throw RobotError("unknown command '" + command + "'");
    }
}

void Robot::Play(std::string_view script) {
    for (int number = 1; !script.empty() && !_hasQuit; ++number) {
        const std::string_view line = script.substr(0, script.find('\n'));
        script.remove_prefix(std::min(line.size() + 1, script.size()));
        const Words words = Split(line);
        if (words.empty()) continue;
        try {
            Run(words);
        } catch (const std::exception& error) {
            throw RobotError("line " + std::to_string(number) + ": " + std::string(Trim(line)) + "\n  " + error.what());
        }
    }
}

}  // namespace quenrel
