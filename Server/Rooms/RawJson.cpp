/*
 * Checks JSON and cuts it into pieces of its own text, without building values. RawObject::Parse
 * runs a JsonScanner over the whole text and gets the outermost members, while deeper levels are
 * only checked. What a piece holds is decoded when somebody asks for it, and Items scans a list
 * again to split it.
 */
#include "Server/Rooms/RawJson.h"

#include <charconv>

#include "Engine/Base/Text.h"
#include "Engine/Data/JsonReader.h"

namespace quenrel::server {

// Walks over values without building any. Each step says whether what it walked over was sound.
class JsonScanner {
public:
    // Keeps only pointers, so the text has to outlive the scanner.
    explicit JsonScanner(std::string_view text) : _at(text.data()), _end(text.data() + text.size()) {}

    bool Object(std::vector<RawJson::Member>* members) {
        return Sequence('{', '}', [&] {
            RawJson::Member member;
            if (!Value(member.key) || !member.key.IsText() || !TakeAfterBlanks(':') || !Value(member.value))
                return false;
            // Equal keys are all kept here; which one counts is decided by the reader.
            if (members) members->push_back(member);
            return true;
        });
    }

    bool List(std::vector<RawJson>* items) {
        return Sequence('[', ']', [&] {
            RawJson item;
            if (!Value(item)) return false;
            if (items) items->push_back(item);
            return true;
        });
    }

    bool IsAtEnd() {
        SkipBlanks();
        return _at == _end;
    }

private:
    static constexpr int kDeepest = 32;

    bool Sequence(char open, char close, auto takeItem) {
        // Nesting is recursion, so the limit bounds the stack: 32 levels pass, the 33rd fails. A
        // failure leaves the depth as it is, because it ends the whole scan.
        if (!TakeAfterBlanks(open) || ++_depth > kDeepest) return false;
        if (!TakeAfterBlanks(close)) {
            do {
                // After a comma an item must follow, so "[1,]" fails here.
                if (!takeItem()) return false;
            } while (TakeAfterBlanks(','));
            if (!TakeAfterBlanks(close)) return false;
        }
        --_depth;
        return true;
    }

    bool Value(RawJson& value) {
        // This also skips the blanks, so that the piece begins with the value itself.
        if (IsAtEnd()) return false;
        const char* start = _at;
        // The words are tried only if Number took nothing. Otherwise "-true" would pass, its minus
        // already taken.
        const bool sound = *_at == '"'   ? Text()
                           : *_at == '{' ? Object(nullptr)
                           : *_at == '['
                               ? List(nullptr)
                               : Number() || (_at == start && (Take("true") || Take("false") || Take("null")));
        value = RawJson({start, _at});
        return sound;
    }

    bool Text() {
        const char* start = ++_at;
        bool ascii = true;
        while (_at != _end) {
            const auto c = static_cast<uint8_t>(*_at++);
            // The check for UTF-8 is needed only when a byte beyond ASCII came by. The piece
            // includes both quotes.
            if (c == '"') return ascii || IsValidUtf8({start, _at});
            if (c < 0x20 || (c == '\\' && !Escape())) return false;
            ascii &= c < 0x80;
        }
        return false;
    }

    bool Escape() {
        // The backslash is taken already. Without a "u", one of the short escapes has to follow.
        if (!Take("u")) return _at != _end && std::string_view("\"\\/bfnrt").find(*_at++) != std::string_view::npos;
        const int unit = HexUnit();
        if (unit < 0xD800 || unit >= 0xE000) return unit >= 0;
        // D83D followed by DE00 is sound. A second half that comes first, or a first half alone,
        // gives -1 and fails.
        const int second = unit < 0xDC00 && Take("\\u") ? HexUnit() : -1;  // halves come in pairs
        return second >= 0xDC00 && second < 0xE000;
    }

    int HexUnit() {
        uint16_t unit = 0;
        // All four have to be digits: "12G4" stops after two and fails.
        if (_end - _at < 4 || std::from_chars(_at, _at + 4, unit, 16).ptr != _at + 4) return -1;
        _at += 4;
        return unit;
    }

    bool Number() {
        const char* start = _at;
        Take("-");
        // After a leading 0 no more digits are taken, so in "01" the 1 is left over and whoever
        // goes on from there fails.
        if (!Take("0") && !Digits()) return false;
        if (Take(".") && !Digits()) return false;
        if (Take("e") || Take("E")) {
            if (!Take("-")) Take("+");
            if (!Digits()) return false;
        } else if (_at - start < 300) {
            return true;  // too short to be beyond a double
        }
        double number = 0;
        // Refuses what no double can hold, such as 1e999.
        return std::from_chars(start, _at, number).ec == std::errc();
    }

    bool Digits() {
        const char* start = _at;
        while (_at != _end && *_at >= '0' && *_at <= '9') ++_at;
        return _at != start;
    }

    bool Take(std::string_view word) {
        // Takes all of the word or nothing, so that another can be tried from the same place.
        if (!std::string_view(_at, _end).starts_with(word)) return false;
        _at += word.size();
        return true;
    }

    bool TakeAfterBlanks(char sign) { return !IsAtEnd() && Take({&sign, 1}); }

    void SkipBlanks() {
        while (_at != _end && (*_at == ' ' || *_at == '\n' || *_at == '\r' || *_at == '\t')) ++_at;
    }

    const char* _at;
    const char* _end;
    int _depth = 0;
};

std::optional<bool> RawJson::Bool() const {
    if (_source != "true" && _source != "false") return std::nullopt;
    return _source == "true";
}

std::optional<int64_t> RawJson::Integer() const {
    int64_t number = 0;
    const char* end = _source.data() + _source.size();
    const auto read = std::from_chars(_source.data(), end, number);
    // The whole text has to be used up, so 1.0 and 1e2 are no integers here, nor is a number
    // beyond 64 bits.
    if (read.ec != std::errc() || read.ptr != end) return std::nullopt;
    return number;
}

std::optional<std::string> RawJson::Text() const {
    if (!IsText()) return std::nullopt;
    return JsonReader(_source).Text();
}

bool RawJson::Is(std::string_view text) const {
    if (!IsText()) return false;
    const std::string_view inner = _source.substr(1, _source.size() - 2);
    // Without a backslash the text stands for itself and needs no decoding.
    return inner.find('\\') == inner.npos ? inner == text : Text() == text;
}

std::vector<RawJson> RawJson::Items() const {
    std::vector<RawJson> items;
    // Anything but a list gives no items.
    JsonScanner(_source).List(&items);
    return items;
}

std::optional<RawObject> RawObject::Parse(std::string_view text) {
    RawObject object;
    object.members.reserve(8);
    JsonScanner scanner(text);
    // Nothing but blanks may follow the object, so "{} 1" is refused.
    if (!scanner.Object(&object.members) || !scanner.IsAtEnd()) return std::nullopt;
    return object;
}

RawJson RawObject::operator[](std::string_view key) const {
    // From the back, so that the last of equal keys wins, as it does in Props::With.
    for (auto member = members.rbegin(); member != members.rend(); ++member) {
        if (member->key.Is(key)) return member->value;
    }
    return {};
}

}  // namespace quenrel::server
