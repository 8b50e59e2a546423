// Who was in the room, for showing them once the connection is gone.
#pragma once

#include "Game/RealtimeMultiplayer/Networking/Match/RecoveryCaches.h"

namespace quenrel {

class RememberedPlayers {
public:
    using List = std::vector<RealtimeLobbyCachedPlayer>;

    // An empty list changes nothing. One that is shorter than it may be only tells who the local player is now.
    void Remember(List players, bool allowShrink);
    const List& All() const { return _players; }  // by actor number, one for each

private:
    List _players;
};

}  // namespace quenrel
