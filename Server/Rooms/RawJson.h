// A JSON value that stays the text it came as, so that it can be passed on untouched: 1.0 stays 1.0.
// What we pass on, others have to read. So nothing is mended here: whatever a strict reader would refuse is refused.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace quenrel::server {

class RawJson {
public:
    struct Member;

    RawJson() = default;  // what a missing key gives: null

    std::string_view Source() const { return _source; }  // a view into the frame
    bool IsNull() const { return _source == "null"; }
    bool IsText() const { return _source.front() == '"'; }
    bool IsList() const { return _source.front() == '['; }
    bool IsObject() const { return _source.front() == '{'; }

    // None, when it is something else.
    std::optional<bool> Bool() const;
    std::optional<int64_t> Integer() const;
    std::optional<std::string> Text() const;
    bool Is(std::string_view text) const;
    std::vector<RawJson> Items() const;

private:
    friend class JsonScanner;
    explicit RawJson(std::string_view source) : _source(source) {}

    std::string_view _source = "null";
};

struct RawJson::Member {
    RawJson key, value;
};

struct RawObject {
    // None unless the text is one object in UTF-8, at most 32 deep.
    static std::optional<RawObject> Parse(std::string_view text);

    RawJson operator[](std::string_view key) const;  // of two with one key, the last

    std::vector<RawJson::Member> members;
};

}  // namespace quenrel::server
