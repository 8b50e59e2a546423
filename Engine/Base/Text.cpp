/*
 * Reads, writes and compares UTF-8 text by code point, with GLib supplying the Unicode tables.
 * Most functions walk the text through NextCodePoint, which shortens the caller's view and turns
 * each undecodable byte into U+FFFD, so broken input neither stops a loop nor fails. AppendUtf8 is
 * the way back to bytes.
 */
#include "Engine/Base/Text.h"

#include <glib.h>

#include <memory>

namespace quenrel {

// The text must not be empty, since at least one byte is removed.
char32_t NextCodePoint(std::string_view& text) {
    const gunichar c = g_utf8_get_char_validated(text.data(), static_cast<gssize>(text.size()));
    // GLib reports errors as -1 and -2, which as unsigned numbers lie above every code point.
    if (c >= 0x110000) {  // broken, cut off, or a zero byte
        text.remove_prefix(1);
        return 0xFFFD;
    }
    text.remove_prefix(static_cast<size_t>(g_utf8_skip[static_cast<guchar>(text[0])]));
    return c;
}

void AppendUtf8(std::string& text, char32_t codePoint) {
    char bytes[6];
    text.append(bytes, static_cast<size_t>(g_unichar_to_utf8(codePoint, bytes)));
}

std::u32string ToCodePoints(std::string_view text) {
    std::u32string result;
    // A code point takes at least one byte, so this is always enough.
    result.reserve(text.size());
    while (!text.empty()) result += NextCodePoint(text);
    return result;
}

std::string ToUtf8(std::u32string_view codePoints) {
    std::string result;
    result.reserve(codePoints.size());
    for (const char32_t c : codePoints) AppendUtf8(result, c);
    return result;
}

bool IsValidUtf8(std::string_view text) { return g_utf8_validate_len(text.data(), text.size(), nullptr); }

bool HasControlCharacter(std::string_view text) {
    while (!text.empty()) {
        const char32_t c = NextCodePoint(text);
        if (c < 0x20 || (c >= 0x7F && c < 0xA0) || c == 0x2028 || c == 0x2029) return true;
    }
    return false;
}

// Code points above 0xFFFF need a surrogate pair, hence 2; a broken byte counts as 1, like the
// U+FFFD it becomes.
size_t Utf16Length(std::string_view text) {
    size_t length = 0;
    while (!text.empty()) length += NextCodePoint(text) > 0xFFFF ? 2 : 1;
    return length;
}

bool IsWhiteSpace(char32_t c) {
    return (c >= 0x09 && c <= 0x0D) || c == 0x20 || c == 0x85 || c == 0xA0 || c == 0x1680 ||
           (c >= 0x2000 && c <= 0x200A) || c == 0x2028 || c == 0x2029 || c == 0x202F || c == 0x205F || c == 0x3000;
}

std::string_view Trim(std::string_view text) {
    while (!text.empty()) {
        // Reads ahead on a copy, so the first character to keep stays in the text.
        std::string_view rest = text;
        if (!IsWhiteSpace(NextCodePoint(rest))) break;
        text = rest;
    }
    size_t end = 0;  // just behind the last character that isn't white space
    // Goes forward because characters differ in length: for "a b " the end moves to 1, then to 3,
    // and the last space leaves it there.
    for (std::string_view rest = text; !rest.empty();) {
        if (!IsWhiteSpace(NextCodePoint(rest))) end = text.size() - rest.size();
    }
    return text.substr(0, end);
}

namespace {

// Takes ownership of a GLib string and frees it even if the copy throws; null gives an empty
// string.
std::string Taken(char* owned) {
    const std::unique_ptr<char, decltype(&g_free)> guard(owned, g_free);
    return owned ? std::string(owned) : std::string();
}

}  // namespace

std::string ToComposed(std::string_view text) {
    // GLib gives null for invalid text, which would come out empty; it is returned unchanged
    // instead.
    if (!IsValidUtf8(text)) return std::string(text);
    return Taken(g_utf8_normalize(text.data(), static_cast<gssize>(text.size()), G_NORMALIZE_NFC));
}

// Maps one code point to one without regard to locale, though the length in bytes may change.
std::string ToLowerInvariant(std::string_view text) {
    std::string result;
    while (!text.empty()) AppendUtf8(result, g_unichar_tolower(NextCodePoint(text)));
    return result;
}

std::string ToUpperInvariant(std::string_view text) {
    std::string result;
    while (!text.empty()) AppendUtf8(result, g_unichar_toupper(NextCodePoint(text)));
    return result;
}

bool IsLetterOrNumber(char32_t c) { return g_unichar_isalnum(c); }

bool IsJoinedArabic(char32_t c) { return (c >= 0xFB50 && c <= 0xFDFF) || (c >= 0xFE70 && c <= 0xFEFC); }

bool StartsWith(std::string_view text, std::string_view start) { return text.substr(0, start.size()) == start; }

std::string ReplaceAll(std::string text, std::string_view what, std::string_view with) {
    // An empty text is found at every place, so the loop would never end.
    if (what.empty()) return text;
    // Continues behind the replacement, so "a" to "aa" turns "aba" into "aabaa" and doesn't
    // replace its own output.
    for (size_t at = text.find(what); at != std::string::npos; at = text.find(what, at + with.size())) {
        text.replace(at, what.size(), with);
    }
    return text;
}

}  // namespace quenrel
