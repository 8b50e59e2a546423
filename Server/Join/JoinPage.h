// Where a friend's link or a room's link leads in a browser: a button that opens the game, and the code to type.
#pragma once

#include "Server/Common/Http.h"

namespace quenrel::server {

Response JoinPage(const Request& request);

}  // namespace quenrel::server
