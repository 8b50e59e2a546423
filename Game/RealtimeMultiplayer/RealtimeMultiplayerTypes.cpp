/*
 * Ties the component classes of drawing together to the names that templates use for them, since
 * C++ can't find a class by its name in a text.
 */
#include "Game/RealtimeMultiplayer/RealtimeMultiplayerTypes.h"

#include "Engine/Scene/ComponentTypes.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lines/RemoteLineVisualizer.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Room/LobbyPlayerItem.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Room/MultiplayerRoomMediator.h"

namespace quenrel {

// The compiler doesn't compare class and text: whoever renames one must change the other and the
// templates too.
void AddRealtimeMultiplayerTypes() {
    ComponentTypes::Add<RemoteLineVisualizer>("RemoteLineVisualizer");
    ComponentTypes::Add<LobbyPlayerItem>("LobbyPlayerItem");
    ComponentTypes::Add<MultiplayerCreateJoinRoomMediator>("MultiplayerCreateJoinRoomMediator");
    ComponentTypes::Add<MultiplayerLobbyMediator>("MultiplayerLobbyMediator");
    ComponentTypes::Add<MultiplayerRoomMediator>("MultiplayerRoomMediator");
    ComponentTypes::Add<OverlayMediator>("OverlayMediator");
    ComponentTypes::Add<RoomLayout>("RoomLayout");
}

}  // namespace quenrel
