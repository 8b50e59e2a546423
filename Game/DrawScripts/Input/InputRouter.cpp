#include "Game/DrawScripts/Input/InputRouter.h"

#include <ranges>

#include "Engine/Base/Log.h"
#include "Engine/Base/Time.h"
#include "Engine/Graphics/Camera.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Pointer.h"

namespace quenrel {

namespace {

using Mode = DrawingInputMode;

constexpr double kDebounceTimeSec = 0.05;        // a resting finger becomes a stroke after this long
constexpr double kPenAwaySeconds = 10;           // after this long without the pen, single fingers draw again
constexpr double kHandSeconds = 0.3;             // a hand lands within this time
constexpr double kPauseSeconds = 2;              // who has moved may hold still for so long, and still has the turn
constexpr float kMoveSlop = 24;                  // canvas units; who goes less far holds still
constexpr float kPalmSlop = 12;                  // a palm goes less far until its finger lands
constexpr float kPalmReach = 100;                // which lies farther above it
constexpr float kStartMoveThresholdSqr = 4.0f;   // a moving one after 2 pixels
constexpr float kFingerMoveThresholdSqr = 0.1f;  // below this a finger trembles
constexpr float kFingerTremor = 2;               // pixels; what is farther off its neighbours is a corner
constexpr float kFingerPlacesApart = 10;         // pixels
constexpr float kPlacesASecond = 240;            // more make a stroke no rounder
constexpr float kMouseWheelScale = 1.0f / 120;   // to notches
constexpr float kWheelThreshold = 0.01f;

bool IsOver(TouchPhase phase) { return phase == TouchPhase::Ended || phase == TouchPhase::Cancelled; }

// Null once this finger has gone, even if another has landed with its id.
const Touch* Find(const std::vector<Touch>& touches, int id) {
    const auto touch = std::ranges::find(touches, id, &Touch::id);
    return touch == touches.end() || touch->phase == TouchPhase::Began ? nullptr : &*touch;
}

}  // namespace

// --- life --------------------------------------------------------------------------------------------------------

void InputRouter::Construct() {
    if (_state == RouterState::Disposed) return LogError("InputRouter: Construct called after Dispose.");
    Reset();
    _state = RouterState::Ready;
}

void InputRouter::StartInput() {
    if (_state == RouterState::Running) return;
    if (_state == RouterState::Disposed) return LogError("InputRouter: StartInput called after Dispose.");
    Reset();
    _fingers.clear();
    _lastDrawingSource = PrimarySource::Unknown;
    _wasStylusUsed = false;
    _state = RouterState::Running;
}

void InputRouter::StopInput() {
    if (_state == RouterState::Disposed) return;
    _state = RouterState::Stopped;
    Reset();
}

void InputRouter::DisposeRouter() {
    if (_state == RouterState::Disposed) return;
    _state = RouterState::Disposed;
    Reset();
}

void InputRouter::ResetState() { Reset(); }

void InputRouter::OnFocusChanged(bool focused) {
    if (!focused) Reset();
}
void InputRouter::OnPauseChanged(bool paused) {
    if (paused) Reset();
}

void InputRouter::Reset() {
    _isPointerOverUI = _isStylus = false;
    _lastPos = {};
    _twoFingers.Clear();
    GiveUpStroke();
}

void InputRouter::GiveUpStroke() {
    _waiting.clear();
    const bool wasDrawing = std::exchange(_drawing, false);
    ForgetFinger();
    if (wasDrawing) PrimaryCancelled.Raise();
}

void InputRouter::FinishStroke() {
    if (!_drawing) return;
    const bool wasPen = _source == PrimarySource::Pen;
    _waiting.clear();
    End(_lastPos);
    if (wasPen) StylusDrawingEnded.Raise();
}

void InputRouter::SetDrawingInputMode(Mode mode) {
    if (mode == _mode) return;
    if (mode == Mode::StylusPreferred && IsDrawingWith(PrimarySource::Touch)) End(_lastPos);
    _mode = mode;
    LockToStylus = mode == Mode::StylusPreferred;
    if (mode == Mode::StylusPreferred && _source == PrimarySource::Touch) ForgetFinger();
    DrawingInputModeChanged.Raise(mode);
}

// --- one frame ---------------------------------------------------------------------------------------------------

void InputRouter::OnUpdate() {
    if (_state != RouterState::Running) return;
    FollowWindow();
    const Devices& devices = Devices::Current();
    _isStylus = false;
    const bool penTookIt = StepPen(devices.pen);
    // The mouse isn't read beside pen or fingers: its stroke would never end.
    if (IsDrawingWith(PrimarySource::Mouse) && (penTookIt || !devices.touches.empty())) End(_lastPos);
    const bool touchTookIt = StepTouch(devices.touches);
    if (!penTookIt && !touchTookIt) StepMouse(devices.mouse);
}

// In a window of another size the paper lies elsewhere, and a stroke would leap across it. It ends where it was.
void InputRouter::FollowWindow() {
    const Vec2 oldSize = std::exchange(_screenSize, Screen::Size());
    const float oldHeight = std::exchange(_fittedHeight, Screen::FittedHeight());
    if (!_drawing || _screenSize == oldSize) return;
    _lastPos = _screenSize / 2 + (_lastPos - oldSize / 2) * (_fittedHeight / oldHeight);
    FinishStroke();
}

void InputRouter::Begin(PrimarySource source, Vec2 position) {
    _drawing = true;
    _source = _lastDrawingSource = source;
    _lastPos = position;
    Pointer::NoteStroke();
    PrimaryDown.Raise(position);
}

void InputRouter::Move(Vec2 position) {
    _lastPos = position;
    Pointer::NoteStroke();
    PrimaryMove.Raise(position);
}

// Where few frames a second are drawn, a quick stroke would lose its corners without the places between.
void InputRouter::MoveAlong(const Way& way) {
    const float most = std::max(kPlacesASecond * Time::UnscaledDelta(), 4.0f);
    const auto stride = static_cast<size_t>(std::ceil(static_cast<float>(way.size()) / most));
    for (size_t i = stride; i < way.size() && _drawing; i += stride) Move(way[i]);
}

void InputRouter::Draw(const Way& way, Vec2 position, bool isDown) {
    MoveAlong(way);
    if (_drawing) isDown ? Move(position) : End(position);
}

// A touch screen trembles, and a line through all that it reports is lumpy. So only those places count that are well
// apart or where the way turns, and they are steadied, but for sharp corners.
void InputRouter::MoveAlongSteadily(const Way& way, Vec2 end) {
    for (size_t i = 1; i < way.size() && _drawing; ++i) {
        const float before = Distance(_lastPos, way[i]), after = Distance(way[i], end);
        const float detour = before + after - Distance(_lastPos, end);
        if (std::min(before, after) + detour < kFingerPlacesApart) continue;
        const Vec2 next = i + 1 < way.size() ? way[i + 1] : end;
        const Vec2 steady = (way[i - 1] + way[i] * 2 + next) * 0.25f;
        Move(Distance(way[i], steady) < kFingerTremor ? steady : way[i]);
    }
}

void InputRouter::DrawWithFinger(const Touch& touch) {
    MoveAlongSteadily(touch.way, touch.position);
    if (!_drawing) return;
    if (IsOver(touch.phase)) return End(touch.position);
    if ((touch.position - _lastPos).LengthSquared() > kFingerMoveThresholdSqr) Move(touch.position);
}

void InputRouter::End(Vec2 position) {
    _drawing = false;  // first, so that a handler which resets the router doesn't cancel what is finished
    ForgetFinger();
    _lastPos = position;
    Pointer::NoteStroke();
    PrimaryUp.Raise(position);
}

void InputRouter::ForgetFinger() {
    if (_source == PrimarySource::Touch) _fingers.clear();
    _source = PrimarySource::Unknown;
}

void InputRouter::TestUi(Vec2 position) {
    _isPointerOverUI = Pointer::IsOverUi(position) || Pointer::IsSecondClick(position);
}

bool InputRouter::StepPen(const PenState& pen) {
    const bool owns = _source == PrimarySource::Pen;
    const bool active = pen.attached && (pen.tip || pen.inRange);
    if (!active && !owns) return false;
    TestUi(pen.position);
    _isStylus = active;
    if (active) _lastNearPen = Time::UnscaledNow();
    // What a touch has begun was the hand that holds the pen. The mouse's stroke stays.
    if (active && _source == PrimarySource::Touch) GiveUpStroke();
    if (_source == PrimarySource::Mouse) return true;
    if (pen.pressed) {
        _wasStylusUsed = true;
        SetDrawingInputMode(Mode::StylusPreferred);
        if (_isPointerOverUI) return true;
        StylusDrawingStarted.Raise();
        Begin(PrimarySource::Pen, pen.position);
    } else if (owns) {
        Draw(pen.way, pen.position, pen.tip);
        if (!pen.tip) StylusDrawingEnded.Raise();
    }
    return true;
}

bool InputRouter::StepTouch(const std::vector<Touch>& touches) {
    // Who holds a tablet by its edge has a thumb on the tools.
    auto onPaper = touches | std::views::filter([](const Touch& touch) { return !Pointer::IsForUi(touch.id); });
    // The hand that holds the pen must not pull the paper along, not between two strokes either. It is that hand until
    // it has lifted.
    const bool isTouched = !std::ranges::all_of(onPaper, IsOver, &Touch::phase);
    _isPensHand = isTouched && (_isPensHand || _isStylus);
    if (_isPensHand || onPaper.empty()) {
        _fingers.clear();  // it may have touched in several places before the pen was near
        _waiting.clear();
        _twoFingers.Clear();
    }
    if (_isPensHand) return true;
    if (onPaper.empty()) {
        // Before the next finger lands, which may be for a button; and not under a hand that rests there.
        if (Time::UnscaledNow() - _lastNearPen >= kPenAwaySeconds) SwitchToFingerMode();
        if (_source != PrimarySource::Touch) return !touches.empty();
        _drawing ? End(_lastPos) : ForgetFinger();
        return true;
    }
    if (IsDrawingWith(PrimarySource::Touch)) StepDrawingFinger(touches);
    FollowFingers(touches);
    if (_state != RouterState::Running) Reset();  // the end of a stroke has stopped it, and a finger has landed since
    if (_drawing || _state != RouterState::Running) return true;
    if (_fingers.size() > 1) _source = PrimarySource::Unknown;
    if (_fingers.size() > 1 && _waiting.empty()) {
        StepTwoFingers(_fingers[0].touch, _fingers[1].touch);
    } else {
        _twoFingers.Clear();
        if (_fingers.size() == 1) StepSingleFinger();
    }
    return true;
}

// Fingers that land together have the turn: one draws, two move the view. While they hold still, others may land and
// take it by moving first. Whoever else is on the paper is ignored until it lifts. Beside fingers that have only rested
// so far, a thumb or a palm perhaps, one may also leave dots.
void InputRouter::FollowFingers(const std::vector<Touch>& touches) {
    for (std::vector<Finger>* fingers : {&_fingers, &_waiting}) {
        std::erase_if(*fingers, [&](const Finger& finger) { return !Find(touches, finger.touch.id); });
        for (Finger& finger : *fingers) {
            finger.touch = *Find(touches, finger.touch.id);
            std::ranges::copy(finger.touch.way, std::back_inserter(finger.way));
        }
    }
    for (const Touch& touch : touches) {
        if (touch.phase == TouchPhase::Began && !Pointer::IsForUi(touch.id)) Land(touch);
    }
    SeeWhoMoves();
}

void InputRouter::Land(const Touch& touch) {
    const Finger finger{touch, touch.position, {touch.position}, Time::UnscaledNow() - touch.late};
    if (!_drawing && _fingers.size() == 1) return _fingers.push_back(finger);
    if (KeepTurnFrom(finger)) return;
    for (Finger& other : _fingers) other.place = other.touch.position;
    _waiting.push_back(finger);
}

// Who has moved keeps it for a while. Before that, whatever lands within a moment is of the same hand; only a palm
// still waits for its finger.
bool InputRouter::KeepTurnFrom(const Finger& finger) const {
    if (_fingers.empty()) return false;
    if (_lastMoved) return finger.landed - *_lastMoved < kPauseSeconds;
    const Finger& first = _fingers[0];
    const bool draws = _drawing && Distance(first.touch.position, first.place) > kPalmSlop * Canvas::PixelsPerUnit();
    return finger.landed - first.landed < kHandSeconds && (draws || !LiesAbovePalm(finger));
}

void InputRouter::SeeWhoMoves() {
    const auto hasMoved = [](const Finger& finger) {
        return Distance(finger.touch.position, finger.place) > kMoveSlop * Canvas::PixelsPerUnit();
    };
    const bool goOn = std::ranges::any_of(_fingers, hasMoved);
    const auto next = std::ranges::find_if(_waiting, [&](const Finger& finger) {
        const bool movesFirst = hasMoved(finger) && (!goOn || LiesAbovePalm(finger));
        const bool leavesDot = !_lastMoved && IsOver(finger.touch.phase) && HasRested(finger);
        return movesFirst || leavesDot || _fingers.empty();
    });
    if (next != _waiting.end()) {
        GiveTurnTo(*next);
    } else if (goOn) {
        _waiting.clear();
        _lastMoved = Time::UnscaledNow();
        for (Finger& finger : _fingers) finger.place = finger.touch.position;
    }
}

void InputRouter::GiveTurnTo(const Finger& first) {
    const bool isTap = !_lastMoved && IsOver(first.touch.phase);
    std::vector<Finger> next, others;
    if (isTap) others = _fingers;  // they have it again afterwards
    for (const Finger& finger : _waiting) {
        const bool landedTogether = std::abs(finger.landed - first.landed) < kDebounceTimeSec;
        (landedTogether ? next : others).push_back(finger);
    }
    const bool leaveNothing = isTap || (!_lastMoved && LiesAbovePalm(first));
    leaveNothing ? GiveUpStroke() : FinishStroke();
    _fingers = std::move(next);
    _waiting = std::move(others);
    _lastMoved.reset();
    _source = PrimarySource::Touch;
}

// A palm may land before its finger, well below, and goes along with it.
bool InputRouter::LiesAbovePalm(const Finger& finger) const {
    const float reach = kPalmReach * Canvas::PixelsPerUnit();
    return std::ranges::all_of(_fingers, [&](const Finger& other) { return finger.place.y - other.place.y > reach; });
}

bool InputRouter::HasRested(const Finger& finger) {
    const double seconds = Time::UnscaledNow() - finger.touch.late - finger.landed;
    return finger.touch.phase != TouchPhase::Cancelled && seconds >= kDebounceTimeSec;
}

// Other fingers that come and go meanwhile are ignored.
void InputRouter::StepDrawingFinger(const std::vector<Touch>& touches) {
    _twoFingers.Clear();
    const Touch* touch = Find(touches, _fingers[0].touch.id);
    touch ? DrawWithFinger(*touch) : End(_lastPos);
}

void InputRouter::StepSingleFinger() {
    _isPointerOverUI = false;  // it came down beside, wherever it is by now
    if (_mode == Mode::StylusPreferred) _source = PrimarySource::Unknown;
    if (_source != PrimarySource::Touch) return;  // or the other of two has lifted
    Touch touch = _fingers[0].touch;
    touch.way = _fingers[0].way;
    const bool moved =
        touch.phase == TouchPhase::Moved && (touch.position - touch.way[0]).LengthSquared() >= kStartMoveThresholdSqr;
    if (moved || HasRested(_fingers[0])) {
        Begin(PrimarySource::Touch, touch.way[0]);  // where it touched down, not where it is by now
        if (_drawing) DrawWithFinger(touch);
    } else if (IsOver(touch.phase)) {
        ForgetFinger();  // a quick tap draws nothing
    }
}

void InputRouter::StepTwoFingers(const Touch& first, const Touch& second) {
    TestUi((first.position + second.position) / 2);
    const TwoFingerGesture::Change change = _twoFingers.Follow(first, second);
    if (change.center != change.oldCenter) TwoFingerPan.Raise(change.oldCenter, change.center);
    if (change.pinch != 0) Pinch.Raise(change.pinch, change.center);
    if (change.rotate != 0) TwoFingerRotate.Raise(change.rotate, change.center);
}

void InputRouter::StepMouse(const MouseState& mouse) {
    if (!mouse.present || (LockToStylus && _isStylus)) return;
    TestUi(mouse.position);
    const float notches = mouse.scroll * kMouseWheelScale;
    if (std::abs(notches) > kWheelThreshold) Wheel.Raise(notches);
    if (mouse.leftPressed && !_isPointerOverUI) Begin(PrimarySource::Mouse, mouse.position);
    if (IsDrawingWith(PrimarySource::Mouse)) Draw(mouse.way, mouse.position, mouse.left);
}

}  // namespace quenrel
