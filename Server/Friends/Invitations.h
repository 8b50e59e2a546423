// Asking a friend into a room. An invitation holds the room's password, so it is kept no longer than it is of use.
#pragma once

#include "Server/Friends/Functions.h"

namespace quenrel::server {

void SendGameInvite(const Call& call);
std::string FetchPendingGameInvites(const Call& call);  // the newest first
void RespondGameInvite(const Call& call);

void ForgetExpiredInvitations(IDatabase& database, UnixSeconds now);

}  // namespace quenrel::server
