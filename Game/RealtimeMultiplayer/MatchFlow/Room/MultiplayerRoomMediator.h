#pragma once

#include "Engine/Tween/Easing.h"
#include "Engine/UI/Layout.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Room/MultiplayerCreateJoinRoomMediator.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Room/MultiplayerLobbyMediator.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Room/OverlayMediator.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Room/RoomLayout.h"

namespace quenrel {

// The one screen of the scene "Room": the forms to create or join a room, and the lobby, which fade into each other.
// The states talk to it alone. Texts come ready to be shown, and none of them is read as markup.
class MultiplayerRoomMediator : public Component {
public:
    static constexpr const char* ForceSameDrawingPrefsKey = "mp.force_same_drawing";

    Event<const std::string&> OnRegionSelected;  // "auto" or a code
    // Room name, player count, password (empty for a public room), whether it is public, whether all draw the same.
    // The screen is busy already when this or OnJoinRoom is raised.
    Event<const std::string&, int, const std::string&, bool, bool> OnCreateRoom;
    Event<const std::string&, const std::string&> OnJoinRoom;      // room name or invite code, password or nothing
    Event<std::function<void(bool)>> OnRequestPublicRoomsConsent;  // the answer may outlive the screen
    Event<> OnCancel;                                              // also while it is busy
    Event<> OnStartClicked, OnInviteFriend, OnLeave;
    Event<const std::string&> OnShareInvite;  // with the link

    void Construct(Camera* camera, ILocalizationService* localization, ILocalizedTextApplier* textApplier,
                   IAvatarService* avatarService);

    // --- around both panels ------------------------------------------------------------------------------------------
    void SetSelectedDrawing(const std::string& title, std::shared_ptr<Sprite> sprite);
    void SetRegions(const std::vector<std::string>& codes, const std::string& current);  // none: the catalogue's
    void SetRegionDropdownVisible(bool visible);
    void SetRegionDropdownInteractable(bool interactable);
    void ShowStatus(const std::string& message);
    void ShowError(const std::string& message);
    void SetBusy(bool busy, const std::string& overlayMessage = {});

    // --- creating and joining ----------------------------------------------------------------------------------------
    void ShowCreateJoinUI();  // clears the status line
    void SetDefaultRoomName(const std::string& name) { _createJoin->SetDefaultRoomName(name); }
    void SetDefaultRoomPassword(const std::string& password) { _createJoin->SetDefaultRoomPassword(password); }
    void ConfigurePrivateRoomAvailability(bool allowed) { _createJoin->ConfigurePrivateRoomAvailability(allowed); }
    void SetMaxPlayers(int value) { _createJoin->SetMaxPlayers(value); }

    // --- the lobby ---------------------------------------------------------------------------------------------------
    void ShowLobby(const std::string& roomName, const std::string& inviteCode, bool canStart, bool isPublic,
                   const std::string& password, const std::string& shareLink, const std::string& drawingTitle,
                   std::shared_ptr<Sprite> drawingSprite);
    void SetLobbyRegionText(const std::string& region);
    void SetShareLink(const std::string& link) { _lobby->SetShareLink(link); }
    void SetStartButton(const std::string& label, bool interactable) { _lobby->SetStartButton(label, interactable); }
    void SetStartInteractable(bool interactable) { _lobby->SetStartInteractable(interactable); }
    void SetPasswordText(const std::string& password, bool isPublic = false) {
        _lobby->SetPasswordText(password, isPublic);
    }
    void SetPlayers(const std::vector<LobbyPlayerViewData>& players, int localActor, int hostActor) {
        _lobby->SetPlayers(players, localActor, hostActor);
    }
    void SetCachedPlayers(const std::vector<LobbyPlayerViewData>& players, int localActor, int hostActor) {
        _lobby->SetCachedPlayers(players, localActor, hostActor);
    }
    void ClearPlayers() { _lobby->ClearPlayers(); }

    FIELDS(_rootCanvas, _createJoinCanvas, _lobbyCanvas, _overlayCanvas, _createJoinCanvasRoot, _lobbyCanvasRoot,
           _createJoin, _lobby, _overlay, _layout, _cancelButton, _statusText, _statusRow, _statusPlate, _errorMark,
           _drawingPreviewImage, _drawingPreviewRoot, _drawingTitleText, _regionDropdown, _regionDropdownRoot,
           _regionList, _fadeDuration, _scaleDuration, _inEase, _outEase)

private:
    enum class ViewMode { None, CreateJoin, Lobby };

    void ListenToCreateJoin();
    void ListenToLobby();
    void SetStatus(const std::string& message, bool isError);
    void FadeIn(Group& root);
    void FadeOut(Group& root);

    Ref<Canvas> _rootCanvas, _createJoinCanvas, _lobbyCanvas, _overlayCanvas;
    Ref<Group> _createJoinCanvasRoot, _lobbyCanvasRoot;
    Ref<MultiplayerCreateJoinRoomMediator> _createJoin;
    Ref<MultiplayerLobbyMediator> _lobby;
    Ref<OverlayMediator> _overlay;
    Ref<RoomLayout> _layout;
    Ref<Button> _cancelButton;
    Ref<Label> _statusText;
    Ref<Node> _statusRow, _statusPlate, _errorMark;
    Ref<Image> _drawingPreviewImage;
    Ref<Node> _drawingPreviewRoot;
    Ref<Label> _drawingTitleText;
    Ref<Dropdown> _regionDropdown;
    Ref<Node> _regionDropdownRoot;
    Ref<GridLayout> _regionList;
    float _fadeDuration = 0.25f, _scaleDuration = 0.25f;
    Easing _inEase = Easing::OutBack, _outEase = Easing::InBack;

    ILocalizationService* _localizationService = nullptr;
    std::vector<std::string> _regionEntries;  // the drop-down's options
    ViewMode _mode = ViewMode::None;
};

}  // namespace quenrel
