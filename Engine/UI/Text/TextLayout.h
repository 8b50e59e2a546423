// A text broken into lines that fit into a box: shrunk as far as allowed, and cut with "…" when even that doesn't help.
// All measures are canvas units.
#pragma once

#include <pango/pango.h>

#include <memory>
#include <vector>

#include "Engine/Base/Math.h"
#include "Engine/UI/Text/RichText.h"

namespace quenrel {

struct TextStyle {
    float size = 40, smallest = 28;
    bool bold = true, wraps = true, rightToLeft = false;
    float heading = 0;  // the largest size of the first paragraph, where it has one of its own

    bool operator==(const TextStyle&) const = default;
};

class TextLayout {
public:
    TextLayout(const RichText& text, const TextStyle& style, Vec2 room);

    struct Line {
        PangoLayoutLine* line;
        float width;
        float bottom, baseline;  // from the bottom of the block of lines
    };
    const std::vector<Line>& Lines() const { return _lines; }
    Vec2 Size() const { return _size; }
    float SmallestSize() const { return _smallestSize; }  // of its letters
    bool IsCut() const { return _isCut; }                 // at its end, or in the middle of a word
    // The text as it was laid out: the spans' bytes are those of the lines.
    const RichText& Text() const { return _text; }

private:
    void Break(const RichText& text, float fontSize, Vec2 room, bool cut);
    bool Fits(Vec2 room) const;

    TextStyle _style;
    RichText _text;
    Vec2 _size;
    float _smallestSize = 0;
    bool _isCut = false;
    std::vector<Line> _lines;
    std::shared_ptr<PangoLayout> _layout;
};

}  // namespace quenrel
