/*
 * Shows several sprites in one rectangle as a single picture. The bounds of all parts are joined
 * first and given to each graphic, so that the parts share one scale and keep their places towards
 * each other. Graphics are made on demand and hidden when not needed, ready for the next call.
 */
#include "Game/Avatar/Layers/AvatarCompositeThumbnailView.h"

#include "Engine/Scene/Node.h"

namespace quenrel {

namespace {

// Sprites without bounds don't count; the result is empty when none has any.
std::optional<Rect> CalculateSharedBounds(const std::vector<AvatarLayerSprite>& layers) {
    std::optional<Rect> all;
    for (const AvatarLayerSprite& layer : layers) {
        const std::optional<Rect> own = AvatarThumbnailGraphic::TryGetSpriteLocalBounds(layer.Sprite.get());
        if (own) all = all ? all->Union(*own) : *own;
    }
    return all;
}

}  // namespace

void AvatarCompositeThumbnailView::SetLayers(const std::vector<AvatarLayerSprite>& layers) {
    const std::optional<Rect> bounds = CalculateSharedBounds(layers);
    size_t used = 0;
    for (const AvatarLayerSprite& layer : layers) {
        // `used` moves on only for a layer that is shown, so skipped ones leave no hole among the
        // graphics.
        if (!bounds || !layer.Sprite) continue;
        AvatarThumbnailGraphic& graphic = GetOrCreateGraphic(used++);
        graphic.GetNode().SetActive(true);
        graphic.SetColor(layer.Color);
        graphic.SetPreserveAspect(_preserveAspect);
        graphic.SetPadding(_padding);
        graphic.SetContentScale(_contentScale);
        graphic.SetSharedSourceBounds(*bounds);
        graphic.SetSprite(layer.Sprite);
    }
    // Left over from an earlier call with more layers.
    for (size_t i = used; i < _graphics.size(); ++i) {
        _graphics[i]->ClearSprite();
        _graphics[i]->GetNode().SetActive(false);
    }
    GetNode().SetActive(used > 0);
}

AvatarThumbnailGraphic& AvatarCompositeThumbnailView::GetOrCreateGraphic(size_t index) {
    // The index may be at most the current size, which SetLayers ensures by counting up from 0.
    if (index == _graphics.size()) {
        Node& parent = contentRoot ? contentRoot->GetNode() : GetNode();
        Node& node = MakeUiNode("Composite Layer " + std::to_string(index), parent);
        _graphics.push_back(&node.Add<AvatarThumbnailGraphic>());
    }
    return *_graphics[index];
}

}  // namespace quenrel
