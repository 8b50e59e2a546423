// Turns pen, fingers and mouse into one pointer that draws, and two fingers into movements of the view.
//
// The pen comes first, then touch, then the mouse. A finger becomes a stroke only after a moment, so that a second one
// can still land beside it; once a pen has touched the screen, single fingers no longer draw until the pen has been
// away for a while. A stroke never starts on top of the UI, nor with the second half of a double click on it. Fingers
// that land together have the turn, unless others move first; whoever else is on the paper is ignored until it lifts.
// All positions are pixels of the screen.
#pragma once

#include <optional>

#include "Engine/Base/Event.h"
#include "Engine/Scene/Component.h"
#include "Engine/UI/Devices.h"
#include "Game/DrawScripts/Input/TwoFingerGesture.h"

namespace quenrel {

enum class PrimarySource { Unknown = 0, Touch = 1, Pen = 2, Mouse = 3 };
enum class DrawingInputMode { Finger = 0, StylusPreferred = 1 };

class InputRouter : public Component {
public:
    enum class RouterState { Created = 0, Ready = 1, Running = 2, Stopped = 3, Disposed = 4 };

    // --- what happens ----------------------------------------------------------------------------------------------
    Event<Vec2> PrimaryDown, PrimaryMove, PrimaryUp;
    // The stroke in progress was given up: focus lost, game paused, input stopped, pointer reset, or a pen came near. A
    // finger's stroke may also turn out to be a palm's, or come again once another finger has tapped beside it.
    Event<> PrimaryCancelled;
    Event<Vec2, Vec2> TwoFingerPan;      // the middle between the fingers, before and now
    Event<float, Vec2> Pinch;            // pixels that the fingers came closer, and their middle
    Event<float, Vec2> TwoFingerRotate;  // degrees, counter-clockwise positive, and their middle
    Event<float> Wheel;                  // notches
    Event<> StylusDrawingStarted, StylusDrawingEnded;
    Event<DrawingInputMode> DrawingInputModeChanged;

    // --- life ------------------------------------------------------------------------------------------------------
    void Construct();
    void StartInput();
    void StopInput();
    void DisposeRouter();
    void ResetState();
    // Ends a stroke in progress where it is, as if the pointer had been lifted: before the step changes under it.
    void FinishStroke();
    RouterState State() const { return _state; }

    // --- how one draws ---------------------------------------------------------------------------------------------
    quenrel::DrawingInputMode DrawingInputMode() const { return _mode; }
    void SetDrawingInputMode(quenrel::DrawingInputMode mode);
    void SwitchToFingerMode() { SetDrawingInputMode(quenrel::DrawingInputMode::Finger); }
    void SwitchToStylusPreferredMode() { SetDrawingInputMode(quenrel::DrawingInputMode::StylusPreferred); }
    bool LockToStylus = false;  // the mouse is ignored while the pen is near

    bool IsPointerOverUI() const { return _isPointerOverUI; }
    bool IsStylus() const { return _isStylus; }  // the pen is near or touching in this frame
    bool WasStylusUsedForDrawing() const { return _wasStylusUsed; }
    PrimarySource LastDrawingSource() const { return _lastDrawingSource; }
    bool IsStylusDrawing() const { return IsDrawingWith(PrimarySource::Pen); }
    bool HasStroke() const { return _source != PrimarySource::Unknown; }  // or a finger that may begin one
    bool IsFingerDrawingAllowed() const { return _mode == quenrel::DrawingInputMode::Finger; }

    void OnUpdate() override;
    void OnFocusChanged(bool focused) override;
    void OnPauseChanged(bool paused) override;
    void OnDestroyed() override { DisposeRouter(); }

private:
    struct Finger {
        Touch touch;    // as it is now
        Vec2 place;     // where it landed, or was when somebody last moved or landed
        Way way;        // since it landed
        double landed;  // when
    };

    // The first two answer whether they took the frame, so that the mouse stays out of it.
    bool StepPen(const PenState& pen);
    bool StepTouch(const std::vector<Touch>& touches);
    void StepMouse(const MouseState& mouse);

    void FollowFingers(const std::vector<Touch>& touches);
    void Land(const Touch& touch);
    bool KeepTurnFrom(const Finger& finger) const;
    void SeeWhoMoves();
    void GiveTurnTo(const Finger& first);
    bool LiesAbovePalm(const Finger& finger) const;
    static bool HasRested(const Finger& finger);
    void StepDrawingFinger(const std::vector<Touch>& touches);
    void StepTwoFingers(const Touch& first, const Touch& second);
    void StepSingleFinger();

    void FollowWindow();
    bool IsDrawingWith(PrimarySource source) const { return _drawing && _source == source; }
    void Begin(PrimarySource source, Vec2 position);
    void Move(Vec2 position);
    void MoveAlong(const Way& way);
    void MoveAlongSteadily(const Way& way, Vec2 end);
    void Draw(const Way& way, Vec2 position, bool isDown);
    void DrawWithFinger(const Touch& touch);
    void End(Vec2 position);
    void ForgetFinger();
    void TestUi(Vec2 position);
    void GiveUpStroke();
    void Reset();

    RouterState _state = RouterState::Created;
    quenrel::DrawingInputMode _mode = quenrel::DrawingInputMode::Finger;
    bool _isPointerOverUI = false, _isStylus = false, _wasStylusUsed = false;

    PrimarySource _source = PrimarySource::Unknown;  // who owns the pointer, also while a finger is still pending
    PrimarySource _lastDrawingSource = PrimarySource::Unknown;
    bool _drawing = false;
    double _lastNearPen = 0;  // when the pen was last near
    Vec2 _lastPos;
    Vec2 _screenSize;  // these two as they were in the last frame
    float _fittedHeight = 0;

    std::vector<Finger> _fingers;  // whose turn it is: one draws, two move the view
    std::vector<Finger> _waiting;  // who may have it by moving first; all others on the paper may not until they lift
    std::optional<double> _lastMoved;  // when those whose turn it is did
    TwoFingerGesture _twoFingers;
    bool _isPensHand = false;  // what touches the screen
};

}  // namespace quenrel
