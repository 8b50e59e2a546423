// Recordings, as plain files: the approved ones for everybody, the players' uploads for moderators alone.
#pragma once

#include <vector>

#include "Engine/Data/Files.h"

namespace quenrel::server {

// All three throw Refusal and IoError.
class Objects {
public:
    // Makes the moderators' key at the first start. `shipped` may be empty or missing.
    Objects(const Path& data, const Path& shipped);

    std::string List(const std::string& prefix, const std::string& pageToken, std::string_view key) const;  // as JSON
    std::string Read(const std::string& name, std::string_view key) const;
    void Upload(const std::string& name, std::string_view content) const;

private:
    bool IsModerator(std::string_view key) const;
    void CheckKeyFor(std::string_view nameOrPrefix, std::string_view key) const;

    std::vector<Path> _roots;  // the server's own first
    std::string _keyHash;
};

}  // namespace quenrel::server
