// Reads the server's loosely typed answers, and forgives what it can. `dict` may be any value: what is no map has no
// keys. What is missing, null or makes no sense gives the fallback.
#pragma once

#include <nlohmann/json.hpp>
#include <string>
#include <string_view>

namespace quenrel {

struct FirebaseValue {
    using Value = nlohmann::json;

    // True also for a key that holds null.
    static bool TryGetValue(const Value& dict, std::string_view key, Value& value);
    static const Value& At(const Value& dict, std::string_view key);  // null when it is missing

    static std::string AsString(const Value& dict, std::string_view key, std::string fallback = {});
    static int64_t AsLong(const Value& dict, std::string_view key, int64_t fallback = 0);  // cut toward zero
    static bool AsBool(const Value& dict, std::string_view key, bool fallback = false);
    static constexpr size_t LongestList = 500;  // the server has none longer
    // At most that many items. Null, which a loop walks like an empty list, for a text or scalar. A map gives an item
    // an entry, none of them a map.
    static Value AsList(const Value& dict, std::string_view key);
    static Value AsDict(const Value& value);  // an empty map for what is none
};

}  // namespace quenrel
