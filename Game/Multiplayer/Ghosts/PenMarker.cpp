#include "Game/Multiplayer/Ghosts/PenMarker.h"

#include "Engine/Base/Time.h"
#include "Engine/Graphics/Camera.h"

namespace quenrel {

namespace {

constexpr float kDotToLine = 1.1f, kOutlineToDot = 1.05f;
constexpr float kMarkerAngleOffset = -90;   // the dot's picture points up
constexpr float kNaturalCameraSize = 5.4f;  // at which a picture's pixel is one of 1080
constexpr float kLongestJourneySec = 0.6f;
constexpr float kHop = 0.15f;  // how high a journey goes, as a share of its length

}  // namespace

void PenMarker::OnCreated() {
    if (_tip && _pencil) {
        // No WorldSprite, whose picture is sharp at one size in the world: this one has one size on the screen.
        _playerMarker = _pencil->Add<SpriteRenderer>();
        _playerMarker->SetSortingLayer("Layer35");
    }
    SetOpponentIndex(0);
    Hide();
}

void PenMarker::SetOpponentIndex(int index) {
    if (!_playerMarker) return;
    _playerMarker->SetSprite(index == 1   ? _squareMarkerSprite
                             : index == 2 ? _triangleMarkerSprite
                                          : _circleMarkerSprite);
}

void PenMarker::Press(Vec3 at, float lineWidth, Color color, std::string_view sortingLayer, int sortingOrder) {
    int order = std::min(sortingOrder, std::numeric_limits<int>::max() - 2);
    for (WorldSprite* sprite : {_penMarkerOutline.Get(), _penMarker.Get()}) {
        ++order;
        if (!sprite) continue;
        sprite->SetSortingLayer(sortingLayer);
        sprite->SetSortingOrder(order);
    }
    if (_penMarker) _penMarker->SetColor(color);
    if (_playerMarker) _playerMarker->SetVisible(true);
    _journey.reset();
    _scale = _baseScale = lineWidth * kDotToLine;
    _angle = 0;
    MoveTo(at);
    ShowDot(true);
}

void PenMarker::MoveTo(Vec3 at) {
    _position = at;
    PoseDot();
}

void PenMarker::Lift() { ShowDot(false); }

void PenMarker::TravelTo(Vec3 place, float seconds) {
    if (!_playerMarker) return;
    if (!_playerMarker->IsVisible()) _position = place;
    _playerMarker->SetVisible(true);
    _journey = {_position, place, Time::RealNow() + seconds, std::clamp(seconds, 0.001f, kLongestJourneySec)};
}

void PenMarker::Hide() {
    ShowDot(false);
    if (_playerMarker) _playerMarker->SetVisible(false);
}

void PenMarker::PulseMarkerAtStrokeStart(float factor) {
    _scale = _baseScale * std::max(factor, 1.0f);
    PoseDot();
}

void PenMarker::Follow(Vec3 target, Vec2 direction, const Ease& ease) {
    if (direction != Vec2{}) {
        const float angle = std::atan2(direction.y, direction.x) * kRadToDeg + kMarkerAngleOffset;
        _angle += std::remainder(angle - _angle, 360.0f) * Clamp01(1 - std::exp(-ease.turnRate * Time::Delta()));
    }
    const auto inThisFrame = [](float share) { return 1 - std::pow(1 - Clamp01(share), 60 * Time::Delta()); };
    _scale = Lerp(_scale, _baseScale, inThisFrame(ease.scale));
    MoveTo(Lerp(_position, target, inThisFrame(ease.follow)));
}

void PenMarker::OnLateUpdate() {
    if (!_playerMarker || !_playerMarker->IsVisible()) return;
    if (_journey) {
        const auto& [from, to, arrival, seconds] = *_journey;
        const float t = SmoothStep(1 - static_cast<float>(arrival - Time::RealNow()) / seconds);
        _position = Lerp(from, to, t) + Vec3{0, 4 * t * (1 - t) * kHop * Distance(from, to)};
    }
    const Camera* camera = Camera::Main();
    const float size = camera ? camera->orthographicSize / kNaturalCameraSize : 1;
    const Quat upright = camera ? camera->GetNode().Rotation() : Quat{};
    _tip->SetLocalPose(_position, upright, {size, size, 1});
}

void PenMarker::PoseDot() {
    const Quat turn = Quat::AboutZ(_angle);
    const Vec3 scale{_scale, _scale, 1};
    if (_penMarker) _penMarker->GetNode().SetLocalPose(_position, turn, scale);
    if (_penMarkerOutline) _penMarkerOutline->GetNode().SetLocalPose(_position, turn, scale * kOutlineToDot);
}

void PenMarker::ShowDot(bool visible) {
    if (_penMarker) _penMarker->SetVisible(visible);
    if (_penMarkerOutline) _penMarkerOutline->SetVisible(visible);
}

}  // namespace quenrel
