// An SVG that is one piece of a larger picture, as a hat is of a child. Sprite::Load gives one for a file that says so:
//
//   <svg class="cutout" viewBox="250 60 500 260">
//
// The view box is its place in the larger picture, whose top left corner is its pivot. What it fills with
// `currentColor` is its paint: that can be drawn in any colour, while the lines and all else stay as they are.
#pragma once

#include "Engine/Graphics/Sprite.h"

namespace quenrel {

class Cutout : public Sprite {
public:
    virtual Rect Place() const = 0;  // in the file's units, y down
    virtual bool HasPaint() const = 0;
    virtual bool IsBroken() const = 0;  // no picture will come

    // Like At, but a picture that isn't there in this size is drawn at once instead of by a worker.
    virtual View Now(Vec2 pixels) const = 0;
    // A view shows all but the paint. That is white, in this part of the same texture, and is to be drawn first.
    static Rect PaintOf(const View& view) { return {0, 1 - view.uv.height, 1, view.uv.height}; }
};

}  // namespace quenrel
