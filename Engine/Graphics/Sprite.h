// A picture to show: a part of a texture, or an SVG that is rasterised at the size at which it is shown.
#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "Engine/Base/Math.h"
#include "Engine/Graphics/Texture.h"

namespace quenrel {

class Sprite {
public:
    static std::shared_ptr<Sprite> From(std::shared_ptr<Texture> texture, Vec2 pivot = {0.5f, 0.5f},
                                        float pixelsPerUnit = 100);
    static std::shared_ptr<Sprite> From(std::shared_ptr<Texture> texture, Rect pixels, Vec2 pivot, float pixelsPerUnit);
    // An SVG or PNG below Resources/, shared by all who ask for it. None when missing; one log line when broken.
    // With a rim, an SVG lies on white paper that is cut out around it, so wide in its own units: a sticker.
    static std::shared_ptr<Sprite> Load(const std::string& key, float rim = 0);

    virtual ~Sprite() = default;
    const std::string& Name() const { return _name; }
    Vec2 Size() const { return _size; }  // natural size in pixels
    Vec2 Pivot() const { return _pivot; }
    Bounds LocalBounds() const;  // world units around the pivot

    // What to draw when the sprite is shown this large on the screen. SVGs are rasterised by workers: until the
    // wanted size is there this answers the nearest one it has, and a null texture at first. It costs next to nothing,
    // and a picture that nobody asks for is let go after a while: ask in every frame, and draw what it says.
    struct View {
        std::shared_ptr<Texture> texture;
        Rect uv;
        bool operator==(const View&) const = default;
    };
    virtual View At(Vec2 pixels) const = 0;
    // The smallest part of the picture, 0..1, outside which it is transparent or bare paper of one colour. Workers look
    // for it: it is empty until one knows.
    virtual Rect VisiblePart() const = 0;

protected:
    // Of the part of the bitmap that `uv` says, as shares of that part.
    static Rect VisiblePartOf(const Bitmap& bitmap, const Rect& uv);

    std::string _name;
    Vec2 _size, _pivot{0.5f, 0.5f};
    float _pixelsPerUnit = 100;
};

bool FromText(std::string_view text, std::shared_ptr<Sprite>& value);

}  // namespace quenrel
