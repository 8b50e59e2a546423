/*
 * Names the three outcomes of a match with fixed numbers.
 */
#pragma once

namespace quenrel {

enum class MatchResult { Victory = 0, Defeat = 1, Draw = 2 };

}  // namespace quenrel
