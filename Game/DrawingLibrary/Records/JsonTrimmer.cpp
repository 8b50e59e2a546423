/*
 * Shortens long decimals by copying the kept stretches of the text to the left within the same
 * buffer, in one pass.
 */
#include "Game/DrawingLibrary/Records/JsonTrimmer.h"

#include <algorithm>

namespace quenrel {

namespace {

bool IsDigit(char c) { return c >= '0' && c <= '9'; }

}  // namespace

// Moves the text together in its own place: uploads have megabytes of numbers.
std::string JsonTrimmer::TrimFloats(std::string json) {
    size_t read = 0, written = 0;
    const auto keepUpTo = [&](size_t end) {
        std::copy(json.data() + read, json.data() + end, json.data() + written);
        written += end - read;
    };
    for (size_t point = json.find('.'); point != std::string::npos; point = json.find('.', point + 1)) {
        // After a cut, the character before read is a digit already dropped, so a point right
        // there has no whole part of its own.
        if (point == read || !IsDigit(json[point - 1])) continue;
        size_t end = point + 1;
        while (end < json.size() && IsDigit(json[end])) ++end;
        // point + 5 is just past the fourth decimal: "0.33333334" has its point at 1 and is kept
        // up to 6.
        if (end <= point + 5) continue;
        keepUpTo(point + 5);
        read = end;
    }
    keepUpTo(json.size());
    json.resize(written);
    return json;
}

}  // namespace quenrel
