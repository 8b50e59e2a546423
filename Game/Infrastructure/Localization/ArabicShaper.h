#pragma once

#include <string>

namespace quenrel {

// Arabic as it is drawn from left to right: the letters joined, everything in the order in which it stands on the
// screen. Each line is put in order for itself. Tags stay around the characters that they were around.
std::string ShapeArabic(const std::string& text);

}  // namespace quenrel
