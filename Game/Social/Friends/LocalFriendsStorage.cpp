#include "Game/Social/Friends/LocalFriendsStorage.h"

#include "Engine/Data/Json.h"
#include "Engine/Data/Preferences.h"

namespace quenrel {

namespace {

struct FriendMetaPair {
    std::string Uid;
    LocalFriendMeta Meta;
    FIELDS(Uid, Meta)
};

struct LocalFriendsDataDto {
    int LocalSchemaVersion = 1;
    std::vector<FriendMetaPair> FriendMeta;
    std::vector<std::string> BlockedUids;
    FIELDS(LocalSchemaVersion, FriendMeta, BlockedUids)
};

LocalFriendsData ToModel(const LocalFriendsDataDto& stored) {
    LocalFriendsData data{.BlockedUids = {stored.BlockedUids.begin(), stored.BlockedUids.end()},
                          .LocalSchemaVersion = stored.LocalSchemaVersion};
    for (const auto& [uid, meta] : stored.FriendMeta) data.FriendMeta[uid] = meta;
    data.FriendMeta.erase("");
    data.BlockedUids.erase("");
    return data;
}

LocalFriendsDataDto FromModel(const LocalFriendsData& data) {
    LocalFriendsDataDto stored{data.LocalSchemaVersion, {}, {data.BlockedUids.begin(), data.BlockedUids.end()}};
    for (const auto& [uid, meta] : data.FriendMeta) stored.FriendMeta.push_back({uid, meta});
    return stored;
}

}  // namespace

Task<LocalFriendsData> LocalFriendsStorage::LoadAsync(CancelToken ct) {
    ct.ThrowIfCancelled();
    _isAway = Preferences::AreAway();
    try {
        const std::string text = Files::TryRead(_file).value_or("");
        if (!text.empty()) co_return ToModel(FromJson<LocalFriendsDataDto>(text));
    } catch (const IoError& error) {
        _isAway = true;
        LogWarning(std::string("[LocalFriendsStorage] ") + error.what());
    } catch (...) {
        const Path aside = Path(_file).replace_extension(".damaged.json");
        std::error_code ignored;
        std::filesystem::rename(_file, aside, ignored);
        LogWarning("[LocalFriendsStorage] The file can't be read and is put aside as " + aside.filename().string() +
                   ": " + Describe());
    }
    co_return LocalFriendsData();
}

Task<> LocalFriendsStorage::SaveAsync(LocalFriendsData data, CancelToken ct) {
    ct.ThrowIfCancelled();
    if (_isAway) co_return;
    try {
        Files::WriteAtomically(_file, ToJson(FromModel(data)));
    } catch (...) {
        LogWarning("[LocalFriendsStorage] Save failed: " + Describe());
    }
    co_return;
}

}  // namespace quenrel
