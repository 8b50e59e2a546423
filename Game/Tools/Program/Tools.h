#pragma once

#include <string>
#include <vector>

namespace quenrel {

// All of quenrel-tools: the first word names the tool. Gives the exit code.
int RunTools(const std::vector<std::string>& words);

}  // namespace quenrel
