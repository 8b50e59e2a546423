// What properties and the arguments of calls are made of. A value arrives with the type it was sent with.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <variant>

namespace quenrel {

// None stands for null and for the lists and objects that this game never sends.
using RoomValue = std::variant<std::monostate, bool, int64_t, double, std::string>;
using Properties = std::map<std::string, RoomValue, std::less<>>;

// None when the key is missing or holds another type.
template <class T>
const T* FindProperty(const Properties& properties, std::string_view key) {
    const auto found = properties.find(key);
    return found == properties.end() ? nullptr : std::get_if<T>(&found->second);
}

// Only a bool is true, never a text or a number.
inline bool IsPropertyTrue(const Properties& properties, std::string_view key) {
    const bool* value = FindProperty<bool>(properties, key);
    return value && *value;
}

// Empty unless it is a text.
inline std::string PropertyText(const Properties& properties, std::string_view key) {
    const std::string* text = FindProperty<std::string>(properties, key);
    return text ? *text : std::string();
}

}  // namespace quenrel
