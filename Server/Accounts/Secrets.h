// What nobody may guess, and how it is kept.
#pragma once

#include <string>
#include <string_view>

namespace quenrel::server {

uint32_t RandomBelow(uint32_t bound);
std::string RandomText(size_t length, std::string_view alphabet);
std::string NewId();     // 28 letters and digits
std::string NewToken();  // 256 bits

// Tokens are too random to be found by trying, so a quick hash without salt keeps them well.
std::string HashOf(std::string_view token);

}  // namespace quenrel::server
