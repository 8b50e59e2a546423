// Changes a text of JSON in one place, and leaves all else as its author has laid it out.
#pragma once

#include <span>
#include <string>
#include <variant>

namespace quenrel {

// The way to an object: {"groups", 2, "previewItems", 0}.
using JsonWay = std::initializer_list<std::variant<std::string_view, size_t>>;

// `json` is the member's new value; a member that is missing becomes the first one. Throws JsonError.
void SetJsonMember(std::string& text, JsonWay object, std::string_view key, std::string_view json);

}  // namespace quenrel
