// What others see of a player: code, name and avatar.
#pragma once

#include "Server/Friends/Functions.h"

namespace quenrel::server {

std::string GetMyCode(const Call& call);
std::string ResolveCode(const Call& call);
void UpdateMyPublicProfile(const Call& call);
void SetCustomDisplayName(const Call& call);
void SaveAvatar(const Call& call);
// Friends, requests and blocks, each from the oldest on.
std::string FetchSnapshot(const Call& call);

}  // namespace quenrel::server
