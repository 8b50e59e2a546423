#include "Game/Multiplayer/MultiplayerTypes.h"

#include "Engine/Scene/ComponentTypes.h"
#include "Game/Multiplayer/Ghosts/PenMarker.h"
#include "Game/Multiplayer/Ghosts/RemoteDrawingDisplay.h"
#include "Game/Multiplayer/List/DrawingIdeaAuthorDialog.h"
#include "Game/Multiplayer/List/MultiplayerItemView.h"
#include "Game/Multiplayer/List/MultiplayerListMediator.h"

namespace quenrel {

void AddMultiplayerTypes() {
    ComponentTypes::Add<PenMarker>("PenMarker");
    ComponentTypes::Add<RemoteDrawingDisplay>("RemoteDrawingDisplay");

    ComponentTypes::Add<DrawingIdeaAuthorDialog>("DrawingIdeaAuthorDialog");
    ComponentTypes::Add<MultiplayerDrawingVirtualizedGrid>("MultiplayerDrawingVirtualizedGrid");
    ComponentTypes::Add<MultiplayerItemView>("MultiplayerItemView");
    ComponentTypes::Add<MultiplayerListMediator>("MultiplayerListMediator");
    ComponentTypes::Add<PublicRoomItemView>("PublicRoomItemView");
}

}  // namespace quenrel
