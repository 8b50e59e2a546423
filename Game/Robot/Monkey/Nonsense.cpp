/*
 * Makes random text and links out of fixed pieces, now and then spoiling the result or passing on
 * something heard from another player. AnyLink builds on AnyText for its values and on Spoil for
 * its damage. Chance comes only from the Dice handed in, so another draw, or a changed order of
 * draws, shifts what comes after it.
 */
#include "Game/Robot/Monkey/Nonsense.h"

namespace quenrel {

namespace {

constexpr const char* kTexts[] = {"",
                                  " ",
                                  "Tigers",
                                  "4711",
                                  "-1",
                                  "JQ-",
                                  "JQ-AAAAAA",
                                  "WaterAndFire",
                                  "<b><size=9999>big",
                                  "</color><",
                                  "{0} {} %s%n",
                                  "\"';--\\",
                                  "../../etc/passwd",
                                  "%00%ff%",
                                  "a&b=c#d?",
                                  "مرحبا abc ١٢٣",
                                  "\u202Eright to left",
                                  "こんにちは",
                                  "👨‍👩‍👧🎨",
                                  "e\u0301\u0301\u0301\u0301\u200B"};

// The one added to the size lets the place be the very end and gives an empty text a valid range:
// "abc" has four places, 0 to 3. Cutting at 3 leaves it whole.
std::string Spoil(Dice& dice, std::string text) {
    const size_t at = dice.Below(text.size() + 1);
    switch (dice.Below(4)) {
        case 0:
            return text.substr(0, at);
        case 1:
            return text.insert(at, dice.Of(kTexts));
        case 2:
            // A lone byte may land inside a multi-byte character, so the result need not be valid
            // UTF-8.
            return text.insert(at, 1, static_cast<char>(dice.Below(256)));
        default:
            return text.insert(at, 5000, 'W');
    }
}

}  // namespace

std::string AnyText(Dice& dice, const std::string& heard) {
    if (dice.OneIn(4)) return heard;
    std::string text = dice.Of(kTexts);
    // Six doublings repeat the text 64 times: "Tigers" grows to 384 characters, while the empty
    // text stays empty.
    for (int doublings = dice.OneIn(6) ? 6 : 0; doublings > 0; --doublings) text += text;
    return text;
}

std::string AnyLink(Dice& dice, const std::string& heard) {
    constexpr const char* kStarts[] = {"quenrel://join?",
                                       "quenrel://join/?",
                                       "http://quenrel.test/join?",
                                       "https://elsewhere.test/join?",
                                       "file:///",
                                       ""};
    constexpr const char* kKeys[] = {"invite=", "pwd=", "did=", "friendCode=", "=", ""};
    if (!heard.empty() && !dice.OneIn(3)) return dice.OneIn(2) ? heard : Spoil(dice, heard);
    std::string link = dice.Of(kStarts);
    for (int left = dice.Below(5); left > 0; --left) {
        link += dice.Of(kKeys);
        // Nothing heard is passed on here, so the quarter of cases that would repeat it give an
        // empty value.
        link += AnyText(dice, "") + "&";
    }
    return dice.OneIn(4) ? Spoil(dice, link) : link;
}

}  // namespace quenrel
