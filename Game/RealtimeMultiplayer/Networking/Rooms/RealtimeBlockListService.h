// The players whose calls this device does not hear. It lasts, and has nothing to do with blocking among friends.
#pragma once

#include <set>

#include "Engine/Base/Event.h"
#include "Game/RealtimeMultiplayer/Networking/Client/RealtimeRoom.h"

namespace quenrel {

class RealtimeBlockListService {
public:
    Event<const std::string&, bool> OnChanged;  // the stable id, and whether it is blocked now

    // The player's "uid", or else "nick:" and the nickname, or else "actor:" and the number. Empty for nobody.
    static std::string GetPlayerStableId(const RealtimePlayer* player);

    void Load();
    void BlockPlayer(const RealtimePlayer* player) { BlockByUserId(GetPlayerStableId(player)); }
    void UnblockPlayer(const RealtimePlayer* player) { UnblockByUserId(GetPlayerStableId(player)); }
    void BlockByUserId(const std::string& stableId);
    void UnblockByUserId(const std::string& stableId);
    bool IsBlocked(const RealtimePlayer* player) const;
    bool IsBlockedSender(const RoomCall& call) const { return IsBlocked(call.Sender); }

private:
    void Save() const;

    std::set<std::string> _blockedUserIds;
};

}  // namespace quenrel
