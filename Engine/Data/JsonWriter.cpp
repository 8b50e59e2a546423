/*
 * Builds JSON text by writing through a raw pointer into a string that is kept larger than its
 * content. Room first makes sure of the space, then the characters are put down, and their end is
 * stored in _at; until then nothing counts as written. A later call that grows the string makes
 * older pointers stale. Since values end with a comma, End can tell from the last character
 * whether a list is empty.
 */
#include "Engine/Data/JsonWriter.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace quenrel {

namespace {

constexpr size_t kLongestNumber = 32;

// "00" to "99", and how many digits of each are left without zeros at the end.
struct Pairs {
    char digits[100][2] = {};
    uint8_t length[100] = {};
    constexpr Pairs() {
        for (int i = 0; i < 100; ++i) {
            digits[i][0] = static_cast<char>('0' + i / 10);
            digits[i][1] = static_cast<char>('0' + i % 10);
            length[i] = i == 0 ? 0 : i % 10 == 0 ? 1 : 2;
        }
    }
};
constexpr Pairs kPairs;

// Bytes of 0x80 and more pass unchanged, so UTF-8 is kept; the cast matters where char is signed.
bool IsPlain(char c) { return static_cast<uint8_t>(c) >= 0x20 && c != '"' && c != '\\'; }

}  // namespace

void JsonWriter::Grow(size_t size) {
    const size_t written = _at ? static_cast<size_t>(_at - _text.data()) : _text.size();
    _text.resize(std::max(written + size, written * 2));
    _text.resize(_text.capacity());
    // Both pointers are renewed because resize may have moved the text.
    _at = _text.data() + written;
    _end = _text.data() + _text.size();
}

// Leaves _at alone: the caller must store the end of what it writes, or the line is lost.
char* JsonWriter::NewLine(size_t roomAfter) {
    const size_t indentation = static_cast<size_t>(_depth) * 4;
    char* at = Room(1 + indentation + roomAfter);
    *at++ = '\n';
    std::memset(at, ' ', indentation);
    return at + indentation;
}

void JsonWriter::Begin(char bracket) {
    char* at = Room(1);
    *at++ = bracket;
    _at = at;
    ++_depth;
}

void JsonWriter::End(char bracket) {
    // Lowered first, so the bracket stands one level further out than the items.
    --_depth;
    char* at = Room(2);
    if (at[-1] == ',') {
        // [1,2, gives up its last comma here. _at must be stored before NewLine, which writes from
        // there.
        _at = --at;
        if (style.indented) at = NewLine(2);
    }
    *at++ = bracket;
    *at++ = ',';
    _at = at;
}

void JsonWriter::Literal(std::string_view text) {
    char* at = Room(text.size() + 1);
    std::memcpy(at, text.data(), text.size());
    at += text.size();
    *at++ = ',';
    _at = at;
}

void JsonWriter::Integer(int64_t value) {
    char* at = std::to_chars(Room(kLongestNumber), _end, value).ptr;
    *at++ = ',';
    _at = at;
}

void JsonWriter::Integer(uint64_t value) {
    char* at = std::to_chars(Room(kLongestNumber), _end, value).ptr;
    *at++ = ',';
    _at = at;
}

template <class Number>
char* JsonWriter::PutShortest(char* at, Number value) const {
    if (!std::isfinite(value)) value = 0;
    char* end = std::to_chars(at, at + kLongestNumber, value).ptr;
    const std::string_view text(at, static_cast<size_t>(end - at));
    const size_t point = text.find('.'), exponent = std::min(text.find('e'), text.size());
    if (point == std::string_view::npos) {
        // 1e+20 has no point either, but .0 behind an exponent would spoil it.
        if (style.wholeFloatsWithPoint && exponent == text.size()) {
            *end++ = '.';
            *end++ = '0';
        }
    } else if (style.decimals >= 0 && exponent - point - 1 > static_cast<size_t>(style.decimals)) {
        // With two decimals 1.2345e-07 has its cut at 4, and e-07 moves up to give 1.23e-07. With
        // no decimals the point goes too.
        const size_t cut = point + (style.decimals > 0 ? static_cast<size_t>(style.decimals) + 1 : 0);
        std::memmove(at + cut, at + exponent, text.size() - exponent);
        end -= exponent - cut;
    }
    return end;
}

// Nearly all floats of a drawing have few decimals. With up to six digits there is only one text that reads back as the
// same float, so it must be the shortest; and it is found in a third of the time that the general way takes.
char* JsonWriter::Put(char* at, float value) const {
    const float scaled = value * 10000;
    // Below 100 two digits are enough before the point, and NaN fails this test. A style with
    // fewer than four decimals needs the cut of the general way.
    if (std::abs(scaled) < 1e6f && (style.decimals < 0 || style.decimals >= 4)) {
        const int rounded = static_cast<int>(scaled + std::copysign(0.5f, scaled));
        // One third gives 3333, but 0.3333 is another float, so it goes on to the general way.
        if (static_cast<float>(rounded) / 10000 == value) {
            *at = '-';
            // Without a sign the first digit overwrites the minus; -0 keeps it.
            at += std::signbit(value);  // no branch: signs are hard to foresee
            const auto number = static_cast<unsigned>(std::abs(rounded));
            const unsigned whole = number / 10000, decimals = number % 10000;
            if (whole >= 10) *at++ = static_cast<char>('0' + whole / 10);
            *at++ = static_cast<char>('0' + whole % 10);
            if (decimals == 0 && !style.wholeFloatsWithPoint) return at;
            const unsigned first = decimals / 100, second = decimals % 100;
            *at++ = '.';
            std::memcpy(at, kPairs.digits[first], 2);
            std::memcpy(at + 2, kPairs.digits[second], 2);
            // 1.05 is split into 05 and 00; the second is empty, so 05 stays whole. With no
            // decimals at all one 0 remains, as in 2.0.
            return at + (second ? 2 + kPairs.length[second] : std::max<int>(kPairs.length[first], 1));
        }
    }
    return PutShortest(at, value);
}

void JsonWriter::Number(float value) {
    char* at = Put(Room(kLongestNumber), value);
    *at++ = ',';
    _at = at;
}

void JsonWriter::Number(double value) {
    char* at = PutShortest(Room(kLongestNumber), value);
    *at++ = ',';
    _at = at;
}

void JsonWriter::Text(std::string_view value) {
    // Counted first: room for the worst case would be six times a long text.
    const auto escaped = static_cast<size_t>(value.size() - std::ranges::count_if(value, IsPlain));
    // An escape takes up to six bytes, one of them counted already; three more are for the quotes
    // and the comma.
    char* at = Room(value.size() + 5 * escaped + 3);
    *at++ = '"';
    for (const char c : value) {
        if (IsPlain(c)) {
            *at++ = c;
            continue;
        }
        *at++ = '\\';
        switch (c) {
            case '\n':
                *at++ = 'n';
                break;
            case '\t':
                *at++ = 't';
                break;
            case '\r':
                *at++ = 'r';
                break;
            case '"':
            case '\\':
                *at++ = c;
                break;
            default:
                std::memcpy(at, "u00", 3);
                at[3] = static_cast<char>('0' + c / 16);
                at[4] = "0123456789abcdef"[c % 16];
                at += 5;
        }
    }
    *at++ = '"';
    *at++ = ',';
    _at = at;
}

void JsonWriter::AnyKey(std::string_view name) {
    Item();
    Text(name);
    // Text left a comma, where a key needs its colon.
    _at[-1] = ':';
    if (style.indented) *Room(1) = ' ', ++_at;
}

template <size_t Count>
void JsonWriter::Fields(const char* letters, const float (&values)[Count]) {
    // Room for everything at once, 3 * 37 + 2 = 113 bytes for a Vec3, so no growth moves the text
    // while at is in use.
    char* at = Room(Count * (kLongestNumber + 5) + 2);
    *at++ = '{';
    for (size_t i = 0; i < Count; ++i) {
        const char key[] = {'"', letters[i], '"', ':'};
        std::memcpy(at, key, sizeof key);
        at = Put(at + sizeof key, values[i]);
        *at++ = ',';
    }
    at[-1] = '}';
    *at++ = ',';
    _at = at;
}

void JsonWriter::Value(Vec2 v) { Fields("xy", {v.x, v.y}); }
void JsonWriter::Value(Vec3 v) { Fields("xyz", {v.x, v.y, v.z}); }
void JsonWriter::Value(Quat q) { Fields("xyzw", {q.x, q.y, q.z, q.w}); }
void JsonWriter::Value(Color c) { Fields("rgba", {c.r, c.g, c.b, c.a}); }

void JsonWriter::Value(const Mat4& matrix) {
    // Unlike the small types it goes through Key, so an indented matrix has a line for each
    // element.
    Begin('{');
    for (int row = 0; row < 4; ++row) {
        for (int column = 0; column < 4; ++column) {
            const char name[] = {'e', static_cast<char>('0' + row), static_cast<char>('0' + column)};
            Key({name, 3});
            Number(matrix.at(row, column));
        }
    }
    End('}');
}

}  // namespace quenrel
