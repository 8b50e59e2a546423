#pragma once

#include <map>

#include "Engine/UI/Widgets.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Room/LobbyPlayerViewData.h"

namespace quenrel {

class IAvatarService;
class ILocalizationService;
class ILocalizedTextApplier;
class LobbyPlayerItem;

// The half of the room screen on which one waits: who is there, how others get in, Start and Leave.
class MultiplayerLobbyMediator : public Component {
public:
    Event<> OnStartClicked, OnLeave, OnInviteFriend;
    Event<const std::string&> OnShareInvite;  // with the link

    void Construct(ILocalizationService* localizationService, ILocalizedTextApplier* localizedTextApplier,
                   IAvatarService* avatarService);
    Node* Panel() const { return _panel.Get(); }

    void ShowLobby(const std::string& roomName, bool isPublic, const std::string& password,
                   const std::string& shareLink);
    void SetShareLink(const std::string& shareLink);  // without one there is nothing to share or to invite to
    void SetPasswordText(const std::string& password, bool isPublic = false);
    void SetRegionText(const std::string& region);
    void SetStartButton(const std::string& label, bool interactable);
    void SetStartInteractable(bool interactable);

    void SetPlayers(const std::vector<LobbyPlayerViewData>& players, int localActor, int hostActor);
    // Those of a room that was lost: pale, and nobody is ready.
    void SetCachedPlayers(const std::vector<LobbyPlayerViewData>& players, int localActor, int hostActor);
    void ClearPlayers();

    FIELDS(_panel, _roomNameLabel, _passwordLabel, _regionLabel, _shareButtonLabel, _inviteFriendButtonLabel,
           _leaveButtonLabel, _roomNameText, _passwordText, _regionText, _playersContainer, _playerRow, _startButton,
           _startButtonLabel, _leaveButton, _shareButton, _inviteFriendButton)

private:
    void ApplyLocalization();
    void BindButtons();
    std::string FixDynamic(const std::string& text) const;
    void SetPlayersInternal(const std::vector<LobbyPlayerViewData>& players, int localActor, int hostActor, bool live);

    Ref<Node> _panel;
    Ref<Label> _roomNameLabel, _passwordLabel, _regionLabel;
    Ref<Label> _roomNameText, _passwordText, _regionText;
    Ref<Node> _playersContainer;
    TemplateRef _playerRow;
    Ref<Button> _startButton, _leaveButton, _shareButton, _inviteFriendButton;
    Ref<Label> _startButtonLabel, _leaveButtonLabel, _shareButtonLabel, _inviteFriendButtonLabel;

    ILocalizationService* _localizationService = nullptr;
    ILocalizedTextApplier* _localizedTextApplier = nullptr;
    IAvatarService* _avatarService = nullptr;
    std::map<int, Ref<LobbyPlayerItem>> _playerItems;  // by actor number
    std::string _lastShareLink;
};

}  // namespace quenrel
