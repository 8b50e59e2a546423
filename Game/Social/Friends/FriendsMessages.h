// What the server says of friends and invitations, and is told of them. An answer never fails to be read: an item
// that makes no sense is left out.
#pragma once

#include <nlohmann/json_fwd.hpp>

#include "Game/Social/Friends/IFriendsBackend.h"

namespace quenrel {

FriendsBackendSnapshot ParseSnapshot(const nlohmann::json& answer);
// The newest first, expired ones too.
std::vector<GameInviteVM> ParseGameInvites(const nlohmann::json& answer);

// Of `room` the invite code, the password, the drawing and the room's name are sent.
nlohmann::json InvitePayload(const std::string& myUid, const std::string& friendUid, const GameInviteVM& room);
nlohmann::json ResponsePayload(const std::string& myUid, const std::string& inviteId, GameInviteResponse response);

}  // namespace quenrel
