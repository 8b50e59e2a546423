// How much disk the uploads take that wait for a moderator: all together, and what came from each address. Those are
// remembered, never written down, and forgotten when the server ends.
#pragma once

#include <unordered_map>

#include "Engine/Data/Files.h"
#include "Server/Common/Http.h"

namespace quenrel::server {

class Waiting {
public:
    // `objects` has the uploads in these folders.
    Waiting(Path objects, std::vector<std::string_view> folders, bool countsAddresses);

    // Counts one more, or throws a Refusal.
    void Admit(const std::string& name, size_t bytes, const std::string& address, UnixMillis now);

private:
    struct Upload {
        std::string address;
        uint64_t space;
    };

    void Count();

    const Path _objects;
    const std::vector<std::string_view> _folders;
    const bool _countsAddresses;
    uint64_t _space = 0;
    std::unordered_map<std::string, Upload> _uploads;  // by name
    std::unordered_map<std::string, uint64_t> _spaceByAddress;
    UnixMillis _counted = 0;
};

}  // namespace quenrel::server
