#pragma once

namespace quenrel {

// The sockets' library reads on for as long as something is there. A server that sends without a pause would never let
// it come back to us, and no time limit, bound or end of the game could reach it: of a WebSocket it takes pings and
// fragments without a word to us, and can't be cancelled meanwhile. So from here on no TCP connection has anything more
// to read once it has kept a turn of the main context busy for 10 ms.
void PaceConnections();

}  // namespace quenrel
