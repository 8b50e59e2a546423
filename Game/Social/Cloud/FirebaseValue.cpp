#include "Game/Social/Cloud/FirebaseValue.h"

#include <fmt/format.h>

#include <charconv>
#include <limits>

#include "Engine/Base/Text.h"

namespace quenrel {

namespace {

using Value = FirebaseValue::Value;

std::string TextOf(const Value& value) {
    if (value.is_string()) return value.get<std::string>();
    if (value.is_boolean()) return value.get<bool>() ? "True" : "False";
    if (value.is_number_float()) return fmt::format("{}", value.get<double>());
    return value.dump(-1, ' ', false, Value::error_handler_t::replace);
}

std::optional<int64_t> IntegerIn(std::string_view text) {
    text = Trim(text);
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    int64_t number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return number;
}

}  // namespace

bool FirebaseValue::TryGetValue(const Value& dict, std::string_view key, Value& value) {
    value = At(dict, key);
    return dict.contains(key);
}

const Value& FirebaseValue::At(const Value& dict, std::string_view key) {
    static const Value none;
    const auto found = dict.find(key);
    return found == dict.end() ? none : *found;
}

std::string FirebaseValue::AsString(const Value& dict, std::string_view key, std::string fallback) {
    const Value& value = At(dict, key);
    return key.empty() || value.is_null() ? std::move(fallback) : TextOf(value);
}

int64_t FirebaseValue::AsLong(const Value& dict, std::string_view key, int64_t fallback) {
    const Value& value = At(dict, key);
    if (!value.is_number_float()) return IntegerIn(TextOf(value)).value_or(fallback);
    const double number = value.get<double>();
    return std::abs(number) < 0x1p63 ? static_cast<int64_t>(number) : fallback;
}

bool FirebaseValue::AsBool(const Value& dict, std::string_view key, bool fallback) {
    const Value& value = At(dict, key);
    if (value.is_number()) return std::abs(value.get<double>()) > std::numeric_limits<double>::denorm_min();
    const std::string text = ToLowerInvariant(Trim(TextOf(value)));
    if (text == "true" || text == "false") return text == "true";
    const std::optional<int64_t> number = IntegerIn(text);
    return number ? *number != 0 : fallback;
}

Value FirebaseValue::AsList(const Value& dict, std::string_view key) {
    const Value& value = At(dict, key);
    if (!value.is_structured()) return Value();
    Value entries = Value::array();
    for (const auto& entry : value.items()) {
        if (entries.size() == LongestList) break;
        entries.push_back(value.is_array() ? entry.value()
                                           : Value("[" + entry.key() + ", " + TextOf(entry.value()) + "]"));
    }
    return entries;
}

Value FirebaseValue::AsDict(const Value& value) { return value.is_object() ? value : Value::object(); }

}  // namespace quenrel
