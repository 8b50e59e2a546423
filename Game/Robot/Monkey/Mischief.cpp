/*
 * Makes one random move in the running game and puts into words what it did. Taps, most strokes
 * and the choice of a text field go through Fingers, which writes touches into the current Devices
 * and steps the robot frame by frame. Commands go through Do, which notes them before it runs
 * them. The dice are seeded anew for each move, but tap counts and the window's full size last
 * from move to move, so the same seed can aim elsewhere later in a run.
 */
#include "Game/Robot/Monkey/Mischief.h"

#include <fmt/format.h>

#include "Engine/UI/Canvas.h"
#include "Engine/UI/Devices.h"
#include "Engine/UI/Widgets.h"
#include "Game/Robot/Monkey/Nonsense.h"

namespace quenrel {

namespace {

Vec2 ScreenSize() { return {static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())}; }

}  // namespace

std::string Mischief::Make(uint32_t seed, const std::string& state, Heard heard) {
    _dice = Dice(seed);
    _state = state;
    _heard = std::move(heard);
    _did.clear();
    // Taken once, since Disturb may resize the window later. Its shares are of this size, so that
    // one shrinking does not add to another.
    if (_fullSize == Vec2{}) _fullSize = ScreenSize();

    // In a state ending in "LoopState", 100 throws give 15 strokes and 10 attempts to follow here,
    // then 51 taps, 10 strokes, 6 typings and 8 disturbances. Elsewhere the first 25 are taps too,
    // which makes 76.
    const int luck = _dice.Below(100);
    if (luck < 25 && _state.ends_with("LoopState")) {
        luck < 15 ? Stroke() : Follow();
    } else if (luck < 76) {
        Tap();
    } else if (luck < 86) {
        Stroke();
    } else if (luck < 92) {
        Type();
    } else {
        Disturb();
    }
    // Often into the middle of what the move has begun.
    constexpr double kRests[] = {0, 0, 0.02, 0.05, 0.1, 0.2, 0.3, 0.5, 0.5, 1.5};
    _robot.Sleep(_dice.Of(kRests));
    return _did;
}

// Braces fix the order of the throws, x before y, so a seed gives the same place with any
// compiler.
Vec2 Mischief::Anywhere() { return {_dice.Between(0, ScreenSize().x), _dice.Between(0, ScreenSize().y)}; }

// Of a few that would take a tap, the one that has had the fewest: so it gets into the corners.
Vec2 Mischief::Aim() {
    const std::vector<Target> targets = FindTargets();
    // One aim in ten ignores the targets, and such a tap is neither counted nor named.
    if (targets.empty() || _dice.OneIn(10)) return Anywhere();
    Target best = _dice.Of(targets);
    // Up to two rivals are drawn. A target never tapped in this state counts as zero, and a tie
    // keeps the earlier one.
    for (int tries = _dice.Below(3); tries > 0; --tries) {
        const Target other = _dice.Of(targets);
        if (_taps[_state + other.name] < _taps[_state + best.name]) best = other;
    }
    ++_taps[_state + best.name];
    _did += " " + best.name;
    return best.pixel;
}

// Of 20 throws, 2 give two fingers, 2 a double tap, 1 a hold and 15 a plain tap. The kind is noted
// before Aim, which adds the target's name behind it.
void Mischief::Tap() {
    const int luck = _dice.Below(20);
    _did += luck < 2 ? " two fingers on" : luck < 4 ? " twice" : luck < 5 ? " hold" : " tap";
    const Vec2 place = Aim();
    if (luck < 2) return Fingers({place, Aim()}, 2, 0);
    if (luck < 4) return TapTwice(place);
    Fingers({place}, luck == 4 ? 70 : _dice.Below(4), 0);
}

// Whatever the first tap has opened, the second must not go through to it.
void Mischief::TapTwice(Vec2 place) {
    // Tells whether the button under the tap was really clicked. The handler refers to the local
    // count, so it must be unsubscribed before the return.
    const auto tap = [&](const Ref<Button>& button) {
        int clicks = 0;
        if (button) button->Clicked.Subscribe(this, [&] { ++clicks; });
        Fingers({place}, 0, 0);
        if (button) button->Clicked.Unsubscribe(this);
        return clicks > 0;
    };
    const Ref<Button> first = ButtonAt(place);
    const bool wasTaken = tap(first);
    _robot.Sleep(_dice.Between(0.02f, 0.45f));
    // Looked up again, because the first tap may have changed what lies at this place. The name is
    // read before the second tap, which may change the screen once more.
    const Ref<Button> second = ButtonAt(place);
    const std::string name = second ? second->GetNode().Name() : "";
    // Two clicks on the same button are fine, and so is a second tap on a new button if the first
    // clicked nothing.
    if (tap(second) && wasTaken && first != second.Get()) {
        throw RobotError("the second of two taps went through to '" + name + "'");
    }
}

void Mischief::Stroke() {
    _did += " stroke";
    std::vector<Vec2> places{_dice.OneIn(4) ? Aim() : Anywhere()};
    if (_dice.OneIn(3)) {
        for (int left = _dice.Below(4); left > 0; --left) places.push_back(Anywhere());
        return _robot.Draw(_dice.OneIn(2) ? Robot::Tool::Pen : Robot::Tool::Mouse, places, 2 * ScreenSize().x);
    }
    while (_dice.OneIn(4)) places.push_back(Anywhere());
    // 5 to 44 frames, each moving a finger by 0.2 to 5 percent of the screen's height: 2 to 50
    // pixels on a height of 1000.
    const int frames = 5 + _dice.Below(40);
    Fingers(places, frames, ScreenSize().y * _dice.Between(0.002f, 0.05f));
}

// They come down together, wander for so many frames, also off the screen, and lift together.
void Mischief::Fingers(std::vector<Vec2> places, int frames, float stride) {
    // The list must be empty at the start: headings are matched to touches by index, and the ids
    // count from 1.
    std::vector<Touch>& touches = Devices::Current().touches;
    std::vector<float> headings;
    for (const Vec2 place : places) {
        touches.push_back({static_cast<int>(touches.size()) + 1, TouchPhase::Began, place, {}});
        headings.push_back(_dice.Between(0, 6.28f));
    }
    _robot.Step();
    for (int frame = 0; frame < frames; ++frame) {
        for (size_t i = 0; i < touches.size(); ++i) {
            headings[i] += _dice.Between(-0.4f, 0.4f);
            touches[i].phase = stride > 0 ? TouchPhase::Moved : TouchPhase::Stationary;
            touches[i].position += Vec2(std::cos(headings[i]), std::sin(headings[i])) * stride;
        }
        // A disturbance takes the place of a step, so the window or the network can change while
        // fingers are down.
        _dice.OneIn(200) ? Disturb() : _robot.Step();
    }
    for (Touch& touch : touches) {
        touch.phase = _dice.OneIn(40) ? TouchPhase::Cancelled : TouchPhase::Ended;
    }
    _robot.Step();
    // Only after the step above, in which the game still sees the touches as ended or cancelled.
    touches.clear();
}

void Mischief::Type() {
    constexpr int kKeys[] = {8, 13, 27, 127, 'a', 'c', 'x', 0x4000004F, 0x40000050};  // the last are right and left
    std::vector<Target> fields = FindTargets();
    std::erase_if(fields, [](const Target& target) { return !target.takesText; });
    _did += " type";
    // Tapping a field first gives it the focus. Without a field, the keys go to whatever is there.
    if (!fields.empty()) Fingers({_dice.Of(fields).pixel}, 2, 0);
    Devices& devices = Devices::Current();
    for (int left = 1 + _dice.Below(4); left > 0; --left) {
        if (_dice.OneIn(2)) {
            devices.typed = AnyText(_dice, _heard.code);
        } else {
            devices.keys = {{_dice.Of(kKeys), _dice.OneIn(3), _dice.OneIn(3)}};
        }
        // Text and keys last for one step and are then cleared, or the next step would enter them
        // again.
        _robot.Step();
        devices.typed.clear();
        devices.keys.clear();
    }
}

// Does what the screen asks for, more or less.
void Mischief::Follow() {
    // A failure here is part of the game and must not end the run. Do has already noted the line,
    // so the diary still shows the attempt.
    try {
        Do({_state.starts_with("DadiZaze") ? "cast" : "trace", _dice.OneIn(2) ? "1" : "0.5", "0.05", "3000"});
    } catch (const RobotError&) {
        // There was nothing to follow.
    }
}

void Mischief::Disturb() {
    const auto awhile = [this](const Robot::Words& away, const Robot::Words& back) {
        Do(away);
        _robot.Sleep(_dice.OneIn(8) ? 15 : _dice.Between(0, 1));
        Do(back);
    };
    // Focus, pause and resize have one chance in seven each, the network and links two each.
    switch (_dice.Below(7)) {
        case 0:
            return awhile({"focus", "lost"}, {"focus", "gained"});
        case 1:
            return awhile({"pause"}, {"resume"});
        case 2: {
            constexpr Vec2 kShares[] = {{1, 1}, {1, 1}, {0.75f, 1}, {1, 0.8f}, {0.5f, 0.97f}, {0.7f, 0.7f}};
            // Two of the six shares are the full size, so a shrunken window often recovers. A full
            // size of 1000x800 and the share {0.75, 1} give "750x800".
            const Vec2 share = _dice.Of(kShares);
            return Do({"resize", fmt::format("{:.0f}x{:.0f}", _fullSize.x * share.x, _fullSize.y * share.y)});
        }
        case 3:
        case 4:
            return Do({"network", _dice.Of(std::array{"on", "on", "on", "off", "silent"})});
        default:
            const bool isFriend = _dice.OneIn(3);
            return Do({"link", AnyLink(_dice, isFriend ? "quenrel://join/?friendCode=" + _heard.code : _heard.room)});
    }
}

void Mischief::Do(const Robot::Words& line) {
    // Only the note is cut to 80 bytes a word and has its unprintable bytes replaced, which keeps
    // a nonsense link from breaking the diary's lines. The robot gets the line whole.
    for (const std::string& word : line) {
        for (const char letter : " " + word.substr(0, 80)) _did += letter >= ' ' && letter <= '~' ? letter : '?';
    }
    _robot.Run(line);
}

}  // namespace quenrel
