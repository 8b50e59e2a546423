#include "Game/Infrastructure/Localization/LineEnds.h"

#include <algorithm>
#include <array>

#include "Engine/Base/Text.h"

namespace quenrel {

namespace {

constexpr std::array kBindShortWords = {"cs", "pl", "ru", "uk"};
constexpr std::u32string_view kMarksApart = U":;?!»–—";
constexpr char32_t kSpace = U'\u00A0', kHyphen = U'\u2011';

}  // namespace

std::string BindWords(const std::string& text, const std::string& languageCode) {
    const bool bindsShortWords = std::ranges::count(kBindShortWords, languageCode) > 0;
    const std::u32string_view edge = U"  ";  // no letter at either end has to look for its neighbours
    std::u32string bound = std::u32string(edge) + ToCodePoints(text) + std::u32string(edge);
    const auto isLetter = [&](size_t at) { return IsLetterOrNumber(bound[at]) || bound[at] == U'’'; };  // "ім’я"
    const auto isLoneLetter = [&](size_t at) { return isLetter(at) && !isLetter(at - 1) && !isLetter(at + 1); };
    for (size_t i = edge.size(); i < bound.size() - edge.size(); ++i) {
        if (bound[i] == U' ') {
            const bool isAfterShortWord = bindsShortWords && isLoneLetter(i - 1);
            if (isAfterShortWord || kMarksApart.find(bound[i + 1]) != kMarksApart.npos) bound[i] = kSpace;
        } else if (bound[i] == U'-' && isLetter(i + 1)) {
            if (!isLetter(i - 1) || isLoneLetter(i - 1) || isLoneLetter(i + 1)) bound[i] = kHyphen;
        }
    }
    return ToUtf8(std::u32string_view(bound).substr(edge.size(), bound.size() - 2 * edge.size()));
}

}  // namespace quenrel
