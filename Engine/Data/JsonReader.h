// Reads JSON text piece by piece. Records are read by FromJson (Json.h); this is for whoever teaches it a new type.
//
// The text may come from anyone: it is read in one pass and never beyond its end, nesting and memory are bounded,
// numbers are finite, and texts come out as valid UTF-8.
#pragma once

#include <charconv>
#include <cstring>
#include <limits>
#include <stdexcept>
#include <string>
#include <string_view>

#include "Engine/Base/Color.h"
#include "Engine/Base/Math.h"

namespace quenrel {

struct JsonError : std::runtime_error {  // says what is wrong, and where
    using std::runtime_error::runtime_error;
};

class JsonReader {
public:
    explicit JsonReader(std::string_view text);
    void ExpectEnd();  // nothing but blanks may follow

    bool TakeNull() { return Peek() == 'n' && TakeWord("null"); }
    bool IsText() const { return Peek() == '"'; }
    bool Bool();
    float Float();
    double Double();
    template <class T>
    T Integer() {
        T value{};
        const auto [end, error] = std::from_chars(_at, _end, value);
        if (error == std::errc() && IsPlainInteger(end)) {
            _at = end;
            return value;
        }
        using Limits = std::numeric_limits<T>;
        return static_cast<T>(WholeNumber(static_cast<double>(Limits::min()), std::ldexp(1.0, Limits::digits)));
    }
    std::string Text();
    void Value(Vec2& value);
    void Value(Vec3& value);
    void Value(Quat& value);
    void Value(Color& value);
    void Value(Mat4& value);

    // Lists and objects; after each item comes Next:
    //   for (in.Begin('['); !in.End(']'); in.Next(']')) numbers.push_back(in.Float());
    void Begin(char bracket);
    bool End(char bracket) {
        if (Peek() != bracket) return false;
        ++_at;
        --_depth;
        return true;
    }
    void Next(char endBracket);
    // Takes this key if it is the next one.
    bool TakeKey(std::string_view name) {
        const size_t size = name.size() + 2;
        if (static_cast<size_t>(_end - _at) < size || _at[0] != '"' || _at[1] != name[0] || _at[size - 1] != '"' ||
            (size > 3 && std::memcmp(_at + 1, name.data(), name.size()) != 0)) {
            return false;
        }
        _at += size;
        Colon();
        return true;
    }
    std::string Key();
    void SkipValue();

    // Before room is made for an item: "{}" is short, and what it stands for may be large.
    void Spend(size_t bytes) {
        if (bytes > _bytesLeft) Fail("this would take too much memory");
        _bytesLeft -= bytes;
    }

    const char* Position() const { return _at; }
    [[noreturn]] void Fail(std::string_view what) const;

private:
    char Peek() const { return _at != _end ? *_at : '\0'; }
    void SkipBlanks() {
        while (_at != _end && (*_at == ' ' || *_at == '\n' || *_at == '\r' || *_at == '\t')) ++_at;
    }
    bool IsPlainInteger(const char* end) const {
        const char* digits = _at + (*_at == '-');
        return (*digits != '0' || end == digits + 1) && (end == _end || (*end != '.' && *end != 'e' && *end != 'E'));
    }
    void Colon();
    bool TakeWord(std::string_view word);
    template <class T>
    T Number();
    double WholeNumber(double from, double below);  // some write 60.0
    template <size_t Count>
    void Fields(const char* letters, float (&values)[Count]);
    char32_t Unicode();

    const char* _start;
    const char* _at;
    const char* _end;
    size_t _bytesLeft;
    int _depth = 0;
};

}  // namespace quenrel
