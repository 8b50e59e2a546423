#include "Game/Infrastructure/Localization/ArabicShaper.h"

#include <fribidi.h>

#include <algorithm>
#include <numeric>
#include <vector>

#include "Engine/Base/Text.h"

namespace quenrel {

namespace {

using Tags = std::vector<std::u32string>;  // those open at a character, outermost first

struct Letter {
    char32_t codePoint;
    Tags tags;
};

// "b" of both "<b>" and "</b>", "color" of "<color=#FFC933>".
std::u32string NameOf(const std::u32string& tag) {
    const size_t start = tag[1] == U'/' ? 2 : 1;
    return tag.substr(start, tag.find_first_of(U"= >", start) - start);
}

std::vector<Letter> TakeTagsOut(const std::u32string& text) {
    std::vector<Letter> letters;
    Tags open;
    for (size_t i = 0; i < text.size(); ++i) {
        const size_t end = text[i] == U'<' ? text.find(U'>', i) : text.npos;
        if (end == text.npos) {
            letters.push_back({text[i], open});
            continue;
        }
        const std::u32string tag = text.substr(i, end - i + 1);
        if (tag[1] != U'/') {
            open.push_back(tag);
        } else {
            const auto opened = std::find_if(open.rbegin(), open.rend(),
                                             [&](const std::u32string& other) { return NameOf(other) == NameOf(tag); });
            if (opened != open.rend()) open.erase(std::next(opened).base());
        }
        i = end;
    }
    return letters;
}

// Joins the letters of one line and puts them in display order.
void ArrangeLine(std::vector<Letter>& line) {
    const auto count = static_cast<FriBidiStrIndex>(line.size());
    std::vector<FriBidiChar> text(line.size());
    std::ranges::transform(line, text.begin(), &Letter::codePoint);

    std::vector<FriBidiCharType> types(line.size());
    std::vector<FriBidiBracketType> brackets(line.size());
    std::vector<FriBidiLevel> levels(line.size());
    std::vector<FriBidiArabicProp> joining(line.size());
    FriBidiParType direction = FRIBIDI_PAR_RTL;
    fribidi_get_bidi_types(text.data(), count, types.data());
    // One without Arabic stays as it is: friends type a room's password as they see it.
    if (std::ranges::none_of(types, [](FriBidiCharType type) { return FRIBIDI_IS_RTL(type); })) return;
    fribidi_get_bracket_types(text.data(), count, types.data(), brackets.data());
    if (!fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), count, &direction, levels.data())) return;
    fribidi_get_joining_types(text.data(), count, joining.data());
    fribidi_join_arabic(types.data(), count, levels.data(), joining.data());
    fribidi_shape(FRIBIDI_FLAGS_DEFAULT | FRIBIDI_FLAGS_ARABIC, levels.data(), count, joining.data(), text.data());

    // A Latin name that broke within an Arabic sentence would end on the line before the one it begins on.
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == U' ' && !FRIBIDI_LEVEL_IS_RTL(levels[i])) text[i] = U'\u00A0';
    }

    std::vector<FriBidiStrIndex> places(line.size());
    std::iota(places.begin(), places.end(), 0);
    if (!fribidi_reorder_line(FRIBIDI_FLAGS_DEFAULT, types.data(), count, 0, direction, levels.data(), text.data(),
                              places.data())) {
        return;
    }

    std::vector<Letter> arranged;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == FRIBIDI_CHAR_FILL) continue;  // two letters became one
        arranged.push_back({text[i], std::move(line[static_cast<size_t>(places[i])].tags)});
    }
    line = std::move(arranged);
}

void ChangeTags(std::u32string& text, Tags& open, const Tags& wanted) {
    const size_t common = static_cast<size_t>(std::ranges::mismatch(open, wanted).in1 - open.begin());
    for (size_t i = open.size(); i > common; --i) text += U"</" + NameOf(open[i - 1]) + U">";
    for (size_t i = common; i < wanted.size(); ++i) text += wanted[i];
    open = wanted;
}

}  // namespace

std::string ShapeArabic(const std::string& text) {
    const std::vector<Letter> letters = TakeTagsOut(ToCodePoints(text));
    std::u32string shaped;
    Tags open;
    for (auto start = letters.begin(); start != letters.end();) {
        const auto end = std::ranges::find(start, letters.end(), U'\n', &Letter::codePoint);
        std::vector<Letter> line(start, end);
        if (!line.empty()) ArrangeLine(line);
        if (end != letters.end()) line.push_back(*end);
        for (const Letter& letter : line) {
            ChangeTags(shaped, open, letter.tags);
            shaped += letter.codePoint;
        }
        start = end == letters.end() ? end : std::next(end);
    }
    ChangeTags(shaped, open, {});
    return ToUtf8(shaped);
}

}  // namespace quenrel
