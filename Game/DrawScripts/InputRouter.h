// Turns pen, fingers and mouse into one pointer that draws, and two fingers into movements of the view.
//
// The pen comes first, then touch, then the mouse. A finger becomes a stroke only after a moment, so that a second one
// can still land beside it; once a pen has touched the screen, single fingers no longer draw. A stroke never starts on
// top of the UI. All positions are pixels of the screen.
#pragma once

#include <span>

#include "Engine/Base/Event.h"
#include "Engine/Scene/Component.h"
#include "Engine/UI/Devices.h"

namespace quenrel {

enum class PrimarySource { Unknown = 0, Touch = 1, Pen = 2, Mouse = 3 };
enum class DrawingInputMode { Finger = 0, StylusPreferred = 1 };

class InputRouter : public Component {
public:
    enum class RouterState { Created = 0, Ready = 1, Running = 2, Stopped = 3, Disposed = 4 };
    enum class TwoFingerGestureMode { None = 0, Pan = 1, Transform = 2 };

    // --- what happens ----------------------------------------------------------------------------------------------
    Event<Vec2> PrimaryDown, PrimaryMove, PrimaryUp;
    // The stroke in progress ends without having been finished: focus lost, input stopped, pointer reset.
    Event<> PrimaryCancelled;
    Event<Vec2, Vec2> TwoFingerPan;      // the middle between the fingers, before and now
    Event<float, Vec2> Pinch;            // how much closer the fingers came, and their middle
    Event<float, Vec2> TwoFingerRotate;  // degrees, counter-clockwise positive, and their middle
    Event<float> Wheel;                  // notches
    Event<> StylusDrawingStarted, StylusDrawingEnded;
    Event<DrawingInputMode> DrawingInputModeChanged;

    // --- life ------------------------------------------------------------------------------------------------------
    void Construct();
    void StartInput();
    void StopInput();
    void DisposeRouter();
    void ResetState();    // forgets the pointer; a stroke in progress is cancelled
    void FinishStroke();  // ends a stroke in progress where it is, as if the pointer had been lifted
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
    bool IsStylusDrawing() const { return _drawing && _source == PrimarySource::Pen; }
    bool IsFingerDrawingAllowed() const { return _mode == quenrel::DrawingInputMode::Finger; }

    void OnUpdate() override;
    void OnFocusChanged(bool focused) override;
    void OnPauseChanged(bool paused) override;
    void OnDestroyed() override;

private:
    bool StepPen();
    bool StepTouch();
    void StepMouse();

    RouterState _state = RouterState::Created;
    quenrel::DrawingInputMode _mode = quenrel::DrawingInputMode::Finger;
    PrimarySource _source = PrimarySource::Unknown;
    PrimarySource _lastDrawingSource = PrimarySource::Unknown;
    bool _drawing = false, _isPointerOverUI = false, _isStylus = false, _wasStylusUsed = false;
};

}  // namespace quenrel
