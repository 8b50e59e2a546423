/*
 * Merges, picks and compares properties without reading their values. Each member is kept ready to
 * be joined into JSON, under its decoded name.
 */
#include "Server/Rooms/Props.h"

#include <fmt/format.h>

namespace quenrel::server {

namespace {
constexpr size_t kMostBytes = 16 * 1024;
}

std::optional<Props> Props::With(RawJson changes) const {
    if (changes.IsNull()) return *this;
    const std::optional<RawObject> object = RawObject::Parse(changes.Source());
    if (!object) return std::nullopt;
    Props merged = *this;
    for (const auto& [key, value] : object->members) {
        merged._members[*key.Text()] = fmt::format("{}:{}", key.Source(), value.Source());
        if (merged._members.size() > kMost) return std::nullopt;
    }
    if (merged.Json().size() > kMostBytes) return std::nullopt;
    return merged;
}

Props Props::Only(const std::vector<std::string>& names) const {
    Props some;
    for (const std::string& name : names) {
        if (const auto member = _members.find(name); member != _members.end()) some._members.insert(*member);
    }
    return some;
}

bool Props::HasAnyOf(const Props& others) const {
    return std::ranges::any_of(others._members, [this](const auto& other) {
        const auto own = _members.find(other.first);
        // Compares the texts, so 1 and 1.0 differ.
        return own != _members.end() && own->second == other.second;
    });
}

std::string Props::Json() const {
    std::string json = "{";
    // Longer than the brace alone means that a member came before.
    for (const auto& [name, member] : _members) json.append(json.size() > 1 ? "," : "").append(member);
    return json + "}";
}

}  // namespace quenrel::server
