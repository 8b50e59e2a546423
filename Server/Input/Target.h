// The path and the query of a request. It looks into the text that it was made from.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace quenrel::server {

struct Target {
    explicit Target(std::string_view target);

    std::optional<std::string_view> PathAfter(std::string_view start) const;  // none when it starts otherwise
    std::string Parameter(std::string_view key) const;                        // unescaped; empty when it is missing

    std::string_view path, query;  // as sent: an escaped slash must not count as one
};

// %2F becomes a slash. A percent sign without two digits stays.
std::string Unescape(std::string_view text);

// Nothing but ASCII letters, digits and these others.
bool IsMadeOf(std::string_view text, std::string_view others);

}  // namespace quenrel::server
