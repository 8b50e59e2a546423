/*
 * Registers the components of multiplayer drawing, results and lists, pairing each class with the
 * text a template uses for it. One function makes all the entries and keeps nothing itself; they
 * live in ComponentTypes. It has to run before a template that uses one of these names is built.
 */
#include "Game/Multiplayer/MultiplayerTypes.h"

#include "Engine/Scene/ComponentTypes.h"
#include "Game/Multiplayer/Ghosts/PenMarker.h"
#include "Game/Multiplayer/Ghosts/RemoteDrawingDisplay.h"
#include "Game/Multiplayer/Hud/EmojiDialog.h"
#include "Game/Multiplayer/Hud/EmojiRainSpawner.h"
#include "Game/Multiplayer/Hud/MultiplayerDrawHUD.h"
#include "Game/Multiplayer/Hud/PaintedWord.h"
#include "Game/Multiplayer/List/DrawingIdeaAuthorDialog.h"
#include "Game/Multiplayer/List/MultiplayerItemView.h"
#include "Game/Multiplayer/List/MultiplayerListMediator.h"
#include "Game/Multiplayer/Results/MultiplayerDrawCompleteHUD.h"

namespace quenrel {

// Templates know the text and not the class. A class can be renamed freely as long as its text
// stays, but a changed text must be changed in the templates too.
void AddMultiplayerTypes() {
    ComponentTypes::Add<PenMarker>("PenMarker");
    ComponentTypes::Add<RemoteDrawingDisplay>("RemoteDrawingDisplay");
    ComponentTypes::Add<MultiplayerDrawHUD>("MultiplayerDrawHUD");
    ComponentTypes::Add<OpponentProgressWidget>("OpponentProgressWidget");
    ComponentTypes::Add<StatusTextAnimator>("StatusTextAnimator");
    ComponentTypes::Add<PaintedWord>("PaintedWord");
    ComponentTypes::Add<EmojiButton>("EmojiButton");
    ComponentTypes::Add<EmojiDialog>("EmojiDialog");
    ComponentTypes::Add<EmojiRainSpawner>("EmojiRainSpawner");

    ComponentTypes::Add<MultiplayerDrawCompleteHUD>("MultiplayerDrawCompleteHUD");
    // The type comes in through MultiplayerDrawCompleteHUD.h, which holds the opponents' panels.
    ComponentTypes::Add<MultiplayerPlayerStatsUI>("MultiplayerPlayerStatsUI");

    ComponentTypes::Add<DrawingIdeaAuthorDialog>("DrawingIdeaAuthorDialog");
    ComponentTypes::Add<MultiplayerDrawingVirtualizedGrid>("MultiplayerDrawingVirtualizedGrid");
    ComponentTypes::Add<MultiplayerItemView>("MultiplayerItemView");
    ComponentTypes::Add<MultiplayerListMediator>("MultiplayerListMediator");
    ComponentTypes::Add<PublicRoomItemView>("PublicRoomItemView");
}

}  // namespace quenrel
