#pragma once

#include <string>
#include <string_view>

namespace quenrel {

// Another player's words on one line, without what could break it, turn it around, or pile up over its neighbours.
std::string PlainLine(std::string_view text);

}  // namespace quenrel
