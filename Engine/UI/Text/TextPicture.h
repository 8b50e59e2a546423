// A laid out text as a picture: white letters, so that the colour is free.
#pragma once

#include <vector>

#include "Engine/Graphics/Bitmap.h"
#include "Engine/UI/Text/TextLayout.h"

namespace quenrel {

struct TextPicture {
    // One letter's height above the other: the rim first, if there is one, then the letters.
    Bitmap bitmap;
    int left = 0, bottom = 0, width = 0, height = 0;  // in pixels, where the letters belong

    // `starts` says where each line begins on its baseline, in pixels, y up. `scale` is pixels a unit.
    static TextPicture Draw(const TextLayout& layout, const std::vector<Vec2>& starts, float scale, float rim);
};

}  // namespace quenrel
