#pragma once

#include "Game/Avatar/Layers/AvatarLayerSprite.h"
#include "Game/Avatar/Layers/AvatarThumbnailGraphic.h"

namespace quenrel {

// Parts that belong together, a hair style or an outfit, fitted into the rectangle as one. It hides its node when it
// has nothing to show.
class AvatarCompositeThumbnailView : public Component {
public:
    void SetLayers(const std::vector<AvatarLayerSprite>& layers);  // later ones lie on top
    void Clear() { SetLayers({}); }

    Ref<Rectangle> contentRoot;  // where the parts are put; its own node when none
    FIELDS(_preserveAspect, _padding, _contentScale)

private:
    AvatarThumbnailGraphic& GetOrCreateGraphic(size_t index);

    bool _preserveAspect = true;
    float _padding = 8;
    float _contentScale = 1;
    std::vector<Ref<AvatarThumbnailGraphic>> _graphics;  // kept for the next use
};

}  // namespace quenrel
