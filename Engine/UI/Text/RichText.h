// Texts with tags: <b>, <i> and <color=...>, each with its end tag. Any other "<" is a letter.
// Only the first 8 KB are read.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Base/Color.h"

namespace quenrel {

struct RichText {
    struct Span {
        size_t start, end;  // bytes of `text`
        bool bold = false, italic = false;
        std::optional<Color> color;
    };
    std::string text;
    std::vector<Span> spans;
    // Arabic letters in their joined forms: somebody brought the text into the order in which it is seen, left to
    // right.
    bool isInDisplayOrder = false;

    static RichText Parse(std::string_view source, bool markup);
    // Adds a part of another text, with what lies in its spans.
    void Append(const RichText& other, size_t start, size_t end);
};

}  // namespace quenrel
