// Where a player is told of an invitation. What is due to a device lies in the database, so it is there whichever
// server the device asks, and whenever. A device is known by the hash of its token.
#pragma once

#include "Server/Accounts/Accounts.h"

namespace quenrel::server {

void RegisterDevice(IDatabase& database, PlayerId player, const std::string& device, UnixSeconds now);
void UnregisterDevice(IDatabase& database, PlayerId player, const std::string& device);

// Makes a push due to each of the player's devices, and announces them.
void PushTo(IDatabase& database, PlayerId player, UnixSeconds until);
bool TakePush(IDatabase& database, const std::string& device, UnixSeconds now);

}  // namespace quenrel::server
