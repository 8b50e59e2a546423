#include "Game/DrawScripts/Input/TwoFingerGesture.h"

namespace quenrel {

namespace {

using Mode = TwoFingerGestureMode;

constexpr float kPanContinueThresholdPx = 0.2f;
constexpr float kTransformPanThresholdPx = 0.6f;
constexpr float kTransformPinchThresholdPx = 0.12f;
constexpr float kTransformRotateThresholdDeg = 0.6f;
constexpr float kStrongPanThresholdPx = 0.6f;
constexpr float kStrongPinchThresholdPx = 1.75f;
constexpr float kStrongRotateThresholdDeg = 1.2f;
constexpr float kPanToTransformPanMaxPx = 0.9f;  // a faster pan never turns into a transform
constexpr float kPanReturnRotateMaxDeg = 0.45f;
constexpr float kPanReturnPinchMaxPx = 0.45f;
constexpr int kSwitchFrames = 3;

}  // namespace

void TwoFingerGesture::Follow(const Movement& m) {
    const float rotate = std::abs(m.rotate), pinch = std::abs(m.pinch);
    const bool strong = rotate >= kStrongRotateThresholdDeg || pinch >= kStrongPinchThresholdPx;
    const bool cleanPan =
        m.pan >= kStrongPanThresholdPx && rotate <= kPanReturnRotateMaxDeg && pinch <= kPanReturnPinchMaxPx;
    switch (_mode) {
        case Mode::Transform:
            AskFor(cleanPan ? Mode::Pan : Mode::Transform);
            break;
        case Mode::Pan:
            AskFor(strong && m.pan <= kPanToTransformPanMaxPx ? Mode::Transform : Mode::Pan);
            break;
        case Mode::None:
            if (strong && !cleanPan) {
                _mode = Mode::Transform;
            } else if (m.pan >= kStrongPanThresholdPx) {
                _mode = Mode::Pan;
            }
            break;
    }
}

void TwoFingerGesture::AskFor(Mode mode) {
    if (mode == _mode) {
        _candidate = Mode::None;
        _candidateFrames = 0;
        return;
    }
    _candidateFrames = mode == _candidate ? _candidateFrames + 1 : 1;
    _candidate = mode;
    if (_candidateFrames < kSwitchFrames) return;
    _mode = mode;
    _candidate = Mode::None;
    _candidateFrames = 0;
}

bool TwoFingerGesture::Pans(const Movement& m) const {
    return m.pan >= (_mode == Mode::Transform ? kTransformPanThresholdPx : kPanContinueThresholdPx);
}
bool TwoFingerGesture::Pinches(const Movement& m) const {
    return _mode == Mode::Transform && std::abs(m.pinch) >= kTransformPinchThresholdPx;
}
bool TwoFingerGesture::Rotates(const Movement& m) const {
    return _mode == Mode::Transform && std::abs(m.rotate) >= kTransformRotateThresholdDeg;
}

}  // namespace quenrel
