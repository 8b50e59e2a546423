/*
 * Ties the create/join panel, the lobby and the busy overlay into one screen: what the panels
 * raise goes up as events of this class, and what the states call goes down to the panels.
 * Construct has to run first, since it hands on the services and subscribes to the panels. After
 * that _mode says which panel is up, and ShowCreateJoinUI and ShowLobby fade only when it changes.
 * The region list, the status line and the chosen drawing belong to neither panel and are handled
 * here.
 */
#include "Game/RealtimeMultiplayer/MatchFlow/Room/MultiplayerRoomMediator.h"

#include <algorithm>

#include "Engine/Base/Text.h"
#include "Engine/Data/Preferences.h"
#include "Engine/UI/Motion.h"
#include "Game/Infrastructure/Localization/ILocalizationService.h"
#include "Game/Infrastructure/Localization/LocKeys.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Room/RealtimeRegionCatalog.h"

namespace quenrel {

namespace {

namespace Keys = LocKeys::MultiplayerRoom;
using Catalog = RealtimeRegionCatalog;

constexpr float kFadedScale = 0.97f;
constexpr int kMostRegionsInRow = 3;  // eighteen don't fit below each other
constexpr Color kStatusColor{0, 0, 0, 1}, kErrorColor{1, 0, 0, 1};

// A blank code counts as Auto, while one with nothing left in its normal form, such as "/2", gives
// an empty entry that RegionEntries leaves out.
std::string RegionEntry(const std::string& region) {
    return Catalog::IsAuto(region) ? Catalog::AutoDisplay : Catalog::Normalize(region);
}

// Each once, and "Auto" among them.
std::vector<std::string> RegionEntries(const std::vector<std::string>& regions) {
    // Repeats are found in the normal form: {"us", " US/East"} gives "Auto", "us". An Auto among
    // the codes keeps its place, otherwise it goes to the front, so the result is never empty.
    std::vector<std::string> entries;
    for (const std::string& region : regions) {
        const std::string entry = RegionEntry(region);
        if (!entry.empty() && std::ranges::count(entries, entry) == 0) entries.push_back(entry);
    }
    if (std::ranges::count(entries, Catalog::AutoDisplay) == 0) entries.insert(entries.begin(), Catalog::AutoDisplay);
    return entries;
}

}  // namespace

void MultiplayerRoomMediator::Construct(Camera* camera, ILocalizationService* localization,
                                        ILocalizedTextApplier* textApplier, IAvatarService* avatarService) {
    for (Canvas* canvas : {_rootCanvas.Get(), _createJoinCanvas.Get(), _lobbyCanvas.Get(), _overlayCanvas.Get()}) {
        canvas->worldCamera = camera;
    }
    _localizationService = localization;
    _createJoin->Construct(textApplier);
    // On unless the player has switched it off. It is set before ListenToCreateJoin subscribes, so
    // restoring the choice can't be stored as a new one.
    _createJoin->SetForceSameDrawing(Preferences::GetInt(ForceSameDrawingPrefsKey, 1) == 1);
    ListenToCreateJoin();
    _lobby->Construct(localization, textApplier, avatarService);
    ListenToLobby();
    _overlay->Construct(localization, textApplier);
    // Only reports the wish; the overlay and the busy form are left to whoever hears OnCancel.
    _cancelButton->Clicked.Subscribe(this, [this] {
        ShowStatus(_localizationService->Get(Keys::StatusCancelled, "Cancelled."));
        OnCancel.Raise();
    });
    _regionDropdown->Changed.Subscribe(this, [this](int index) {
        // The index counts in _regionEntries, which SetRegions changes together with the
        // drop-down's options. Normalizing turns the shown "Auto" into the code "auto".
        OnRegionSelected.Raise(Catalog::Normalize(_regionEntries.at(static_cast<size_t>(index))));
    });

    // Switched off before the first ShowCreateJoinUI, so that its FadeOut finds nothing to fade
    // and the lobby isn't seen on opening.
    _lobbyCanvasRoot->GetNode().SetActive(false);
    SetRegions({}, Catalog::Auto);
    ShowCreateJoinUI();
}

void MultiplayerRoomMediator::ListenToCreateJoin() {
    _createJoin->OnCreateRoom.Subscribe(
        this, [this](const std::string& room, int count, const std::string& password, bool isPublic, bool sameDrawing) {
            // Status and overlay come before the event, so a listener that fails at once can end
            // the busy state and show its error without either being overwritten here.
            ShowStatus(_localizationService->Format(Keys::StatusCreatingRoomTemplate,
                                                    "Creating room '{room}' for {count} players...",
                                                    {{"room", room}, {"count", std::to_string(count)}}));
            SetBusy(true, _localizationService->Get(Keys::OverlayCreating, "Creating..."));
            OnCreateRoom.Raise(room, count, password, isPublic, sameDrawing);
        });
    _createJoin->OnJoinRoom.Subscribe(this, [this](const std::string& room, const std::string& password) {
        ShowStatus(
            _localizationService->Format(Keys::StatusJoiningRoomTemplate, "Joining {room}...", {{"room", room}}));
        SetBusy(true, _localizationService->Get(Keys::OverlayJoining, "Joining..."));
        OnJoinRoom.Raise(room, password);
    });
    _createJoin->OnRequestPublicRoomsConsent.Subscribe(this, [this](std::function<void(bool)> answer) {
        // With nobody to ask, the answer is no, and the form isn't left waiting for one.
        if (!OnRequestPublicRoomsConsent.HasSubscribers()) return answer(false);
        OnRequestPublicRoomsConsent.Raise(std::move(answer));
    });
    _createJoin->OnForceSameDrawingChanged.Subscribe(this, [](bool on) {
        Preferences::SetInt(ForceSameDrawingPrefsKey, on ? 1 : 0);
        Preferences::Save();
    });
}

void MultiplayerRoomMediator::ListenToLobby() {
    _lobby->OnStartClicked.Subscribe(this, [this] { OnStartClicked.Raise(); });
    _lobby->OnLeave.Subscribe(this, [this] { OnLeave.Raise(); });
    _lobby->OnInviteFriend.Subscribe(this, [this] { OnInviteFriend.Raise(); });
    _lobby->OnShareInvite.Subscribe(this, [this](const std::string& link) { OnShareInvite.Raise(link); });
}

// --- around both panels ----------------------------------------------------------------------------------------------

void MultiplayerRoomMediator::SetSelectedDrawing(const std::string& title, std::shared_ptr<Sprite> sprite) {
    // A title or a picture alone is enough to show the preview. The sprite is moved away only
    // after the tests that still need it, and Arrange runs last because it looks at whether the
    // preview is active.
    _drawingPreviewRoot->SetActive(!IsBlank(title) || sprite);
    _drawingTitleText->SetText(IsBlank(title) ? "" : title);
    _drawingPreviewImage->GetNode().SetActive(sprite != nullptr);  // an image without a sprite is a white box
    _drawingPreviewImage->SetSprite(std::move(sprite));
    _layout->Arrange();
}

void MultiplayerRoomMediator::SetRegions(const std::vector<std::string>& codes, const std::string& current) {
    std::vector<std::string> entries = RegionEntries(codes.empty() ? Catalog::GetDisplayRegions() : codes);
    if (entries != _regionEntries) {  // the same ones again don't close the list under the player's finger
        _regionEntries = std::move(entries);
        _regionList->columns = std::min(static_cast<int>(_regionEntries.size()), kMostRegionsInRow);
        _regionDropdown->SetOptions(_regionEntries);
    }
    // A region that isn't offered selects the first entry, which is "Auto" in the catalogue's own
    // list. Selecting silently keeps this from coming back as OnRegionSelected.
    const auto found = std::ranges::find(_regionEntries, RegionEntry(current));
    _regionDropdown->SelectSilently(found == _regionEntries.end() ? 0
                                                                  : static_cast<int>(found - _regionEntries.begin()));
}

void MultiplayerRoomMediator::SetRegionDropdownVisible(bool visible) { _regionDropdownRoot->SetActive(visible); }

void MultiplayerRoomMediator::SetRegionDropdownInteractable(bool interactable) {
    _regionDropdown->SetInteractable(interactable);
}

void MultiplayerRoomMediator::ShowStatus(const std::string& message) { SetStatus(message, false); }

void MultiplayerRoomMediator::ShowError(const std::string& message) {
    // Has to come before the shake: it kills the row's tweens and would end one that had already
    // begun.
    SetStatus(message, true);
    // The row: what is in it gets its place from the layout, which would take a shake for a part of that.
    ShakePosition(*_statusRow, 0.3f, {10, 10, 0}, 20, 90);
}

void MultiplayerRoomMediator::SetStatus(const std::string& message, bool isError) {
    // A colour change or a shake of the message before must not run on into this one.
    KillTweens(&_statusText->GetNode());
    KillTweens(_statusRow.Get());
    _statusText->SetText(message);
    _statusPlate->SetActive(!message.empty());
    _errorMark->SetActive(isError);
    ColorTo(*_statusText, isError ? kErrorColor : kStatusColor, _fadeDuration * 0.6f);
}

void MultiplayerRoomMediator::SetBusy(bool busy, const std::string& overlayMessage) {
    _createJoin->SetBusy(busy);
    if (busy) {
        _overlay->Show(overlayMessage);
    } else {
        _overlay->HideImmediate();
    }
}

// --- from one panel to the other -------------------------------------------------------------------------------------

void MultiplayerRoomMediator::ShowCreateJoinUI() {
    _createJoin->SetPrivacyToggleVisible(true);
    SetRegionDropdownVisible(true);
    SetRegionDropdownInteractable(true);
    // Wipes an error too, so a ShowError that shall be read has to follow this call.
    ShowStatus("");
    _lobby->SetPasswordText("");
    _lobby->SetShareLink("");
    // What stands above is done on each call, the fades only on a real change; otherwise a repeat
    // would start the visible panel again from alpha 0.
    if (std::exchange(_mode, ViewMode::CreateJoin) == ViewMode::CreateJoin) return;
    FadeOut(*_lobbyCanvasRoot);
    FadeIn(*_createJoinCanvasRoot);
}

void MultiplayerRoomMediator::ShowLobby(const std::string& roomName, const std::string& /*inviteCode*/,
                                        bool /*canStart*/, bool isPublic, const std::string& password,
                                        const std::string& shareLink, const std::string& drawingTitle,
                                        std::shared_ptr<Sprite> drawingSprite) {
    _createJoin->SetPrivacyToggleVisible(false);
    // A repeat call in the lobby refreshes its texts but neither fades again nor touches the
    // overlay.
    if (std::exchange(_mode, ViewMode::Lobby) != ViewMode::Lobby) {
        _overlay->HideImmediate();
        FadeOut(*_createJoinCanvasRoot);
        FadeIn(*_lobbyCanvasRoot);
    }
    SetRegionDropdownVisible(true);
    SetRegionDropdownInteractable(false);
    _lobby->ShowLobby(roomName, isPublic, password, shareLink);
    SetSelectedDrawing(drawingTitle, std::move(drawingSprite));
    ShowStatus(_localizationService->Get(Keys::StatusWaitingPlayers, "Waiting for players..."));
}

void MultiplayerRoomMediator::SetLobbyRegionText(const std::string& region) {
    _lobby->SetRegionText(region);
    SetRegions({}, region);  // the choice that can't be changed any more shall not say another
}

void MultiplayerRoomMediator::FadeIn(Group& root) {
    Node& node = root.GetNode();
    // An unfinished FadeOut would otherwise reach its last step and switch off the node that is
    // being shown.
    KillTweens(&node);
    node.SetActive(true);
    node.SetLocalScale({kFadedScale, kFadedScale, 1});
    root.alpha = 0;
    root.interactable = root.catchesPointer = true;
    FadeTo(root, 1, _fadeDuration);
    ScaleTo(node, 1, _scaleDuration).Ease(_inEase);
}

void MultiplayerRoomMediator::FadeOut(Group& root) {
    Node& node = root.GetNode();
    if (!node.IsSelfActive()) return;
    KillTweens(&node);
    // Blocked before the fade starts, so that a tap on the vanishing panel does nothing.
    root.interactable = root.catchesPointer = false;
    MakeSequence()
        .Append(FadeTo(root, 0, _fadeDuration))
        .Join(ScaleTo(node, kFadedScale, _scaleDuration).Ease(_outEase))
        .OnComplete([&node] { node.SetActive(false); });
}

}  // namespace quenrel
