// How much space the properties of a room take on the server. Any member can fill it up, and the server then closes the
// connection of whoever adds a byte: so we keep count, and leave such a write unsent.
#pragma once

#include <map>
#include <string>

namespace quenrel {

class RoomPropertySizes {
public:
    // `bytes` of "key":value as it was spelled, which is how the server keeps it.
    void Set(const std::string& key, size_t bytes) { _bytes[key] = bytes; }
    void Merge(const RoomPropertySizes& changes);
    bool HasSpaceFor(const RoomPropertySizes& changes) const;

private:
    std::map<std::string, size_t> _bytes;
};

}  // namespace quenrel
