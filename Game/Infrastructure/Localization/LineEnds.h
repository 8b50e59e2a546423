#pragma once

#include <string>

namespace quenrel {

// A translator's text with the spaces and hyphens at which no line may end: before a colon or dash that stands apart,
// in "-code" and "s-a", and in some languages after a word of one letter. Labels break their lines anywhere else.
std::string BindWords(const std::string& text, const std::string& languageCode);

}  // namespace quenrel
