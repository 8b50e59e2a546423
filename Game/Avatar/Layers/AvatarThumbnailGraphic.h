#pragma once

#include <optional>

#include "Engine/UI/Graphic.h"

namespace quenrel {

// What can be seen of one sprite, fitted into the rectangle: an icon, or the part on an option's tile. Of a cutout only
// the paint takes the colour.
class AvatarThumbnailGraphic : public Graphic {
public:
    const std::shared_ptr<Sprite>& GetSprite() const { return _sprite; }
    void SetSprite(std::shared_ptr<Sprite> sprite);
    void ClearSprite();  // and the shared bounds
    void SetPreserveAspect(bool preserve);
    void SetPadding(float padding);
    void SetContentScale(float scale);
    // This box, in the sprites' local units, is fitted instead, and the sprite takes its own place in it.
    void SetSharedSourceBounds(const Rect& bounds);
    void ClearSharedSourceBounds();

    // The box around what can be seen of a sprite, in its local units.
    static std::optional<Rect> TryGetSpriteLocalBounds(const Sprite* sprite);
    bool IsSmallSourceSprite(Vec2 sourcePixels) const;
    Rect DrawRect() const;  // where the sprite is drawn; empty without one

    FIELDS(_sprite, _preserveAspect, _useTightMeshUvBounds, _padding, _contentScale, _limitSmallSpriteUpscale,
           _maxUpscaleFromSourcePixels, _smallSpriteExtraPadding, _smallSpriteThresholdPixels, _color, catchesPointer)

protected:
    void Fill(UiMesh& mesh, float pixelsPerUnit) override;
    bool LooksDifferent() const override { return LookNow() != _filled; }
    Color Tint() const override;

private:
    struct Look {
        Sprite::View view;
        Rect seen;  // of the sprite, 0..1
        Color color;
        bool operator==(const Look&) const = default;
    };
    Look LookNow() const;
    Rect SeenPart() const;
    Rect FittedRect(Vec2 sourcePixels, Vec2 shape) const;
    Rect LimitUpscaleIfNeeded(const Rect& rect, Vec2 sourcePixels) const;
    template <class T>
    void Set(T& field, T value);

    std::shared_ptr<Sprite> _sprite;
    bool _preserveAspect = true;
    bool _useTightMeshUvBounds = true;  // off: the sprite's clear margin counts too
    float _padding = 8;
    float _contentScale = 1;
    bool _limitSmallSpriteUpscale = true;
    float _maxUpscaleFromSourcePixels = 4;
    float _smallSpriteExtraPadding = 10;
    float _smallSpriteThresholdPixels = 48;
    std::optional<Rect> _sharedSourceBounds;

    float _pixelsPerUnit = 1;
    Look _filled{};
};

}  // namespace quenrel
