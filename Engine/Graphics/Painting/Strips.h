// Strokes that are drawn onto a picture strip by strip, as far as each frame has time for it: a single one may take
// longer than a frame should.
#pragma once

#include "Engine/Graphics/Painting/Item.h"

namespace quenrel {

// What is yet to be drawn of a picture.
struct Strips {
    std::vector<Rect> left;
    Rect strip;        // the lowest of the last one, which is being drawn
    size_t drawn = 0;  // so many strokes are on that strip
};

// In pixels of plain ink, as Item::Work has it.
float WorkOf(std::span<const Item* const> items, const View& view, const Rect& part);

// Draws them onto the present target, which shows this view, as long as there is work to spare. True when nothing is
// left.
bool DrawStrips(std::span<const Item* const> items, const View& view, Strips& strips, bool isOnTop, float& spareWork);

}  // namespace quenrel
