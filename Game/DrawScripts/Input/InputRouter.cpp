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

constexpr double kDebounceTimeSec = 0.05;  // a resting finger becomes a stroke after this long
constexpr double kPenAwaySeconds = 10;     // after this long without the pen, single fingers draw again
constexpr double kRestSeconds = 0.3;       // who holds still for longer gives way to the next finger
constexpr double kPauseSeconds = 2;        // or for this long, once it has moved
constexpr float kRestSlop = 24;            // canvas units
constexpr float kPalmSlop = 12, kPalmReach = 150;
constexpr float kStartMoveThresholdSqr = 4.0f;   // a moving one after 2 pixels
constexpr float kFingerMoveThresholdSqr = 0.1f;  // below this a finger trembles
constexpr float kFingerTremor = 2;               // pixels; what is farther off its neighbours is a corner
constexpr float kFingerPlacesApart = 10;         // pixels
constexpr float kPlacesASecond = 240;            // more make a stroke no rounder
constexpr float kMouseWheelScale = 1.0f / 120;   // to notches
constexpr float kWheelThreshold = 0.01f;

bool IsOver(TouchPhase phase) { return phase == TouchPhase::Ended || phase == TouchPhase::Cancelled; }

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
    _lastPos = _pendingPos = {};
    _twoFingers.Clear();
    GiveUpStroke();
}

void InputRouter::GiveUpStroke() {
    const bool wasDrawing = std::exchange(_drawing, false);
    ForgetFinger();
    if (wasDrawing) PrimaryCancelled.Raise();
}

void InputRouter::FinishStroke() {
    if (!_drawing) return;
    const bool wasPen = _source == PrimarySource::Pen;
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
    _pendingDown = false;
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
    if (IsOver(touch.phase)) return End(touch.position);
    MoveAlongSteadily(touch.way, touch.position);
    if (_drawing && (touch.position - _lastPos).LengthSquared() > kFingerMoveThresholdSqr) Move(touch.position);
}

void InputRouter::End(Vec2 position) {
    _drawing = false;  // first, so that a handler which resets the router doesn't cancel what is finished
    ForgetFinger();
    _lastPos = position;
    Pointer::NoteStroke();
    PrimaryUp.Raise(position);
}

// Touch keeps the pointer until all fingers are up.
void InputRouter::DropPendingFinger() {
    _pendingDown = false;
    _primaryTouchId = -1;
}

void InputRouter::ForgetFinger() {
    std::erase_if(_fingers, [&](const Finger& finger) { return finger.id == _primaryTouchId; });
    _pendingDown = false;
    _primaryTouchId = -1;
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
        _fingers.clear();  // it may have touched in two places before the pen was near
        _twoFingers.Clear();
    }
    if (_isPensHand) return true;
    if (onPaper.empty()) {
        // Before the next finger lands, which may be for a button; and not under a hand that rests there.
        if (Time::UnscaledNow() - _lastNearPen >= kPenAwaySeconds) SwitchToFingerMode();
        if (_source != PrimarySource::Touch) return !touches.empty();
        if (_drawing) End(_lastPos);
        ForgetFinger();
        return true;
    }
    if (IsDrawingWith(PrimarySource::Touch)) StepDrawingFinger(touches);
    FollowFingers(touches);
    if (_drawing || _state != RouterState::Running) return true;  // the stroke's end may have stopped it
    const auto touchOf = [&](const Finger& finger) -> const Touch& {
        return *std::ranges::find(touches, finger.id, &Touch::id);
    };
    if (_fingers.size() > 1) {
        DropPendingFinger();
        StepTwoFingers(touchOf(_fingers[0]), touchOf(_fingers[1]));
    } else {
        _twoFingers.Clear();
        if (!_fingers.empty()) StepSingleFinger(touchOf(_fingers[0]));
    }
    return true;
}

// Who holds a tablet has a thumb on the paper, often since before the page was there. A child's palm may land before
// its finger, and two children draw at once. None of them may stop a stroke or pull the paper away.
void InputRouter::FollowFingers(const std::vector<Touch>& touches) {
    std::erase_if(_fingers, [&](const Finger& finger) {
        const auto touch = std::ranges::find(touches, finger.id, &Touch::id);
        return touch == touches.end() || touch->phase == TouchPhase::Began;
    });
    for (const Touch& touch : touches) {
        const double now = Time::UnscaledNow() - touch.late;
        const auto rests = [&](const Finger& finger) {
            const double seconds = finger.hasMoved ? kPauseSeconds : kRestSeconds;
            return now - finger.since > (IsPalmOf(touch, finger) ? kDebounceTimeSec : seconds);
        };
        const auto finger = std::ranges::find(_fingers, touch.id, &Finger::id);
        if (finger != _fingers.end()) {
            const bool moves = Distance(touch.position, finger->place) > kRestSlop * Canvas::PixelsPerUnit();
            if (moves) *finger = {touch.id, touch.position, now, true};
        } else if (touch.phase == TouchPhase::Began && !Pointer::IsForUi(touch.id)) {
            if (std::ranges::all_of(_fingers, rests)) {
                const auto isPalm = [&](const Finger& other) { return IsPalmOf(touch, other); };
                std::ranges::any_of(_fingers, isPalm) ? GiveUpStroke() : FinishStroke();  // it leaves no dot
                _fingers.clear();
            }
            if (!_drawing) _fingers.push_back({touch.id, touch.position, now, false});
        }
    }
}

// It lies well below its finger, and is there a little earlier. Those that zoom land together.
bool InputRouter::IsPalmOf(const Touch& touch, const Finger& finger) const {
    const float unit = Canvas::PixelsPerUnit();
    const bool hasDrawn = finger.hasMoved || (_drawing && Distance(_lastPos, finger.place) > kPalmSlop * unit);
    return IsFingerDrawingAllowed() && !hasDrawn && touch.position.y - finger.place.y > kPalmReach * unit;
}

// Other fingers that come and go meanwhile are ignored.
void InputRouter::StepDrawingFinger(const std::vector<Touch>& touches) {
    _twoFingers.Clear();
    const auto touch = std::ranges::find(touches, _primaryTouchId, &Touch::id);
    if (touch == touches.end()) {
        End(_lastPos);
    } else {
        DrawWithFinger(*touch);
    }
}

void InputRouter::StepSingleFinger(const Touch& touch) {
    _isPointerOverUI = false;  // it came down beside, wherever it is by now
    if (_mode == Mode::StylusPreferred) return DropPendingFinger();
    const bool isPending = _pendingDown && touch.id == _primaryTouchId;
    if (touch.phase == TouchPhase::Began) {
        _pendingDown = true;
        _pendingPos = touch.position;
        _pendingTime = Time::UnscaledNow() - touch.late;
        _primaryTouchId = touch.id;
        _source = PrimarySource::Touch;
    } else if (isPending) {
        const bool moved = touch.phase == TouchPhase::Moved &&
                           (touch.position - _pendingPos).LengthSquared() >= kStartMoveThresholdSqr;
        const double seconds = Time::UnscaledNow() - touch.late - _pendingTime;
        const bool rested = touch.phase != TouchPhase::Cancelled && seconds >= kDebounceTimeSec;
        if (moved || rested) {
            Begin(PrimarySource::Touch, _pendingPos);  // where it touched down, not where it is by now
            if (_drawing) DrawWithFinger(touch);
        } else if (IsOver(touch.phase)) {
            ForgetFinger();  // a quick tap draws nothing
        }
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
