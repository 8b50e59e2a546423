#pragma once

#include <string>

namespace quenrel {

struct JsonTrimmer {
    // Cuts every number in the text after its fourth decimal, without rounding.
    static std::string TrimFloats(std::string json);
};

}  // namespace quenrel
