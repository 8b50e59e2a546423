/*
 * Draws random numbers, ids and tokens from libsodium and hashes tokens for storage. The functions
 * that call the library directly start it first, so callers need no set-up. Tokens and hashes are
 * both 32 bytes, written as 64 hex digits.
 */
#include "Server/Accounts/Secrets.h"

#include <sodium.h>

#include <stdexcept>

namespace quenrel::server {

namespace {

using Bits = std::array<unsigned char, 32>;

void StartSodium() {
    // Calling this again is fine: sodium_init gives 1 when it has been done already, and -1 on
    // failure.
    if (sodium_init() < 0) throw std::runtime_error("This machine gives no random numbers");
}

std::string InHex(const Bits& bits) {
    // 65 characters: two for each of the 32 bytes, and the closing zero.
    char digits[2 * sizeof bits + 1];
    return sodium_bin2hex(digits, sizeof digits, bits.data(), bits.size());
}

}  // namespace

uint32_t RandomBelow(uint32_t bound) {
    StartSodium();
    // Uniform for bounds that aren't powers of two as well, which a plain remainder would not be.
    return randombytes_uniform(bound);
}

std::string RandomText(size_t length, std::string_view alphabet) {
    std::string text;
    while (text.size() < length) text += alphabet[RandomBelow(static_cast<uint32_t>(alphabet.size()))];
    return text;
}

std::string NewId() { return RandomText(28, "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789"); }

std::string NewToken() {
    StartSodium();
    Bits bits;
    randombytes_buf(bits.data(), bits.size());
    return InHex(bits);
}

std::string HashOf(std::string_view token) {
    StartSodium();
    Bits hash;
    crypto_generichash(hash.data(), hash.size(), reinterpret_cast<const unsigned char*>(token.data()), token.size(),
                       nullptr, 0);
    return InHex(hash);
}

}  // namespace quenrel::server
