// The attributes `rect` and `pivot` of templates.
#include "Engine/Base/Text.h"
#include "Engine/Scene/FromText.h"
#include "Engine/UI/Rectangle.h"

namespace quenrel {

namespace {

struct Place {
    Vec2 at{0.5f, 0.5f};  // shares of the parent
    bool wide = false, tall = false, inset = false;
};

// Takes a word off the text that says where; false when the next one says something else.
bool TakeWord(std::string_view& text, Place& place) {
    const std::string_view word = text.substr(0, text.find(' '));
    if (word == "left") {
        place.at.x = 0;
    } else if (word == "right") {
        place.at.x = 1;
    } else if (word == "bottom") {
        place.at.y = 0;
    } else if (word == "top") {
        place.at.y = 1;
    } else if (word == "wide") {
        place.wide = true;
    } else if (word == "tall") {
        place.tall = true;
    } else if (word == "fill") {
        place.wide = place.tall = true;
    } else if (word == "inset") {
        place.inset = true;
    } else if (word != "middle") {
        return false;
    }
    text = Trim(text.substr(word.size()));
    return true;
}

}  // namespace

bool Rectangle::SetPlace(std::string_view text) {
    text = Trim(text);
    Place place;
    while (!text.empty() && TakeWord(text, place)) {
    }
    float n[4] = {};
    const size_t count = NumbersFromText(text, n);
    if (!text.empty() && count == 0) return false;

    if (place.inset) {
        if (count != 4) return false;
        SetAnchors({0, 0}, {1, 1});
        SetOffsets({n[0], n[3]}, {-n[1], -n[2]});
        return true;
    }
    const bool fills = place.wide && place.tall;
    if (count == 3 || (count < 2 && !fills)) return false;
    const Vec2 number{n[0], count == 1 ? n[0] : n[1]};  // a size, or a margin where the parent is filled
    const Vec2 shift{n[2], n[3]};
    const Vec2 from{place.wide ? 0 : place.at.x, place.tall ? 0 : place.at.y};
    const Vec2 to{place.wide ? 1 : place.at.x, place.tall ? 1 : place.at.y};
    const Vec2 min{place.wide ? number.x : -place.at.x * number.x, place.tall ? number.y : -place.at.y * number.y};
    const Vec2 max{place.wide ? -number.x : min.x + number.x, place.tall ? -number.y : min.y + number.y};
    SetAnchors(from, to);
    SetOffsets(min + shift, max + shift);
    return true;
}

bool Rectangle::MovePivot(std::string_view text) {
    text = Trim(text);
    Vec2 pivot;
    if (!FromText(text, pivot)) {
        Place place;
        while (!text.empty() && TakeWord(text, place)) {
        }
        if (!text.empty() || place.wide || place.tall || place.inset) return false;
        pivot = place.at;
    }
    MovePivot(pivot);
    return true;
}

}  // namespace quenrel
