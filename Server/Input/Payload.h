// A JSON object from a stranger. Whatever is wrong with it, or missing from it, throws a Refusal: invalid-argument.
#pragma once

#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <string_view>
#include <vector>

namespace quenrel::server {

inline constexpr int kDeepestJson = 32;

class Payload {
public:
    static Payload Parse(std::string_view text, int deepest = kDeepestJson);
    static void Check(std::string_view text);  // as Parse, but keeps nothing

    // Valid UTF-8 without NUL, where a database would cut it.
    const std::string& Text(const char* key, size_t mostBytes = std::string::npos) const;
    int64_t Number(const char* key) const;  // without its fraction
    Payload Object(const char* key) const;
    std::vector<Payload> Objects(const char* key) const;

    std::string Json() const;  // on one line, and fit for any reader

private:
    explicit Payload(std::shared_ptr<const nlohmann::json> object) : _object(std::move(object)) {}

    std::shared_ptr<const nlohmann::json> _object;  // keeps the whole document alive
};

}  // namespace quenrel::server
