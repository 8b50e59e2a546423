/*
 * Works out where one sprite goes in the graphic's area and puts it into a mesh. DrawRect takes
 * the visible share of the sprite, fits it within the padding, and then either limits the
 * enlargement or places it within a shared box. Fill stores the look it drew, and LooksDifferent
 * compares a fresh LookNow with it to tell when the mesh is out of date. The setters clamp their
 * values and report a change only when the stored value really differs.
 */
#include "Game/Avatar/Layers/AvatarThumbnailGraphic.h"

#include "Engine/Graphics/Cutout.h"

namespace quenrel {

namespace {

constexpr Rect kAll{0, 0, 1, 1};

bool HasSize(const Rect& rect) { return rect.width > 1e-4f && rect.height > 1e-4f; }

// The share is in fractions of the whole: {0, 0.5, 1, 0.5} of {-46, -92, 92, 184} is its upper
// half, {-46, 0, 92, 92}.
Rect Part(const Rect& whole, const Rect& share) {
    const Vec2 corner = whole.Min() + share.Min() * whole.Size();
    return Rect::Between(corner, corner + share.Size() * whole.Size());
}

Rect Around(Vec2 center, Vec2 size) { return Rect::Between(center - size / 2, center + size / 2); }

Rect TightPartOf(const Sprite& sprite) {
    const Rect part = sprite.VisiblePart();
    // A sprite with nothing to see counts as a whole one, which also keeps LookNow from dividing
    // by zero.
    return HasSize(part) ? part : kAll;
}

Rect LocalBoundsOf(const Sprite& sprite, const Rect& seen) {
    const Bounds all = sprite.LocalBounds();
    return Part(Rect::Between({all.min.x, all.min.y}, {all.max.x, all.max.y}), seen);
}

}  // namespace

template <class T>
void AvatarThumbnailGraphic::Set(T& field, T value) {
    if (field == value) return;
    field = std::move(value);
    Changed();
}

void AvatarThumbnailGraphic::SetSprite(std::shared_ptr<Sprite> sprite) { Set(_sprite, std::move(sprite)); }
void AvatarThumbnailGraphic::SetPreserveAspect(bool preserve) { Set(_preserveAspect, preserve); }
// Clamped before it is compared: -5 on a padding of 0 is no change.
void AvatarThumbnailGraphic::SetPadding(float padding) { Set(_padding, std::max(padding, 0.0f)); }
void AvatarThumbnailGraphic::SetContentScale(float scale) { Set(_contentScale, std::max(scale, 0.01f)); }
void AvatarThumbnailGraphic::ClearSharedSourceBounds() { SetSharedSourceBounds({}); }

void AvatarThumbnailGraphic::SetSharedSourceBounds(const Rect& bounds) {
    // A box without size is stored as none, so DrawRect can divide by its width and height.
    // ClearSharedSourceBounds relies on this too.
    Set(_sharedSourceBounds, HasSize(bounds) ? std::optional(bounds) : std::nullopt);
}

void AvatarThumbnailGraphic::ClearSprite() {
    SetSprite(nullptr);
    ClearSharedSourceBounds();
}

std::optional<Rect> AvatarThumbnailGraphic::TryGetSpriteLocalBounds(const Sprite* sprite) {
    const Rect bounds = sprite ? LocalBoundsOf(*sprite, TightPartOf(*sprite)) : Rect{};
    return HasSize(bounds) ? std::optional(bounds) : std::nullopt;
}

bool AvatarThumbnailGraphic::IsSmallSourceSprite(Vec2 sourcePixels) const {
    // The shorter side decides: 120 x 60 isn't small at a threshold of 48, 47 x 200 is. With a
    // shared box no sprite is small, or the parts of one picture would get different paddings.
    return !_sharedSourceBounds &&
           std::min(sourcePixels.x, sourcePixels.y) < std::max(_smallSpriteThresholdPixels, 1.0f);
}

// Needs a sprite; DrawRect and LookNow return before this when there is none.
Rect AvatarThumbnailGraphic::SeenPart() const { return _useTightMeshUvBounds ? TightPartOf(*_sprite) : kAll; }

// Within the padding, of this shape, and scaled.
Rect AvatarThumbnailGraphic::FittedRect(Vec2 sourcePixels, Vec2 shape) const {
    const Rect area = UiMesh::OnPixels(Area(), _pixelsPerUnit);
    float padding = std::max(_padding, 0.0f);
    if (IsSmallSourceSprite(sourcePixels)) padding += std::max(_smallSpriteExtraPadding, 0.0f);
    // Padding takes at most 45% of a side at each end, so a tenth is left: 20 units with a padding
    // of 18 lose 9 twice and keep 2.
    const auto inset = [padding](float side) { return side - 2 * std::min(0.45f * side, padding); };
    Vec2 size{inset(area.width), inset(area.height)};
    if (_preserveAspect) {
        const float aspect = std::max(shape.x / std::max(shape.y, 1e-5f), 0.01f);
        // The side that runs out first sets the size: a 2:1 shape in 184 x 184 becomes 184 x 92, a
        // 1:2 shape 92 x 184.
        size = size.x / aspect > size.y ? Vec2{size.y * aspect, size.y} : Vec2{size.x, size.x / aspect};
    }
    // The scale comes after the padding, so a value above 1 can reach into it.
    return Around(area.Center(), size * std::max(_contentScale, 0.01f));
}

Rect AvatarThumbnailGraphic::LimitUpscaleIfNeeded(const Rect& rect, Vec2 sourcePixels) const {
    if (!_limitSmallSpriteUpscale || sourcePixels.x <= 0.01f || sourcePixels.y <= 0.01f) return rect;
    const Vec2 largest = sourcePixels * std::max(_maxUpscaleFromSourcePixels, 1.0f);
    const float factor = std::min(largest.x / std::max(rect.width, 0.01f), largest.y / std::max(rect.height, 0.01f));
    // Clamped to 1, so this only shrinks. For 20 x 30 source pixels and a limit of 4 the largest
    // is 80 x 120; a rectangle of about 109 x 164 is scaled by 0.73 around its centre.
    return Around(rect.Center(), rect.Size() * Clamp01(factor));
}

Rect AvatarThumbnailGraphic::DrawRect() const {
    if (!_sprite) return {};
    const Rect seen = SeenPart();
    if (!_sharedSourceBounds) {
        const Vec2 sourcePixels = _sprite->Size() * seen.Size();
        return LimitUpscaleIfNeeded(FittedRect(sourcePixels, sourcePixels), sourcePixels);
    }
    const Rect all = *_sharedSourceBounds, own = LocalBoundsOf(*_sprite, seen);
    // The whole box is fitted and the sprite takes its share of it. No source pixels are needed,
    // since a shared box rules out the extra padding, and the enlargement isn't limited: each part
    // would shrink by its own factor and lose its place.
    return Part(FittedRect({}, all.Size()), {(own.x - all.x) / all.width, (own.y - all.y) / all.height,
                                             own.width / all.width, own.height / all.height});
}

AvatarThumbnailGraphic::Look AvatarThumbnailGraphic::LookNow() const {
    if (!_sprite) return {};
    const Rect seen = SeenPart();
    const Vec2 pixels = DrawRect().Size() * _pixelsPerUnit;
    // The view is asked for at the size of the whole sprite: if the seen half is 100 pixels wide,
    // that is 200. Alpha is left to Tint, so fading doesn't make the look differ.
    return {_sprite->At({pixels.x / seen.width, pixels.y / seen.height}), seen, _color.WithAlpha(1)};
}

// The colour is in the mesh, since not all of a cutout takes it.
Color AvatarThumbnailGraphic::Tint() const { return kWhite.WithAlpha(Graphic::Tint().a); }

void AvatarThumbnailGraphic::Fill(UiMesh& mesh, float pixelsPerUnit) {
    // Comes first, because LookNow and DrawRect both calculate with it.
    _pixelsPerUnit = pixelsPerUnit;
    // Kept even if there is no texture and nothing is drawn, so that LooksDifferent has this
    // attempt to compare with.
    _filled = LookNow();
    if (!_filled.view.texture) return;
    mesh.texture = _filled.view.texture;
    const auto* cutout = dynamic_cast<const Cutout*>(_sprite.get());
    if (cutout && cutout->HasPaint()) mesh.AddQuad(DrawRect(), Cutout::PaintOf(_filled.view), _filled.color);
    // Only the seen part of the view is taken, to match DrawRect, which was fitted to that part
    // alone.
    mesh.AddQuad(DrawRect(), Part(_filled.view.uv, _filled.seen), cutout ? kWhite : _filled.color);
}

}  // namespace quenrel
