/*
 * Turns the state of the lobby into calls on one view, which Open creates and Close lets go. The
 * room's name, region and facts come from KnownRoom. The players come from the client while it is
 * in a room and otherwise from KnownRoom's memory, so the list outlasts a broken connection. A
 * stage is translated into button and status line in one place and kept, so that others can ask
 * which one is shown.
 */
#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/LobbyScreen.h"

#include "Engine/Base/PlainLine.h"
#include "Engine/Base/Text.h"
#include "Engine/Graphics/Camera.h"
#include "Game/Infrastructure/Localization/ILocalizationService.h"
#include "Game/Infrastructure/Localization/LocKeys.h"
#include "Game/Infrastructure/Widgets/IUIFactory.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/KnownRoom.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/ReadyMarks.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Room/IMultiplayerDrawingPresentationService.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Room/MultiplayerRoomMediator.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Room/RealtimeRegionCatalog.h"
#include "Game/RealtimeMultiplayer/Networking/Client/RoomClient.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeAvatarDto.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeProtocol.h"

namespace quenrel {

namespace {

namespace Keys = LocKeys::MultiplayerRoom;

// What changes with the stage, kept together so that the button and the status line cannot tell
// different stories.
struct StageLook {
    LobbyScreen::Text button;
    bool isPressable;
    LobbyScreen::Text status;
};

// The button can be pressed in Lost, NotReady and Started, where the next move is the player's
// own. In the other four there is something to wait for.
StageLook LookOf(LobbyStage stage) {
    switch (stage) {
        case LobbyStage::Lost:
            return {
                {Keys::ReconnectButton, "Reconnect"},
                true,
                {Keys::StatusConnectionInterruptedReconnect, "Connection was interrupted. Tap Reconnect to return."}};
        case LobbyStage::Reconnecting:
            return {{Keys::ReconnectButton, "Reconnect"}, false, {Keys::StatusReconnecting, "Reconnecting..."}};
        case LobbyStage::Alone:
            return {
                {Keys::StartBtnWaiting, "Waiting..."}, false, {Keys::StatusWaitingPlayers, "Waiting for players..."}};
        case LobbyStage::NotReady:
            return {{Keys::StartBtnStart, "Start"}, true, {Keys::StatusPressStartToReady, "Press Start to ready"}};
        case LobbyStage::OthersNotReady:
            return {{Keys::StartBtnReady, "Ready..."},
                    false,
                    {Keys::StatusWaitingOpponentReady, "Waiting for opponent to ready..."}};
        case LobbyStage::Starting:
            return {{Keys::StartBtnStarting, "Starting..."}, false, {Keys::StatusStarting, "Starting..."}};
        // Its look is the return below the switch, so that every path returns a value.
        case LobbyStage::Started:
            break;
    }
    return {{Keys::JoinButton, "Join"}, true, {Keys::StatusMatchInProgress, "Match in progress"}};
}

}  // namespace

void LobbyScreen::Open() {
    _mediator = _uiFactory->CreateMultiplayerRoomMediator();
    // A missing view is reported here and not by the first call through null.
    if (!_mediator) throw MissingTemplate("no room screen");
    _mediator->Construct(Camera::Main(), _localization, _textApplier, _avatars);
}

void LobbyScreen::Close() {
    _mediator = nullptr;  // goes with its scene
    // Otherwise ShownStage would name a stage that the next view has not shown yet.
    _shownStage.reset();
}

// Null after Close, which LobbyInvitations::Close checks for.
MultiplayerRoomMediator* LobbyScreen::View() const { return _mediator.Get(); }

void LobbyScreen::ShowRoom(const std::string& shareLink) {
    const MultiplayerLobbyPayload& facts = _room->Facts;
    // Made plain before it is tested for blankness, because what remains of a name may be blank,
    // and then the fallback has to step in.
    const std::string name = PlainLine(_room->Name()), region = _room->Region();
    _mediator->ShowLobby(IsBlank(name) ? _localization->GetRaw(Keys::RoomFallback, "Room") : name, "", true,
                         facts.IsPublic, facts.Password, shareLink, _presentation->GetTitle(facts.DrawingId),
                         _presentation->GetPreviewSprite(facts.DrawingId));
    _mediator->SetLobbyRegionText(
        RealtimeRegionCatalog::IsAuto(region) ? _localization->GetRaw(Keys::RegionAuto, "Auto") : region);
}

// --- the players -----------------------------------------------------------------------------------------------------

void LobbyScreen::ShowPlayers() { _client->InRoom() ? ShowLivePlayers() : ShowRememberedPlayers(); }

void LobbyScreen::ShowLivePlayers() {
    // There is a room to dereference only because ShowPlayers has asked InRoom first.
    const RealtimeRoom& room = *_client->CurrentRoom();
    std::vector<LobbyPlayerViewData> rows;
    for (const auto& [actor, player] : room.Players) {
        rows.push_back({actor, NameOf(actor, player.NickName), IsReady(player),
                        ReadRealtimeAvatar(PropertyText(player.CustomProperties, PlayerKeys::Avatar))});
    }
    _mediator->SetPlayers(rows, _client->LocalPlayer().ActorNumber, room.MasterActor);
}

// Who the master was is not remembered: the crown goes to who came first.
void LobbyScreen::ShowRememberedPlayers() {
    std::vector<LobbyPlayerViewData> rows;
    // Stays at -1, which is no actor's number, when none of the remembered players is marked as
    // local.
    int localActor = -1;
    for (const auto& [actor, nickname, isLocal] : _room->Players()) {
        // Readiness and avatar are not remembered, so nobody is shown as ready and the avatar
        // stays empty.
        rows.push_back({actor, NameOf(actor, nickname), false, {}});
        if (isLocal) localActor = actor;
    }
    // Without this, front() below would read from an empty list.
    if (rows.empty()) return _mediator->ClearPlayers();
    // The remembered players are in the order of their actor numbers. With 1 and 3 in the list,
    // the crown goes to 1.
    _mediator->SetCachedPlayers(rows, localActor, rows.front().Actor);
}

// A blank nickname on actor 3 gives "Player 3" in the fallback text.
std::string LobbyScreen::NameOf(int actorNumber, const std::string& nickname) const {
    if (!IsBlank(nickname)) return nickname;
    return _localization->Format(LocKeys::Multiplayer::PlayerFormat, "Player {num}",
                                 {{"num", std::to_string(actorNumber)}});
}

// --- button, status line and overlay ---------------------------------------------------------------------------------

void LobbyScreen::ShowStage(LobbyStage stage) {
    const StageLook look = LookOf(stage);
    _shownStage = stage;
    _mediator->SetStartButton(Get(look.button), look.isPressable);
    // Replaces whatever the status line said before. A caller whose own message is to stay must
    // show it after ShowStage.
    ShowStatus(look.status);
}

void LobbyScreen::ShowStatus(Text text) { _mediator->ShowStatus(Get(text)); }

void LobbyScreen::ShowError(Text text) { _mediator->ShowError(Get(text)); }

void LobbyScreen::ShowConnectionIssue() {
    ShowError({Keys::StatusConnectionIssue, "Connection was interrupted. Please try again."});
}

void LobbyScreen::ShowBusy(Text text) { _mediator->SetBusy(true, Get(text)); }

void LobbyScreen::HideBusy() { _mediator->SetBusy(false, ""); }

std::string LobbyScreen::Get(Text text) const { return _localization->Get(text.key, text.fallback); }

}  // namespace quenrel
