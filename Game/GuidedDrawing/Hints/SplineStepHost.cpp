/*
 * Passes the calls for a step on to a driver that fits its mode. The driver is made at the first
 * need and replaced at the first call after the mode has changed. While the host isn't active,
 * Render only notes the sorting order, and OnEnabled shows the hint with the latest one.
 */
#include "Game/GuidedDrawing/Hints/SplineStepHost.h"

#include "Engine/Scene/Node.h"
#include "Game/GuidedDrawing/Hints/LineSplineStepModeDriver.h"
#include "Game/GuidedDrawing/Hints/MeshSplineStepModeDriver.h"
#include "Game/GuidedDrawing/Hints/SplineContainer.h"

namespace quenrel {

// Both are defined here because the header only declares the driver's type, which unique_ptr must
// know in full to delete it.
SplineStepHost::SplineStepHost() = default;
SplineStepHost::~SplineStepHost() = default;

ISplineStepModeDriver& SplineStepHost::Driver() {
    if (!_driver || _driverMode != mode) {
        // The nodes that the old driver made are children of the host and would stay visible
        // without it.
        if (_driver) _driver->Hide();
        _driverMode = mode;
        if (mode == UnifiedSplineHintMode::Mesh) {
            _driver = std::make_unique<MeshSplineStepModeDriver>(*this);
        } else {
            _driver = std::make_unique<LineSplineStepModeDriver>(*this);
        }
    }
    return *_driver;
}

HintReferenceKind SplineStepHost::ReferenceKind() { return Driver().ReferenceSource().ReferenceKind(); }
// The driver owns the source, so the pointer is no longer valid once a change of mode has replaced
// the driver.
IHintReferenceSource* SplineStepHost::GetReferenceSource() { return &Driver().ReferenceSource(); }
const SplineContainer* SplineStepHost::GetReferenceSplines() const { return GetNode().Get<SplineContainer>(); }

void SplineStepHost::Render(int sortingOrder) {
    _deferredSortingOrder.reset();
    if (IsActive()) {
        Driver().Render(sortingOrder);
    } else {
        _deferredSortingOrder = sortingOrder;
    }
}

void SplineStepHost::Hide() {
    // The base class calls this when the host is disabled, so a hint shown before that doesn't
    // come back by itself.
    _deferredSortingOrder.reset();
    if (_driver) _driver->Hide();
}

void SplineStepHost::Prewarm() { Driver().Prewarm(); }

void SplineStepHost::OnEnabled() {
    if (_deferredSortingOrder) Render(*_deferredSortingOrder);
}

void SplineStepHost::OnDestroyed() { _driver.reset(); }

}  // namespace quenrel
