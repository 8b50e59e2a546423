// Values as people write them in templates: FromText(text, value) is false when the text makes no sense.
//
// Folders add overloads for their own types (a sprite by its key), found by the type's namespace. Enumerations need
// none: they are written by their names.
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Base/Color.h"
#include "Engine/Base/Enums.h"
#include "Engine/Base/Math.h"

namespace quenrel {

bool FromText(std::string_view text, bool& value);  // "true", "false"
bool FromText(std::string_view text, int& value);
bool FromText(std::string_view text, uint32_t& value);
bool FromText(std::string_view text, float& value);
bool FromText(std::string_view text, std::string& value);
bool FromText(std::string_view text, Vec2& value);   // "1 2", or "1" for both
bool FromText(std::string_view text, Vec3& value);   // "1 2 3", "1 2" with z = 0, or "1" for all three
bool FromText(std::string_view text, Color& value);  // "#FFC933", or "Sun" or "Sun 0.6" by Resources/UI/Colors.json

template <class E>
    requires std::is_enum_v<E>
bool FromText(std::string_view text, E& value) {
    const std::optional<E> found = EnumFromName<E>(text);
    value = found.value_or(value);
    return found.has_value();
}

// The next part of the text up to a comma, without blanks around it. Takes it off the text.
std::string_view TakeItem(std::string_view& text);

template <class T>
bool FromText(std::string_view text, std::vector<T>& values) {  // "Sun, Coral, Leaf"
    values.clear();
    while (!text.empty()) {
        if (!FromText(TakeItem(text), values.emplace_back())) return false;
    }
    return true;
}

// Reads numbers with blanks between them and says how many there were; 0 when there is anything else, or too many.
size_t NumbersFromText(std::string_view text, std::span<float> numbers);

}  // namespace quenrel
