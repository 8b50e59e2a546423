// Where another player's pen is: a dot in the stroke's colour, and a pencil with that player's figure on top. The dot
// is there only during a stroke. The pencil stays between strokes, never turns, and is as large at any zoom.
//
//   <node name="Pen" template="Tools/PenMarker"/>
#pragma once

#include <optional>
#include <string_view>

#include "Engine/Base/Color.h"
#include "Engine/Base/Fields.h"
#include "Engine/Graphics/WorldSprite.h"
#include "Engine/Scene/Node.h"

namespace quenrel {

class PenMarker : public Component {
public:
    void SetOpponentIndex(int index);  // 1 is the square, 2 the triangle, any other the circle

    // A stroke begins; the dot lies just above it.
    void Press(Vec3 at, float lineWidth, Color color, std::string_view sortingLayer, int sortingOrder);
    void MoveTo(Vec3 at);
    void Lift();
    // The lifted pencil is there in so many seconds. It sets off at the last moment.
    void TravelTo(Vec3 place, float seconds);
    void Hide();

    // The dot swells, and Follow takes that back little by little.
    void PulseMarkerAtStrokeStart(float factor);
    struct Ease {
        float follow, scale;  // shares of what is left, each sixtieth of a second
        float turnRate;       // a second
    };
    // Moves towards the target, and turns the dot's top towards `direction` unless that is zero.
    void Follow(Vec3 target, Vec2 direction, const Ease& ease);

    FIELDS(_penMarker, _penMarkerOutline, _tip, _pencil, _circleMarkerSprite, _squareMarkerSprite,
           _triangleMarkerSprite)
    void OnCreated() override;
    void OnLateUpdate() override;

private:
    struct Journey {
        Vec3 from, to;
        double arrival;
        float seconds;
    };
    void PoseDot();
    void ShowDot(bool visible);

    Ref<WorldSprite> _penMarker, _penMarkerOutline;
    Ref<Node> _tip, _pencil;  // the pencil's picture hangs below its tip
    std::shared_ptr<Sprite> _circleMarkerSprite, _squareMarkerSprite, _triangleMarkerSprite;
    Ref<SpriteRenderer> _playerMarker;

    Vec3 _position;
    float _baseScale = 1, _scale = 1, _angle = 0;
    std::optional<Journey> _journey;
};

}  // namespace quenrel
