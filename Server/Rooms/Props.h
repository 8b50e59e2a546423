// The properties of a room or a player: values by name, each kept as the text it came as.
#pragma once

#include <map>

#include "Server/Rooms/RawJson.h"

namespace quenrel::server {

class Props {
public:
    // These with the changes merged in (null: none). None when the changes are no object, or the props would be
    // more than 64 or larger than 16 KiB.
    std::optional<Props> With(RawJson changes) const;
    Props Only(const std::vector<std::string>& names) const;
    bool HasAnyOf(const Props& others) const;  // with the same value, spelled the same
    std::string Json() const;

    static constexpr size_t kMost = 64;

private:
    std::map<std::string, std::string> _members;  // name to "name":value
};

}  // namespace quenrel::server
