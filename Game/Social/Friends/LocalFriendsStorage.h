#pragma once

#include "Engine/Data/Files.h"
#include "Game/Social/Friends/IFriendsStorage.h"

namespace quenrel {

// friends_local.json in the player's folder. Only cancelling makes it throw: a damaged file is put aside, one on a disk
// that is away is left alone in this run, and a save that fails leaves the old one.
class LocalFriendsStorage : public IFriendsStorage {
public:
    explicit LocalFriendsStorage(const Path& folder = Files::DataFolder()) : _file(folder / "friends_local.json") {}

    Task<LocalFriendsData> LoadAsync(CancelToken ct) override;
    Task<> SaveAsync(LocalFriendsData data, CancelToken ct) override;

private:
    const Path _file;
    bool _isAway = false;
};

}  // namespace quenrel
