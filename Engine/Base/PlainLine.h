#pragma once

#include <string>
#include <string_view>

namespace quenrel {

// Another player's words on one line, without what could break it, turn it around, or pile up over its neighbours.
// Empty if nothing of them can be seen.
std::string PlainLine(std::string_view text);

// Not for a text of spaces, of marks without a letter to stand on, or of letters that are drawn as nothing.
bool CanBeSeen(std::string_view text);

}  // namespace quenrel
