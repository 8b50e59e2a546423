// Requests, friendships and blocks between the caller and the player "otherUid".
#pragma once

#include "Server/Friends/Functions.h"

namespace quenrel::server {

void SendRequest(const Call& call);
void AcceptIncoming(const Call& call);
void DeclineIncoming(const Call& call);
void CancelOutgoing(const Call& call);
void RemoveFriend(const Call& call);
void Block(const Call& call);
void Unblock(const Call& call);

}  // namespace quenrel::server
