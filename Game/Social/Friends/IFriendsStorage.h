#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>

#include "Engine/Async/Cancel.h"
#include "Engine/Base/Fields.h"

namespace quenrel {

struct LocalFriendMeta {
    int64_t AddedAtUnix = 0;
    std::string Alias;
    bool IsFavorite = false;
    int64_t LastPlayedAtUnix = 0;
    FIELDS(Alias, IsFavorite, LastPlayedAtUnix, AddedAtUnix)
};
// What only this device knows about the player's friends.
struct LocalFriendsData {
    std::map<std::string, LocalFriendMeta> FriendMeta;  // by uid
    std::set<std::string> BlockedUids;
    int LocalSchemaVersion = 1;
};

class IFriendsStorage {
public:
    virtual ~IFriendsStorage() = default;
    virtual Task<LocalFriendsData> LoadAsync(CancelToken ct) = 0;
    virtual Task<> SaveAsync(LocalFriendsData data, CancelToken ct) = 0;
};

}  // namespace quenrel
