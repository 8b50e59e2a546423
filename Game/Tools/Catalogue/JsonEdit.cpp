#include "Game/Tools/Catalogue/JsonEdit.h"

#include <fmt/format.h>

#include "Engine/Data/JsonReader.h"

namespace quenrel {

namespace {

// Both stop before the value. Without such a key, the first is past the object's end.
bool Enter(JsonReader& in, std::string_view key) {
    for (in.Begin('{'); !in.End('}'); in.Next('}')) {
        if (in.Key() == key) return true;
        in.SkipValue();
    }
    return false;
}
bool Enter(JsonReader& in, size_t index) {
    in.Begin('[');
    for (; index > 0; --index) {
        in.SkipValue();
        in.Next(']');
    }
    return true;
}

}  // namespace

void SetJsonMember(std::string& text, JsonWay object, std::string_view key, std::string_view json) {
    JsonReader in(text);
    const auto place = [&] { return static_cast<size_t>(in.Position() - text.data()); };
    for (const auto& step : object) std::visit([&](auto name) { Enter(in, name); }, step);
    const size_t begin = place() + 1;
    if (Enter(in, key)) {
        const size_t value = place();
        in.SkipValue();
        text.replace(value, place() - value, json);
    } else {
        const size_t first = text.find_first_not_of(" \t\r\n", begin);
        const std::string gap = first == begin ? " " : text.substr(begin, first - begin);
        text.insert(first, fmt::format(R"("{}": {},{})", key, json, gap));
    }
}

}  // namespace quenrel
