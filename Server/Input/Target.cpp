/*
 * Splits a request's target at the first question mark and looks up parameters in what follows.
 * Keys and values are cut apart while still escaped, and only the value is unescaped at the end,
 * so %26 inside a value doesn't separate.
 */
#include "Server/Input/Target.h"

#include <charconv>

#include "Engine/Base/Text.h"

namespace quenrel::server {

namespace {

// Takes what stands before the separator, and the separator, off the text.
std::string_view TakeUntil(std::string_view& text, char separator) {
    const std::string_view taken = text.substr(0, text.find(separator));
    // Without a separator there is no extra byte to remove: "b" loses 1, not 2, and ends up empty.
    text.remove_prefix(std::min(taken.size() + 1, text.size()));
    return taken;
}

}  // namespace

// `path` is declared before `query` and so is initialised first; that cuts `target` down to the
// query.
Target::Target(std::string_view target) : path(TakeUntil(target, '?')), query(target) {}

std::optional<std::string_view> Target::PathAfter(std::string_view start) const {
    if (!path.starts_with(start)) return std::nullopt;
    return path.substr(start.size());
}

std::string Target::Parameter(std::string_view key) const {
    for (std::string_view rest = query; !rest.empty();) {
        std::string_view pair = TakeUntil(rest, '&');
        // Plus signs are replaced first, so that an escaped one stays: a+b%2Bc gives "a b+c". Of
        // equal keys the first wins.
        if (TakeUntil(pair, '=') == key) return Unescape(ReplaceAll(std::string(pair), "+", " "));
    }
    return "";
}

std::string Unescape(std::string_view text) {
    std::string plain;
    while (!text.empty()) {
        uint8_t byte = 0;
        const char* at = text.data();
        // In %2G the number ends after one digit, so the percent sign is kept.
        const bool escaped = *at == '%' && text.size() >= 3 && std::from_chars(at + 1, at + 3, byte, 16).ptr == at + 3;
        plain += escaped ? static_cast<char>(byte) : *at;
        text.remove_prefix(escaped ? 3 : 1);
    }
    return plain;
}

bool IsMadeOf(std::string_view text, std::string_view others) {
    return std::ranges::all_of(text, [&](char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') ||
               others.find(c) != others.npos;
    });
}

}  // namespace quenrel::server
