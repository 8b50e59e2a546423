// Writes JSON text piece by piece. Records are written by ToJson (Json.h); this is for whoever teaches it a new type.
#pragma once

#include <cstring>
#include <string>
#include <string_view>

#include "Engine/Base/Color.h"
#include "Engine/Base/Math.h"

namespace quenrel {

struct JsonStyle {
    bool leaveOutNone = false;          // members that hold none have no key; else null
    bool wholeFloatsWithPoint = false;  // 1.0 instead of 1
    int decimals = -1;                  // floats cut (not rounded) after so many decimals; -1: all
    bool indented = false;
    bool enumsByName = false;  // for files that people write; reading takes both
};

class JsonWriter {
public:
    // Appends to the text, which is complete once the writer is gone.
    JsonWriter(std::string& text, const JsonStyle& style) : style(style), _text(text) { Grow(256); }
    ~JsonWriter() { _text.resize(static_cast<size_t>(_at - 1 - _text.data())); }  // without the last comma
    JsonWriter(const JsonWriter&) = delete;

    const JsonStyle style;

    void Null() { Literal("null"); }
    void Bool(bool value) { Literal(value ? "true" : "false"); }
    void Integer(int64_t value);
    void Integer(uint64_t value);
    void Number(float value);  // the shortest text that reads back the same value; non-finite ones as 0
    void Number(double value);
    void Text(std::string_view value);
    void Value(Vec2 value);
    void Value(Vec3 value);
    void Value(Quat value);
    void Value(Color value);
    void Value(const Mat4& value);

    void Begin(char bracket);  // '{' or '['; then keys and values, or values
    void End(char bracket);
    void Key(std::string_view name) {
        char* at = style.indented ? NewLine(name.size() + 4) : Room(name.size() + 3);
        *at++ = '"';
        std::memcpy(at, name.data(), name.size());
        at += name.size();
        *at++ = '"';
        *at++ = ':';
        if (style.indented) *at++ = ' ';
        _at = at;
    }
    void AnyKey(std::string_view name);  // one that may have characters to escape
    void Item() {
        if (style.indented) _at = NewLine(0);
    }

private:
    // Every value is followed by a comma; the bracket that ends a list takes the place of the last one.
    char* Room(size_t size) {
        if (_end - _at < static_cast<ptrdiff_t>(size)) Grow(size);
        return _at;
    }
    void Grow(size_t size);
    char* NewLine(size_t roomAfter);
    void Literal(std::string_view text);
    char* Put(char* at, float value) const;
    template <class Number>
    char* PutShortest(char* at, Number value) const;
    template <size_t Count>
    void Fields(const char* letters, const float (&values)[Count]);

    std::string& _text;  // longer than what is written, up to _end
    char* _at = nullptr;
    char* _end = nullptr;
    int _depth = 0;
};

}  // namespace quenrel
