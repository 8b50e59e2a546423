#pragma once

#include <memory>
#include <string>

#include "Engine/Base/Color.h"

namespace quenrel {

class Sprite;

// One layer of an avatar, ready to be drawn.
struct AvatarLayerSprite {
    std::string Alias;
    std::shared_ptr<quenrel::Sprite> Sprite;
    quenrel::Color Color;  // of its paint; white when it isn't tinted
    bool operator==(const AvatarLayerSprite&) const = default;
};

}  // namespace quenrel
