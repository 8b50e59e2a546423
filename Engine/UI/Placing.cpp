#include "Engine/UI/Placing.h"

#include "Engine/Base/Text.h"
#include "Engine/Scene/FromText.h"

namespace quenrel {

namespace {

struct Words {
    Vec2 at{0.5f, 0.5f};  // shares of the parent
    bool wide = false, tall = false, inset = false, half = false;
};

// Takes the words off the front of the text, up to the first that says something else.
Words TakeWords(std::string_view& text) {
    Words words;
    for (text = Trim(text);; text = Trim(text)) {
        const std::string_view word = text.substr(0, text.find(' '));
        if (word == "left") {
            words.at.x = 0;
        } else if (word == "right") {
            words.at.x = 1;
        } else if (word == "bottom") {
            words.at.y = 0;
        } else if (word == "top") {
            words.at.y = 1;
        } else if (word == "wide") {
            words.wide = true;
        } else if (word == "tall") {
            words.tall = true;
        } else if (word == "fill") {
            words.wide = words.tall = true;
        } else if (word == "inset") {
            words.inset = true;
        } else if (word == "half") {
            words.half = true;
        } else {
            return words;
        }
        text.remove_prefix(word.size());
    }
}

// Along one direction: from `min` to `max` away from the anchors at both ends.
struct Span {
    float anchorMin, anchorMax, min, max;
};
Span SpanOf(bool stretches, float at, float number, float shift) {
    if (stretches) return {0, 1, number + shift, shift - number};     // a margin
    return {at, at, shift - at * number, shift + (1 - at) * number};  // a length
}

}  // namespace

bool FromText(std::string_view text, Placing& value) {
    const Words words = TakeWords(text);
    float n[4] = {};
    const size_t count = NumbersFromText(text, n);
    if (!text.empty() && count == 0) return false;
    if (words.inset) {
        value = {{0, 0}, {1, 1}, {n[0], n[3]}, {-n[1], -n[2]}};
        return count == 4;
    }
    if (words.half) {
        value = {{0.25f, 0.25f}, {0.75f, 0.75f}, {}, {}};
        return text.empty();
    }
    if (count == 3 || (count < 2 && !(words.wide && words.tall))) return false;
    const Span x = SpanOf(words.wide, words.at.x, n[0], n[2]);
    const Span y = SpanOf(words.tall, words.at.y, count == 1 ? n[0] : n[1], n[3]);
    value = {{x.anchorMin, y.anchorMin}, {x.anchorMax, y.anchorMax}, {x.min, y.min}, {x.max, y.max}};
    return true;
}

bool PivotFromText(std::string_view text, Vec2& pivot) {
    if (FromText(text, pivot)) return true;
    const Words words = TakeWords(text);
    pivot = words.at;
    return text.empty() && !words.wide && !words.tall && !words.inset && !words.half;
}

}  // namespace quenrel
