/*
 * Keeps the blocked ids as a set in memory and mirrors it in the preferences as one text joined by
 * ';'. Load replaces the set from that text and raises nothing. A block or unblock that really
 * changes the set saves it first and raises OnChanged afterwards, so listeners find both already
 * up to date.
 */
#include "Game/RealtimeMultiplayer/Networking/Rooms/RealtimeBlockListService.h"

#include <fmt/format.h>

#include <sstream>

#include "Engine/Base/Text.h"
#include "Engine/Data/Preferences.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeProtocol.h"

namespace quenrel {

namespace {

constexpr const char* kBlockedKey = "rt.blocked.users";

}  // namespace

std::string RealtimeBlockListService::GetPlayerStableId(const RealtimePlayer* player) {
    if (!player) return {};
    if (std::string uid = PropertyText(player->CustomProperties, PlayerKeys::UserId); !uid.empty()) return uid;
    return player->NickName.empty() ? fmt::format("actor:{}", player->ActorNumber) : "nick:" + player->NickName;
}

void RealtimeBlockListService::Load() {
    _blockedUserIds.clear();
    std::istringstream stored(Preferences::GetText(kBlockedKey));
    for (std::string id; std::getline(stored, id, ';');) {
        if (!IsBlank(id)) _blockedUserIds.emplace(Trim(id));
    }
}

void RealtimeBlockListService::Save() const {
    Preferences::SetText(kBlockedKey, fmt::format("{}", fmt::join(_blockedUserIds, ";")));
    Preferences::Save();
}

void RealtimeBlockListService::BlockByUserId(const std::string& stableId) {
    // insert reports false for an id that is there already, so a repeated block neither writes nor
    // raises.
    if (IsBlank(stableId) || !_blockedUserIds.insert(stableId).second) return;
    Save();
    OnChanged.Raise(stableId, true);
}

void RealtimeBlockListService::UnblockByUserId(const std::string& stableId) {
    if (_blockedUserIds.erase(stableId) == 0) return;
    Save();
    OnChanged.Raise(stableId, false);
}

bool RealtimeBlockListService::IsBlocked(const RealtimePlayer* player) const {
    // Nobody has an empty id, and Load and BlockByUserId both keep blanks out, so a null player is
    // never blocked.
    return !_blockedUserIds.empty() && _blockedUserIds.contains(GetPlayerStableId(player));
}

}  // namespace quenrel
