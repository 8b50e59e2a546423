// Recordings, as plain files: the approved ones for everybody, the players' uploads for moderators alone.
#pragma once

#include <vector>

#include "Server/Accounts/Accounts.h"
#include "Server/Objects/Waiting.h"

namespace quenrel::server {

// All of these throw Refusal, IoError and DatabaseError.
class Objects {
public:
    // Makes the moderators' key at the first start. `shipped` may be empty or missing.
    Objects(IDatabase& database, const Path& data, const Path& shipped, bool limits);

    std::string List(const std::string& prefix, const std::string& pageToken, std::string_view key) const;  // as JSON
    std::string Read(const std::string& name, std::string_view key) const;
    void Upload(const std::string& name, const Request& request, const Player& sender, UnixMillis now);
    // Approved ones too. Says how many there were.
    int DeleteUploadsOf(PlayerId player);

private:
    bool IsModerator(std::string_view key) const;
    void CheckKeyFor(std::string_view nameOrPrefix, std::string_view key) const;

    IDatabase& _database;
    std::vector<Path> _roots;  // the server's own first
    Waiting _waiting;
    std::string _keyHash;
};

}  // namespace quenrel::server
