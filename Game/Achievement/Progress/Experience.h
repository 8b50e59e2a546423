#pragma once

#include <algorithm>

#include "Engine/Base/Math.h"

namespace quenrel {

// What a drawing earns, alone or in a match: 5 for finishing, and up to 10 for lines that fit. Accuracy is 0..1.
inline int ExperienceFor(size_t lineCount, float accuracy) {
    return 5 + RoundHalfEven(accuracy * static_cast<float>(std::min<size_t>(lineCount, 10)));
}

}  // namespace quenrel
