// Text is UTF-8 everywhere. Some rules of the game count in 16-bit units or ask for Unicode properties.
#pragma once

#include <string>
#include <string_view>

namespace quenrel {

// Takes the next code point off the front of the text; U+FFFD for each broken byte. The text must not be empty.
char32_t NextCodePoint(std::string_view& text);
void AppendUtf8(std::string& text, char32_t codePoint);
std::u32string ToCodePoints(std::string_view text);
std::string ToUtf8(std::u32string_view codePoints);
bool IsValidUtf8(std::string_view text);
bool HasControlCharacter(std::string_view text);  // such as a line break, or what a terminal would obey

size_t Utf16Length(std::string_view text);

bool IsWhiteSpace(char32_t codePoint);
std::string_view Trim(std::string_view text);
// Empty or nothing but white space.
inline bool IsBlank(std::string_view text) { return Trim(text).empty(); }

std::string ToComposed(std::string_view text);        // Unicode normalisation form C
std::string ToLowerInvariant(std::string_view text);  // independent of the language
std::string ToUpperInvariant(std::string_view text);
bool IsLetterOrNumber(char32_t codePoint);  // Unicode categories L and N
bool IsJoinedArabic(char32_t codePoint);    // in the form that a letter takes within a word

bool StartsWith(std::string_view text, std::string_view start);
std::string ReplaceAll(std::string text, std::string_view what, std::string_view with);

}  // namespace quenrel
