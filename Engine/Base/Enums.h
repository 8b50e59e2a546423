// The names of enumerators as they stand in the code: files that people write say "Contour", not 1.
// Known are the names of values from -1 to 126.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string_view>
#include <type_traits>
#include <utility>

namespace quenrel {

namespace detail {

constexpr int kFirstNamed = -1;
constexpr int kNamedCount = 128;

// The compiler writes the value into this function's own name: "... [Value = quenrel::Ease::OutQuad]", or
// "... [Value = (quenrel::Ease)99]" where there is no enumerator.
template <auto Value>
constexpr std::string_view EnumeratorName() {
    const std::string_view text = __PRETTY_FUNCTION__;
    const std::string_view value = text.substr(text.rfind('=') + 2);
    if (value[0] == '(') return {};
    return value.substr(value.rfind(':') + 1, value.size() - value.rfind(':') - 2);
}

template <class E, int... I>
constexpr std::array<std::string_view, kNamedCount> EnumeratorNames(std::integer_sequence<int, I...>) {
    return {EnumeratorName<static_cast<E>(I + kFirstNamed)>()...};
}
template <class E>
inline constexpr auto kEnumeratorNames = EnumeratorNames<E>(std::make_integer_sequence<int, kNamedCount>());

}  // namespace detail

// Empty for a value that has none.
template <class E>
std::string_view EnumName(E value) {
    const auto index = static_cast<int64_t>(value) - detail::kFirstNamed;
    return index >= 0 && index < detail::kNamedCount ? detail::kEnumeratorNames<E>[static_cast<size_t>(index)]
                                                     : std::string_view();
}

template <class E>
std::optional<E> EnumFromName(std::string_view name) {
    for (int i = 0; i < detail::kNamedCount && !name.empty(); ++i) {
        if (detail::kEnumeratorNames<E>[static_cast<size_t>(i)] == name) return static_cast<E>(i + detail::kFirstNamed);
    }
    return std::nullopt;
}

}  // namespace quenrel
