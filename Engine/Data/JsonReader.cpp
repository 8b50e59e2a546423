/*
 * Parses JSON in one forward pass: a cursor moves through a text that the reader doesn't copy, so
 * the text must outlive it. The caller says which type comes next, and walks lists and objects
 * with Begin, End and Next, which also keep count of the nesting. Values leave the cursor right
 * behind their last character. Errors met on the way go through Fail, which derives the place from
 * the cursor, so the cursor must stand at the fault by then.
 */
#include "Engine/Data/JsonReader.h"

#include <algorithm>

#include "Engine/Base/Text.h"

namespace quenrel {

namespace {

// Far more than the game writes; whoever sends more means no good.
constexpr size_t kLongestText = 64 << 20;
constexpr size_t kBytesForAnyText = 1 << 20, kBytesPerLetter = 4;  // real records take less than their text
constexpr int kDeepest = 64;

// 10^10 is the last power of ten that a float holds exactly: its odd part, 5^10 = 9765625, fits
// into 24 bits, but 5^11 doesn't.
constexpr float kPowersOfTen[] = {1e0f, 1e1f, 1e2f, 1e3f, 1e4f, 1e5f, 1e6f, 1e7f, 1e8f, 1e9f, 1e10f};

bool IsDigit(char c) { return c >= '0' && c <= '9'; }

// Of a number that no float holds: is it below 1, rather than far above?
bool IsTiny(std::string_view number) {
    // Adds the exponent to the distance from the first non-zero digit to the point. 0.5e39 gives 1
    // - 2 + 39 = 38, so it is large; 1e-60 gives 1 - 0 - 60 = -59, so it is tiny. A minus sign
    // shifts both places and cancels out.
    const std::string_view digits = number.substr(0, number.find_first_of("eE"));
    const auto point = static_cast<int64_t>(std::min(digits.find('.'), digits.size()));
    const auto first = static_cast<int64_t>(digits.find_first_of("123456789"));
    const std::string_view written = number.substr(digits.size());
    int64_t exponent = 0;
    for (const char c : written) {
        // The cap stops an overflow, yet still outweighs the digits, since no text is longer than
        // half of it.
        if (IsDigit(c)) exponent = std::min<int64_t>(exponent * 10 + (c - '0'), 2 * kLongestText);
    }
    return point - first + (written.find('-') == written.npos ? exponent : -exponent) <= 0;
}

// What a stranger wrote, fit for a line of the log.
std::string Printable(std::string_view text, size_t mostLetters) {
    std::string printable;
    for (; !text.empty() && mostLetters > 0; --mostLetters) {
        const char32_t c = NextCodePoint(text);
        AppendUtf8(printable, c < 0x20 || (c >= 0x7F && c < 0xA0) ? 0xFFFD : c);
    }
    return printable;
}

}  // namespace

JsonReader::JsonReader(std::string_view text)
    : _start(text.data()),
      _at(text.data()),
      _end(text.data() + text.size()),
      _bytesLeft(kBytesForAnyText + kBytesPerLetter * text.size()) {
    if (text.size() > kLongestText) throw JsonError("JSON of " + std::to_string(text.size() >> 20) + " MB is too long");
    SkipBlanks();
}

// Values don't look at what follows them, so without this call "1 2" would pass as 1.
void JsonReader::ExpectEnd() {
    SkipBlanks();
    if (_at != _end) Fail("something follows after the end");
}

void JsonReader::Fail(std::string_view what) const {
    const std::string_view before(_start, static_cast<size_t>(_at - _start));
    const auto line = std::count(before.begin(), before.end(), '\n') + 1;
    const size_t column = before.size() - (before.rfind('\n') + 1) + 1;
    std::string message =
        "line " + std::to_string(line) + ", column " + std::to_string(column) + ": " + Printable(what, 100);
    const std::string_view rest(_at, static_cast<size_t>(_end - _at));
    const std::string_view next = rest.substr(0, rest.find_first_of("\r\n"));
    if (!next.empty()) message += ", before " + Printable(next, 20);
    // Most files are one long line, where the column tells little.
    const size_t colon = before.find_last_not_of(" \t\r\n");
    if (colon != before.npos && before[colon] == ':') {
        const size_t end = before.rfind('"', colon), start = before.rfind('"', end - 1) + 1;
        message += ", in " + Printable(before.substr(start, end - start), 40);
    }
    throw JsonError(message);
}

bool JsonReader::TakeWord(std::string_view word) {
    // Near the end substr gives fewer characters, which can't equal the word. What follows isn't
    // checked: of null7 the 7 stays for Next to refuse.
    if (std::string_view(_at, static_cast<size_t>(_end - _at)).substr(0, word.size()) != word) return false;
    _at += word.size();
    return true;
}

bool JsonReader::Bool() {
    if (TakeWord("true")) return true;
    if (!TakeWord("false")) Fail("true or false was expected");
    return false;
}

float JsonReader::Float() { return Number<float>(); }
double JsonReader::Double() { return Number<double>(); }

// Walks over the digits first, even where from_chars does the rest, because from_chars would also
// take 01, .5, 5. and inf, which JSON forbids. The cursor stays put until the number is accepted,
// so Fail points at its start.
template <class T>
T JsonReader::Number() {
    const char* at = _at;
    const bool negative = at != _end && *at == '-';
    at += negative;
    const char* digits = at;
    uint64_t number = 0;
    while (at != _end && IsDigit(*at)) number = number * 10 + static_cast<uint64_t>(*at++ - '0');
    const ptrdiff_t whole = at - digits;
    ptrdiff_t decimals = 0;
    if (at != _end && *at == '.') {
        const char* point = at++;
        while (at != _end && IsDigit(*at)) number = number * 10 + static_cast<uint64_t>(*at++ - '0');
        decimals = at - point - 1;
        if (decimals == 0) Fail("a number was expected");
    }
    if (whole == 0 || (whole > 1 && *digits == '0')) Fail("a number was expected");

    // Both parts are exact floats, so the division rounds once and correctly.
    const bool hasExponent = at != _end && (*at == 'e' || *at == 'E');
    // 1.50 becomes 150 / 100. Beyond 2^24 a float may round the digits already, and beyond 19
    // digits the uint64_t may have wrapped.
    if (std::is_same_v<T, float> && !hasExponent && number <= 1 << 24 && decimals <= 10 && whole + decimals <= 19) {
        _at = at;
        const auto sign = static_cast<float>(1 - 2 * negative);  // no branch: signs are hard to foresee
        return sign * static_cast<float>(number) / kPowersOfTen[decimals];
    }

    T value = 0;
    const auto [end, error] = std::from_chars(_at, _end, value);
    if (error == std::errc::result_out_of_range) {
        // Too small is as good as 0, too large is not.
        if (!IsTiny({_at, end})) Fail("the number is too large");
        value = 0;
    }
    _at = end;
    return value;
}

// The upper limit is excluded because 2^63 is exact as a double, while the largest int64_t isn't.
double JsonReader::WholeNumber(double from, double below) {
    const char* start = _at;
    const double number = Double();
    if (number >= from && number < below && number == std::trunc(number)) return number;
    _at = start;
    Fail("a whole number of a sane size was expected");
}

char32_t JsonReader::Unicode() {
    uint16_t unit = 0;
    const char* end = _at + std::min<ptrdiff_t>(4, _end - _at);
    // For an unsigned type from_chars takes neither a sign nor 0x, so only four hex digits bring
    // it to the fourth character.
    if (std::from_chars(_at, end, unit, 16).ptr != _at + 4) Fail("four digits were expected after \\u");
    _at += 4;
    return unit;
}

std::string JsonReader::Text() {
    if (!IsText()) Fail("a text was expected");
    std::string text;
    // Stays true while the raw bytes are ASCII; escapes add only whole code points, so such a text
    // needs no UTF-8 check.
    bool plain = true;
    for (++_at;;) {
        const char* start = _at;
        while (_at != _end && *_at != '"' && *_at != '\\' && static_cast<uint8_t>(*_at) >= 0x20) {
            plain &= static_cast<uint8_t>(*_at++) < 0x80;
        }
        text.append(start, _at);
        if (_at == _end || static_cast<uint8_t>(*_at) < 0x20) Fail("a text doesn't end");
        if (*_at++ == '"') break;
        const char escaped = Peek();
        // Both strings share their order: n is at 5 in this one, and the line feed at 5 in the
        // other.
        const size_t code = std::string_view("\"\\/bfnrt").find(escaped);
        if (_at != _end) ++_at;
        if (code != std::string_view::npos && escaped != '\0') {
            text += "\"\\/\b\f\n\r\t"[code];
        } else if (escaped == 'u') {
            char32_t c = Unicode();
            if (const char* after = _at; c >= 0xD800 && c < 0xDC00 && TakeWord("\\u")) {  // the first half of a pair
                if (const char32_t second = Unicode(); second >= 0xDC00 && second < 0xE000) {
                    c = 0x10000 + ((c - 0xD800) << 10) + (second - 0xDC00);
                } else {
                    _at = after;  // a letter of its own
                }
            }
            // A half without its partner has no UTF-8 form.
            AppendUtf8(text, c >= 0xD800 && c < 0xE000 ? 0xFFFD : c);
        } else {
            Fail("nobody knows this escaped character");
        }
    }
    if (plain || IsValidUtf8(text)) return text;
    std::string mended;
    for (std::string_view rest = text; !rest.empty();) AppendUtf8(mended, NextCodePoint(rest));
    return mended;
}

// Each round tries the letters in order, so {"x":1,"y":2} takes one round and {"y":2,"x":1} takes
// two. A round that moves nothing has met an unknown key. Null keeps the value the caller preset,
// and of duplicates the last one wins.
template <size_t Count>
void JsonReader::Fields(const char* letters, float (&values)[Count]) {
    for (Begin('{'); !End('}');) {
        const char* before = _at;
        for (size_t i = 0; i < Count; ++i) {
            if (!TakeKey({letters + i, 1})) continue;
            if (!TakeNull()) values[i] = Float();
            Next('}');
        }
        if (_at != before) continue;
        Key();
        SkipValue();
        Next('}');
    }
}

void JsonReader::Value(Vec2& value) {
    float v[2] = {};
    Fields("xy", v);
    value = {v[0], v[1]};
}

void JsonReader::Value(Vec3& value) {
    float v[3] = {};
    Fields("xyz", v);
    value = {v[0], v[1], v[2]};
}

void JsonReader::Value(Quat& value) {
    float v[4] = {0, 0, 0, 1};
    Fields("xyzw", v);
    value = {v[0], v[1], v[2], v[3]};
}

void JsonReader::Value(Color& value) {
    // A colour without alpha is opaque, whatever the value held before.
    float v[4] = {0, 0, 0, 1};
    Fields("rgba", v);
    value = {v[0], v[1], v[2], v[3]};
}

void JsonReader::Value(Mat4& value) {
    value = {};
    for (Begin('{'); !End('}'); Next('}')) {
        const std::string key = Key();
        const bool known =
            key.size() == 3 && key[0] == 'e' && key[1] >= '0' && key[1] < '4' && key[2] >= '0' && key[2] < '4';
        if (!known) {
            SkipValue();
        } else if (!TakeNull()) {
            value.at(key[1] - '0', key[2] - '0') = Float();
        }
    }
}

void JsonReader::Begin(char bracket) {
    if (Peek() != bracket) Fail(bracket == '{' ? "an object was expected" : "a list was expected");
    // Bounds the stack, as SkipValue calls itself for each level. End lowers the count again.
    if (++_depth > kDeepest) Fail("too many lists and objects within each other");
    ++_at;
    SkipBlanks();
}

void JsonReader::Next(char endBracket) {
    if (Peek() != ',') SkipBlanks();
    if (Peek() == endBracket) return;
    if (Peek() != ',') Fail("a comma or the end was expected");
    ++_at;
    SkipBlanks();
    // End would otherwise take the bracket and let [1,] pass.
    if (Peek() == endBracket) Fail("something was expected after the comma");
}

void JsonReader::Colon() {
    if (Peek() != ':') SkipBlanks();
    if (Peek() != ':') Fail("a colon was expected");
    ++_at;
    SkipBlanks();
}

std::string JsonReader::Key() {
    std::string key = Text();
    Colon();
    return key;
}

// Parses what it skips with the same readers, so brackets inside texts don't confuse it and broken
// values still fail.
void JsonReader::SkipValue() {
    switch (Peek()) {
        case '{':
            for (Begin('{'); !End('}'); Next('}')) {
                Key();
                SkipValue();
            }
            break;
        case '[':
            for (Begin('['); !End(']'); Next(']')) SkipValue();
            break;
        case '"':
            Text();
            break;
        case 't':
        case 'f':
            Bool();
            break;
        case 'n':
            if (!TakeNull()) Fail("a value was expected");
            break;
        default:
            Double();
    }
}

}  // namespace quenrel
