// Records to JSON and back, following their FIELDS. Keys are the fields' own names, in their order.
//
// Members may be numbers, bools, texts, enumerations (as integers), records, vectors, maps with text keys, optionals,
// shared and unique pointers to records (none = null), Vec2, Vec3, Quat, Mat4, Color. A type with ToText() and
// static FromText(text), which gives none for what makes no sense, is stored as text. Floats are written as the
// shortest text that reads back the same 32-bit value; non-finite ones as 0.
//
// Reading: unknown keys are skipped; missing keys and null keep what the record's constructor gave. Vectors, colours
// and their kind are made anew: a missing alpha is 1, all else that is missing is 0. Enumerations may have any value.
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "Engine/Base/Enums.h"
#include "Engine/Base/Fields.h"
#include "Engine/Data/JsonReader.h"
#include "Engine/Data/JsonWriter.h"

namespace quenrel {

template <class T>
void AppendJson(std::string& text, const T& value, const JsonStyle& style = {});
template <class T>
std::string ToJson(const T& value, const JsonStyle& style = {});

// Throws JsonError.
template <class T>
T FromJson(std::string_view text);

// --- how each kind of member is written and read ---------------------------------------------------------------------

namespace detail {

template <class T>
concept MayBeNone =
    std::is_same_v<T, std::optional<typename T::value_type>> || std::is_object_v<typename T::element_type>;
template <class T>
concept IsMap = std::is_same_v<typename T::key_type, std::string> && std::is_object_v<typename T::mapped_type>;
template <class T>
concept IsList = std::is_same_v<T, std::vector<typename T::value_type>>;
template <class T>
concept HasTextForm = std::is_same_v<decltype(T::FromText(std::declval<T>().ToText())), std::optional<T>>;

template <class T>
void WriteJson(JsonWriter& out, const T& value) {
    if constexpr (std::is_same_v<T, bool>) {
        out.Bool(value);
    } else if constexpr (std::is_floating_point_v<T>) {
        out.Number(value);
    } else if constexpr (std::is_integral_v<T>) {
        out.Integer(static_cast<std::conditional_t<std::is_signed_v<T>, int64_t, uint64_t>>(value));
    } else if constexpr (std::is_enum_v<T>) {
        const std::string_view name = out.style.enumsByName ? EnumName(value) : std::string_view();
        if (name.empty()) {
            out.Integer(static_cast<int64_t>(value));
        } else {
            out.Text(name);
        }
    } else if constexpr (std::is_same_v<T, std::string>) {
        out.Text(value);
    } else if constexpr (requires { out.Value(value); }) {
        out.Value(value);
    } else if constexpr (HasTextForm<T>) {
        out.Text(value.ToText());
    } else if constexpr (MayBeNone<T>) {
        if (value) {
            WriteJson(out, *value);
        } else {
            out.Null();
        }
    } else if constexpr (IsMap<T>) {
        out.Begin('{');
        for (const auto& [key, item] : value) {
            out.AnyKey(key);
            WriteJson(out, item);
        }
        out.End('}');
    } else if constexpr (IsList<T>) {
        out.Begin('[');
        for (const auto& item : value) {
            out.Item();
            WriteJson(out, item);
        }
        out.End(']');
    } else {
        static_assert(HasFields<T>, "this type has no FIELDS and no other form in JSON");
        out.Begin('{');
        ForEachField(value, [&]<class Member>(const char* name, const Member& member) {
            if constexpr (MayBeNone<Member>) {
                if (!member && out.style.leaveOutNone) return;
            }
            out.Key(name);
            WriteJson(out, member);
        });
        out.End('}');
    }
}

template <class T>
void ReadJson(JsonReader& in, T& value) {
    if (in.TakeNull()) return;
    if constexpr (std::is_same_v<T, bool>) {
        value = in.Bool();
    } else if constexpr (std::is_same_v<T, float>) {
        value = in.Float();
    } else if constexpr (std::is_same_v<T, double>) {
        value = in.Double();
    } else if constexpr (std::is_integral_v<T>) {
        value = in.Integer<T>();
    } else if constexpr (std::is_enum_v<T>) {
        if (in.IsText()) {
            const std::string name = in.Text();
            const std::optional<T> named = EnumFromName<T>(name);
            if (!named) in.Fail("there is no such name as " + name);
            value = *named;
        } else {
            value = static_cast<T>(in.Integer<std::underlying_type_t<T>>());
        }
    } else if constexpr (std::is_same_v<T, std::string>) {
        value = in.Text();
    } else if constexpr (requires { in.Value(value); }) {
        in.Value(value);
    } else if constexpr (HasTextForm<T>) {
        const std::string text = in.Text();
        const std::optional<T> read = T::FromText(text);
        if (!read) in.Fail("this makes no sense: " + text);
        value = *read;
    } else if constexpr (MayBeNone<T>) {
        if constexpr (requires { typename T::element_type; }) {
            in.Spend(sizeof(typename T::element_type));
            auto pointed = std::make_unique<std::remove_const_t<typename T::element_type>>();
            ReadJson(in, *pointed);
            value = std::move(pointed);
        } else {
            ReadJson(in, value.emplace());
        }
    } else if constexpr (IsMap<T>) {
        value.clear();
        for (in.Begin('{'); !in.End('}'); in.Next('}')) {
            std::string key = in.Key();
            in.Spend(sizeof(typename T::value_type));
            ReadJson(in, value[std::move(key)]);
        }
    } else if constexpr (IsList<T>) {
        value.clear();
        for (in.Begin('['); !in.End(']'); in.Next(']')) {
            in.Spend(sizeof(typename T::value_type));
            ReadJson(in, value.emplace_back());
        }
    } else {
        static_assert(HasFields<T>, "this type has no FIELDS and no other form in JSON");
        // Keys mostly come in the order of the fields, so that one walk takes them all.
        for (in.Begin('{'); !in.End('}');) {
            const char* before = in.Position();
            ForEachField(value, [&](const char* name, auto& member) {
                if (!in.TakeKey(name)) return;
                ReadJson(in, member);
                in.Next('}');
            });
            if (in.Position() != before) continue;
            in.Key();  // unknown here
            in.SkipValue();
            in.Next('}');
        }
    }
}

}  // namespace detail

template <class T>
void AppendJson(std::string& text, const T& value, const JsonStyle& style) {
    JsonWriter out(text, style);
    detail::WriteJson(out, value);
}

template <class T>
std::string ToJson(const T& value, const JsonStyle& style) {
    std::string text;
    AppendJson(text, value, style);
    return text;
}

template <class T>
T FromJson(std::string_view text) {
    JsonReader in(text);
    T value{};
    detail::ReadJson(in, value);
    in.ExpectEnd();
    return value;
}

}  // namespace quenrel
