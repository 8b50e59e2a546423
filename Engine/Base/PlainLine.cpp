#include "Engine/Base/PlainLine.h"

#include <glib.h>

#include "Engine/Base/Text.h"

namespace quenrel {

namespace {

// By one joined letter a label would take the whole text for one in display order, and turn it around.
std::u32string WithArabicAsTyped(std::string_view text) {
    std::u32string typed;
    for (const char32_t letter : ToCodePoints(text)) {
        std::array<gunichar, G_UNICHAR_MAX_DECOMPOSITION_LENGTH> parts{letter};
        const size_t count =
            IsJoinedArabic(letter) ? g_unichar_fully_decompose(letter, true, parts.data(), parts.size()) : 1;
        std::copy_if(parts.begin(), parts.begin() + count, std::back_inserter(typed), std::not_fn(IsJoinedArabic));
    }
    return typed;
}

}  // namespace

bool CanBeSeen(std::string_view text) {
    // Hangul fillers, an empty Braille cell, an object's place, an empty note head, blank hieroglyphs.
    constexpr std::u32string_view kBlankLetters = U"\u115F\u1160\u3164\uFFA0\u2800\uFFFC\U0001D159\U00013441\U00013442";
    while (!text.empty()) {
        const char32_t c = NextCodePoint(text);
        if (g_unichar_isgraph(c) && !g_unichar_ismark(c) && kBlankLetters.find(c) == kBlankLetters.npos) return true;
    }
    return false;
}

std::string PlainLine(std::string_view text) {
    constexpr int kMostMarks = 3;  // on one letter, as in a fully vowelled Arabic name
    const auto setsDirection = [](char32_t c) {
        return c == 0x061C || c == 0x200E || c == 0x200F || (c >= 0x202A && c <= 0x202E) ||
               (c >= 0x2066 && c <= 0x2069);
    };
    std::string line;
    int marks = 0;
    for (const char32_t letter : WithArabicAsTyped(text)) {
        marks = g_unichar_ismark(letter) ? marks + 1 : 0;
        if (marks > kMostMarks || setsDirection(letter)) continue;
        const bool isControl = letter < 0x20 || (letter >= 0x7F && letter < 0xA0);
        AppendUtf8(line, isControl || IsWhiteSpace(letter) ? U' ' : letter);
    }
    return CanBeSeen(line) ? line : "";
}

}  // namespace quenrel
