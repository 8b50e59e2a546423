/*
 * Checks JSON text and gives typed access to it. The text first passes CheckOutline, a plain scan,
 * and then the library's parser, which is told to report broken syntax without throwing. The
 * getters go through Member, which refuses a missing key and a wrong kind alike. Nested Payloads
 * point into the parsed document and share its ownership, so they may outlive the Payload they
 * came from.
 */
#include "Server/Input/Payload.h"

#include <nlohmann/json.hpp>

#include "Server/Common/Refusal.h"

namespace quenrel::server {

namespace {

using nlohmann::json;

[[noreturn]] void RefuseText() { throw Refusal{Refused::InvalidArgument, "a JSON object was expected"}; }

[[noreturn]] void RefuseKey(const char* key) {
    throw Refusal{Refused::InvalidArgument, std::string(key) + " is missing or not as it should be"};
}

// What the parser would let through: other values than objects, any depth, and all that follows a NUL.
void CheckOutline(std::string_view text, int deepest) {
    const size_t start = text.find_first_not_of(" \t\r\n");
    if (start == text.npos || text[start] != '{' || text.find('\0') != text.npos) RefuseText();
    // Only counts; whether the brackets match is left to the parser.
    int depth = 0;
    bool quoted = false;
    for (size_t i = start; i < text.size(); ++i) {
        const char c = text[i];
        if (c == '"') {
            quoted = !quoted;
        } else if (quoted) {
            // Skips the character after a backslash, so an escaped quote doesn't end the string,
            // and brackets behind it still don't count.
            i += c == '\\';
        } else if (c == '}' || c == ']') {
            --depth;
        } else if ((c == '{' || c == '[') && ++depth > deepest) {
            // With a limit of 32, the 33rd bracket open at once is refused.
            throw Refusal{Refused::InvalidArgument, "the JSON is nested too deeply"};
        }
    }
}

const json& Member(const json& object, const char* key, bool (json::*isOfItsKind)() const noexcept) {
    const auto found = object.find(key);
    if (found == object.end() || !((*found).*isOfItsKind)()) RefuseKey(key);
    return *found;
}

}  // namespace

Payload Payload::Parse(std::string_view text, int deepest) {
    CheckOutline(text, deepest);
    auto object = std::make_shared<const json>(json::parse(text, nullptr, false));
    if (object->is_discarded()) RefuseText();
    return Payload(std::move(object));
}

void Payload::Check(std::string_view text) {
    CheckOutline(text, kDeepestJson);
    if (!json::accept(text)) RefuseText();
}

const std::string& Payload::Text(const char* key, size_t mostBytes) const {
    const auto& text = Member(*_object, key, &json::is_string).get_ref<const std::string&>();
    if (text.size() > mostBytes || text.find('\0') != text.npos) RefuseKey(key);
    return text;
}

int64_t Payload::Number(const char* key) const {
    const auto number = Member(*_object, key, &json::is_number).get<double>();
    // Up to 2^53 a double holds every integer, and the cast can't overflow. It cuts towards zero:
    // 2.9 gives 2, -2.9 gives -2.
    if (std::abs(number) > 0x1p53) RefuseKey(key);
    return static_cast<int64_t>(number);
}

Payload Payload::Object(const char* key) const { return Payload({_object, &Member(*_object, key, &json::is_object)}); }

std::vector<Payload> Payload::Objects(const char* key) const {
    std::vector<Payload> objects;
    for (const json& item : Member(*_object, key, &json::is_array)) {
        // One item of another kind refuses the whole array; an empty array gives an empty list.
        if (!item.is_object()) RefuseKey(key);
        objects.push_back(Payload({_object, &item}));
    }
    return objects;
}

std::string Payload::Json() const { return _object->dump(); }

}  // namespace quenrel::server
