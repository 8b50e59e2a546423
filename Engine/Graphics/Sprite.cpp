/*
 * Loads sprites by key and implements those that show a rectangle of a texture. Load keeps one
 * cache for both kinds of file: an SVG goes on to LoadSvg, a PNG is loaded as a texture and
 * wrapped by From. A sprite on a texture answers with the same view whatever size is asked for,
 * and finds its visible part by reading the texture and scanning it with VisiblePartOf.
 */
#include "Engine/Graphics/Sprite.h"

#include "Engine/Data/Resources.h"
#include "Engine/Graphics/Shared.h"
#include "Engine/Graphics/SvgSprite.h"

namespace quenrel {

namespace {

class TextureSprite : public Sprite {
public:
    TextureSprite(std::shared_ptr<Texture> texture, Rect pixels, Vec2 pivot, float pixelsPerUnit)
        : _texture(std::move(texture)) {
        _name = _texture->Name();
        _size = pixels.Size();
        _pivot = pivot;
        _pixelsPerUnit = pixelsPerUnit;
        const Vec2 all{static_cast<float>(_texture->Width()), static_cast<float>(_texture->Height())};
        // Pixels become shares of the texture: 64 pixels from x = 128 in a texture 256 wide give x
        // = 0.5 and width = 0.25.
        _uv = {pixels.x / all.x, pixels.y / all.y, pixels.width / all.x, pixels.height / all.y};
    }

    View At(Vec2) const override { return {_texture, _uv}; }

    Rect VisiblePart() const override {
        // Reading and scanning the whole part is slow, so it is done again only when the texture
        // has another version.
        if (_seenVersion != _texture->Version()) {
            _seenVersion = _texture->Version();
            _visible = VisiblePartOf(_texture->Read(), _uv);
        }
        return _visible;
    }

private:
    std::shared_ptr<Texture> _texture;
    Rect _uv;
    mutable Rect _visible;
    mutable uint64_t _seenVersion = 0;
};

}  // namespace

std::shared_ptr<Sprite> Sprite::Load(const std::string& key, float rim) {
    static SharedByKey<Sprite> loaded;
    // The rim belongs to the key, so that one file with different rims gives different sprites: a
    // rim of 2 adds "|2.000000". It has no effect on a PNG.
    return loaded.Get(rim > 0 ? key + '|' + std::to_string(rim) : key, [&]() -> std::shared_ptr<Sprite> {
        const std::optional<Path> file = Resources::Find(key, {".svg", ".png"});
        if (!file) return nullptr;
        if (file->extension() == ".svg") return LoadSvg(key, *file, rim);
        std::shared_ptr<Texture> texture = Texture::Load(key);
        return texture ? From(std::move(texture)) : nullptr;
    });
}

bool FromText(std::string_view text, std::shared_ptr<Sprite>& value) {
    // Empty text means no sprite and succeeds with null; a key that loads nothing gives null too,
    // but returns false.
    value = text.empty() ? nullptr : Sprite::Load(std::string(text));
    return text.empty() || value;
}

std::shared_ptr<Sprite> Sprite::From(std::shared_ptr<Texture> texture, Vec2 pivot, float pixelsPerUnit) {
    const Rect all{0, 0, static_cast<float>(texture->Width()), static_cast<float>(texture->Height())};
    return From(std::move(texture), all, pivot, pixelsPerUnit);
}

std::shared_ptr<Sprite> Sprite::From(std::shared_ptr<Texture> texture, Rect pixels, Vec2 pivot, float pixelsPerUnit) {
    return std::make_shared<TextureSprite>(std::move(texture), pixels, pivot, pixelsPerUnit);
}

Bounds Sprite::LocalBounds() const {
    // The pivot becomes the origin: 200 by 100 pixels at 100 a unit, with the pivot in the middle,
    // reach from (-1, -0.5) to (1, 0.5).
    const Vec2 size = _size / _pixelsPerUnit, corner = -(size * _pivot);
    Bounds bounds;
    bounds.Add(Vec3(corner));
    bounds.Add(Vec3(corner + size));
    return bounds;
}

Rect Sprite::VisiblePartOf(const Bitmap& bitmap, const Rect& uv) {
    const int left = static_cast<int>(uv.x * static_cast<float>(bitmap.width)),
              bottom = static_cast<int>(uv.y * static_cast<float>(bitmap.height)),
              right = left + RoundHalfEven(uv.width * static_cast<float>(bitmap.width)),
              top = bottom + RoundHalfEven(uv.height * static_cast<float>(bitmap.height));
    if (left >= right || bottom >= top) return {};
    // The corner pixel stands for the paper; what equals it or has no alpha isn't counted as
    // picture.
    const Rgba8 paper = bitmap.At(left, bottom);
    // The limits start crossed over, so that they stay so when no pixel counts. The upper ones are
    // exclusive: columns 2 to 4 of 10 give 2 and 5, and so x = 0.2 and width = 0.3.
    int minX = right, maxX = left, minY = top, maxY = bottom;
    for (int y = bottom; y < top; ++y) {
        for (int x = left; x < right; ++x) {
            if (bitmap.At(x, y).a == 0 || bitmap.At(x, y) == paper) continue;
            minX = std::min(minX, x);
            maxX = std::max(maxX, x + 1);
            minY = std::min(minY, y);
            maxY = std::max(maxY, y + 1);
        }
    }
    if (maxX <= minX) return {};
    const float width = static_cast<float>(right - left), height = static_cast<float>(top - bottom);
    return {static_cast<float>(minX - left) / width, static_cast<float>(minY - bottom) / height,
            static_cast<float>(maxX - minX) / width, static_cast<float>(maxY - minY) / height};
}

}  // namespace quenrel
