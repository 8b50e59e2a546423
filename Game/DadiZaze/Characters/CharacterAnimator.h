#pragma once

#include "Engine/Base/Fields.h"
#include "Engine/Graphics/WorldSprite.h"
#include "Engine/Tween/Tween.h"

namespace quenrel {

// Moves a character like the drop of paint that it is: it changes between a few drawn poses, and squashes, leans and
// hops from one to the next. At rest it stands still, so that nothing draws the eye from the sheet.
class CharacterAnimator : public Component {
public:
    enum class Pose { Rest, WindUp, Attack, Hurt, Die, Jump };  // in the order of the picture's poses
    enum class Clip { Enter, SmashAttack, Hurt, Die, Jump };

    void Play(Clip clip);  // goes on from wherever the one before has got to

    FIELDS(_body, _picture)
    void OnStarted() override;

    struct Stance {
        float forward = 0, up = 0;  // world units
        float lean = 0;             // degrees, forwards
        float height = 1;           // what it loses in height it gains in width
    };

private:
    void Stand(const Stance& stance);

    Ref<Node> _body;  // has its origin between the feet, and faces left
    Ref<WorldSprite> _picture;
    Stance _stance;
    Tween _playing;
};

}  // namespace quenrel
