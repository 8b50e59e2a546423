#include "Engine/Base/PlainLine.h"

#include <glib.h>

#include "Engine/Base/Text.h"

namespace quenrel {

std::string PlainLine(std::string_view text) {
    constexpr int kMostMarks = 3;  // on one letter, as in a fully vowelled Arabic name
    const auto setsDirection = [](char32_t c) {
        return c == 0x061C || c == 0x200E || c == 0x200F || (c >= 0x202A && c <= 0x202E) ||
               (c >= 0x2066 && c <= 0x2069);
    };
    std::string line;
    int marks = 0;
    for (const char32_t letter : ToCodePoints(text)) {
        marks = g_unichar_ismark(letter) ? marks + 1 : 0;
        if (marks > kMostMarks || setsDirection(letter)) continue;
        const bool isControl = letter < 0x20 || (letter >= 0x7F && letter < 0xA0);
        AppendUtf8(line, isControl || IsWhiteSpace(letter) ? U' ' : letter);
    }
    return line;
}

}  // namespace quenrel
