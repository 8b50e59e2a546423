/*
 * Shows a room with its name, password, region, share link and players, and passes clicks on as
 * events. Construct has to run first, since the methods for texts and players use the services it
 * stores. Both kinds of player list go through SetPlayersInternal, which keeps one row for each
 * actor number and reuses it at the next update. A live list gives full rows; a cached one shows
 * the same rows dimmed and inert, until a live list brings them back.
 */
#include "Game/RealtimeMultiplayer/MatchFlow/Room/MultiplayerLobbyMediator.h"

#include <algorithm>

#include "Engine/UI/Canvas.h"
#include "Game/Avatar/Layers/IAvatarService.h"
#include "Game/Infrastructure/Localization/ILocalizedTextApplier.h"
#include "Game/Infrastructure/Localization/LocKeys.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Room/LobbyPlayerItem.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Room/RealtimeRegionCatalog.h"

namespace quenrel {

namespace {

namespace Keys = LocKeys::MultiplayerRoom;

constexpr float kRememberedAlpha = 0.45f;

}  // namespace

void MultiplayerLobbyMediator::Construct(ILocalizationService* localizationService,
                                         ILocalizedTextApplier* localizedTextApplier, IAvatarService* avatarService) {
    _localizationService = localizationService;
    _localizedTextApplier = localizedTextApplier;
    _avatarService = avatarService;
    // Needs the text applier stored above.
    ApplyLocalization();
    BindButtons();
}

void MultiplayerLobbyMediator::ApplyLocalization() {
    _localizedTextApplier->Set(_roomNameLabel.Get(), Keys::LabelRoomName, "Room Name");
    _localizedTextApplier->Set(_passwordLabel.Get(), Keys::LabelPassword, "Password");
    _localizedTextApplier->Set(_regionLabel.Get(), Keys::LabelRegion, "Region");
    _localizedTextApplier->Set(_shareButtonLabel.Get(), Keys::BtnShareLink, "Share Link");
    _localizedTextApplier->Set(_leaveButtonLabel.Get(), Keys::BtnLeave, "Leave");
    _localizedTextApplier->Set(_inviteFriendButtonLabel.Get(), Keys::InviteFriend, "Invite Friend");
}

void MultiplayerLobbyMediator::BindButtons() {
    _leaveButton->Clicked.Subscribe(this, [this] { OnLeave.Raise(); });
    _startButton->Clicked.Subscribe(this, [this] { OnStartClicked.Raise(); });
    _inviteFriendButton->Clicked.Subscribe(this, [this] { OnInviteFriend.Raise(); });
    _shareButton->Clicked.Subscribe(this, [this] {
        // A copy: whoever listens may bring a new link.
        if (!_lastShareLink.empty()) OnShareInvite.Raise(std::string(_lastShareLink));
    });
}

// --- the room --------------------------------------------------------------------------------------------------------

void MultiplayerLobbyMediator::ShowLobby(const std::string& roomName, bool isPublic, const std::string& password,
                                         const std::string& shareLink) {
    _localizedTextApplier->SetRaw(_roomNameText.Get(), FixDynamic(roomName));
    SetPasswordText(password, isPublic);
    _startButton->GetNode().SetActive(true);
    SetShareLink(shareLink);
}

// Also serves to withdraw a link: an empty one hides both the share and the invite button, and a
// click on share would raise nothing.
void MultiplayerLobbyMediator::SetShareLink(const std::string& shareLink) {
    _lastShareLink = shareLink;
    _shareButton->GetNode().SetActive(!shareLink.empty());
    _inviteFriendButton->GetNode().SetActive(!shareLink.empty());
    _inviteFriendButton->SetInteractable(!shareLink.empty());
}

// A public room has no password to show, so the word for "Public" takes its place.
void MultiplayerLobbyMediator::SetPasswordText(const std::string& password, bool isPublic) {
    const std::string text = isPublic ? _localizationService->GetRaw(Keys::LabelPublic, "Public") : password;
    _localizedTextApplier->SetRaw(_passwordText.Get(), FixDynamic(text));
}

void MultiplayerLobbyMediator::SetRegionText(const std::string& region) {
    const std::string code = RealtimeRegionCatalog::Normalize(region);
    // A region that normalizes to nothing is shown as the automatic choice instead of a blank.
    _localizedTextApplier->SetRaw(_regionText.Get(), FixDynamic(code.empty() ? RealtimeRegionCatalog::Auto : code));
}

void MultiplayerLobbyMediator::SetStartButton(const std::string& label, bool interactable) {
    _startButtonLabel->SetText(label);
    SetStartInteractable(interactable);
}

void MultiplayerLobbyMediator::SetStartInteractable(bool interactable) { _startButton->SetInteractable(interactable); }

// Text that comes from players or the server has no translation, so it is prepared here for
// right-to-left languages; in others it passes unchanged.
std::string MultiplayerLobbyMediator::FixDynamic(const std::string& text) const {
    return _localizationService->IsRightToLeftText() ? _localizationService->PostProcessPublic("<<dyn>>", text) : text;
}

// --- its players -----------------------------------------------------------------------------------------------------

void MultiplayerLobbyMediator::SetPlayers(const std::vector<LobbyPlayerViewData>& players, int localActor,
                                          int hostActor) {
    SetPlayersInternal(players, localActor, hostActor, true);
}

void MultiplayerLobbyMediator::SetCachedPlayers(const std::vector<LobbyPlayerViewData>& players, int localActor,
                                                int hostActor) {
    SetPlayersInternal(players, localActor, hostActor, false);
}

// With rows for 1, 2 and 3 and a list of 1, 3 and 4, row 2 is animated away, rows 1 and 3 are
// filled anew and row 4 is made. An empty list removes all rows at once, without animation.
void MultiplayerLobbyMediator::SetPlayersInternal(const std::vector<LobbyPlayerViewData>& players, int localActor,
                                                  int hostActor, bool live) {
    if (players.empty()) return ClearPlayers();
    std::erase_if(_playerItems, [&](const auto& entry) {
        if (std::ranges::count(players, entry.first, &LobbyPlayerViewData::Actor) > 0) return false;
        // The entry leaves the map now while its row is still shrinking, so the callback holds its
        // own reference to destroy it at the end. If the same number returns meanwhile, it gets a
        // new row and doesn't disturb the old one.
        if (const Ref<LobbyPlayerItem> item = entry.second) item->AnimateRemove([item] { item->GetNode().Destroy(); });
        return true;
    });
    for (const LobbyPlayerViewData& player : players) {
        // Actor numbers in the list start at 1; an entry without a valid one gets no row.
        if (player.Actor <= 0) continue;
        Ref<LobbyPlayerItem>& item = _playerItems[player.Actor];
        // Empty for a number that is new to the map.
        if (!item) item = _playerRow->Instantiate<LobbyPlayerItem>(_playersContainer.Get());
        // Kicking is offered only in a live list and only to the host; the row itself leaves it
        // out for the local player.
        item->Setup(player.Actor, player.Name, player.Actor == localActor, player.Actor == hostActor,
                    live && hostActor == localActor);
        // A remembered player is never shown as ready, since that may have changed. Setup leaves
        // the badge alone, so it has to be set here on each update.
        item->SetReady(live && player.Ready);
        item->SetAvatar(_avatarService->GetLayerSprites(player.AvatarConfig));
        Group& group = item->GetNode().GetOrAdd<Group>();
        // Set in both cases, because a row that was dimmed for a cached list is reused for the
        // live one.
        group.alpha = live ? 1 : kRememberedAlpha;
        group.interactable = group.catchesPointer = live;
    }
}

void MultiplayerLobbyMediator::ClearPlayers() {
    // The map is emptied before the first row is destroyed, so the loop runs over its own copy and
    // nothing can find a dying row in the member.
    for (const auto& [actor, item] : std::exchange(_playerItems, {})) {
        if (item) item->GetNode().Destroy();
    }
}

}  // namespace quenrel
