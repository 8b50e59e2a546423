// What games tell their server, reports on players among it: a file a day, a line of JSON an event.
#pragma once

#include "Engine/Data/Files.h"
#include "Server/Accounts/Accounts.h"

namespace quenrel::server {

// The whole batch or nothing of it. Throws Refusal and IoError.
void RecordEvents(const Path& folder, const Player& sender, const Payload& batch, UnixSeconds now);

}  // namespace quenrel::server
