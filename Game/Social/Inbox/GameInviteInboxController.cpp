#include "Game/Social/Inbox/GameInviteInboxController.h"

#include <ranges>

#include "Engine/Base/Text.h"
#include "Engine/Base/Time.h"
#include "Engine/Data/Preferences.h"
#include "Game/DrawingLibrary/Catalogue/IDrawingDataService.h"
#include "Game/Infrastructure/Assets/IAssetProvider.h"
#include "Game/Infrastructure/Banners/IAppNotificationService.h"
#include "Game/Infrastructure/Localization/LocKeys.h"
#include "Game/Infrastructure/Runtime/IAppLifecycleState.h"
#include "Game/Infrastructure/States/StateMachine.h"
#include "Game/Multiplayer/Storage/MultiplayerEntryPayload.h"
#include "Game/Multiplayer/Storage/MultiplayerPreviewPathHelper.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Entry/MultiplayerCreateOrJoinRoomState.h"
#include "Game/Social/Friends/IFriendsService.h"
#include "Game/Social/Friends/IGameInviteService.h"
#include "Game/SoloDrawing/Controls/ExitDrawingDialog.h"

namespace quenrel {

namespace {

constexpr float kFirstDelaySeconds = 2;
constexpr float kStartupRetryIntervalSeconds = 0.5f;
constexpr float kPollIntervalSeconds = 8;
constexpr float kFastPollIntervalSeconds = 3;
constexpr float kFastPollDurationSeconds = 45;
constexpr float kErrorRetryDelaySeconds = 45;
constexpr double kFriendlessIntervalSeconds = 60;
constexpr size_t kMaxAnsweredInviteIds = 128;
constexpr size_t kMaxDeclinedInviteIds = 32;

constexpr const char* kDeclinedInviteIdsKey = "game_invite_declined_ids_v1";  // one a line, the newest first

// A "no" may never reach the server, which then offers the invitation again after the next start.
void RememberDeclined(const std::string& inviteId) {
    const std::string earlier = Preferences::GetText(kDeclinedInviteIdsKey);
    std::string ids = inviteId;
    for (const auto id : earlier | std::views::split('\n') | std::views::take(kMaxDeclinedInviteIds - 1)) {
        ids += '\n' + std::string(id.begin(), id.end());
    }
    Preferences::SetText(kDeclinedInviteIdsKey, ids);
    Preferences::Save();
}

bool WasDeclined(const std::string& inviteId) {
    return ('\n' + Preferences::GetText(kDeclinedInviteIdsKey) + '\n').find('\n' + inviteId + '\n') !=
           std::string::npos;
}

}  // namespace

GameInviteInboxController::GameInviteInboxController(
    IAppLifecycleState* lifecycle, IGameInviteService* gameInviteService, IFriendsService* friendsService,
    IDialogService* dialogService, StateMachine* stateMachine, IDrawingDataService* drawingDataService,
    IAppNotificationService* notificationService, IAssetProvider* assetProvider,
    ILocalizationService* localizationService)
    : _lifecycle(lifecycle),
      _gameInviteService(gameInviteService),
      _friendsService(friendsService),
      _dialogService(dialogService),
      _stateMachine(stateMachine),
      _drawingDataService(drawingDataService),
      _notificationService(notificationService),
      _assetProvider(assetProvider),
      _localizationService(localizationService) {}

// --- asking ----------------------------------------------------------------------------------------------------------

void GameInviteInboxController::Start() {
    if (!_running.IsActive() && IsAllowedHere()) RunSafe(Poll(_running.Enter()), "[GameInviteInbox] Polling failed");
}

void GameInviteInboxController::Stop() {
    _running.Exit();
    _fastPollingUntilUnscaledTime = 0;
}

// Comes with every screen.
void GameInviteInboxController::SetPollingAllowed(bool allowed) {
    _postponedInviteIds.clear();
    _pollingAllowed = allowed;
    allowed ? Start() : Stop();
}

void GameInviteInboxController::BoostPolling() {
    _looksForFriendsAt = 0;  // only friends can invite, so without any the list is behind
    if (!IsAllowedHere()) return;
    _fastPollingUntilUnscaledTime = Time::UnscaledNow() + kFastPollDurationSeconds;
    Start();
}

// The server may have been away at the start, or a first request have been accepted since.
Task<> GameInviteInboxController::LookForFirstFriend() {
    if (Time::UnscaledNow() < _looksForFriendsAt) co_return;
    _looksForFriendsAt = Time::UnscaledNow() + kFriendlessIntervalSeconds;
    try {
        co_await (_friendsService->IsInitialized() ? _friendsService->RefreshAsync({})
                                                   : _friendsService->InitializeAsync({}));
    } catch (...) {
        // The next turn is a minute away.
    }
}

bool GameInviteInboxController::IsAllowedHere() const {
    return _pollingAllowed && dynamic_cast<IGameInvitePollingAllowedState*>(_stateMachine->ActiveState());
}

// A finished drawing first has to get into the sketchbook: Join would drop it.
bool GameInviteInboxController::CanAccept() const {
    const auto* drawing = dynamic_cast<IDrawingState*>(_stateMachine->ActiveState());
    const bool isSaving = drawing && drawing->IsCompleting();
    return IsAllowedHere() && !isSaving && _lifecycle->IsPlayerWithUs();
}

bool GameInviteInboxController::HasFriends() const {
    return _friendsService->IsInitialized() && !_friendsService->Friends().empty();
}

// Any dialog counts: an invitation would take its place, and with it what the player was choosing or typing.
bool GameInviteInboxController::CanPoll() const {
    return CanAccept() && HasFriends() && !_dialogService->CurrentDialog() && !_isDeclining;
}

float GameInviteInboxController::PollInterval() const {
    return Time::UnscaledNow() < _fastPollingUntilUnscaledTime ? kFastPollIntervalSeconds : kPollIntervalSeconds;
}

Task<> GameInviteInboxController::Poll(CancelToken stopped) {
    bool hasPolled = false;
    float wait = kFirstDelaySeconds;
    for (;;) {
        co_await RealSeconds{wait};
        if (CanAccept() && !HasFriends()) co_await LookForFirstFriend();
        if (stopped.IsCancelled()) co_return;
        if (!CanPoll()) {
            wait = hasPolled ? PollInterval() : kStartupRetryIntervalSeconds;
            continue;
        }
        hasPolled = true;
        std::vector<GameInviteVM> invites;
        try {
            invites = co_await _gameInviteService->FetchPendingGameInvitesAsync({});
        } catch (...) {
            wait = kErrorRetryDelaySeconds;  // it could not sign in
            continue;
        }
        if (stopped.IsCancelled()) co_return;
        if (const GameInviteVM* invite = CanPoll() ? Pick(invites) : nullptr) Show(*invite);
        wait = PollInterval();
    }
}

const GameInviteVM* GameInviteInboxController::Pick(const std::vector<GameInviteVM>& invites) const {
    const auto isOneOf = [](const auto& ids, const std::string& id) { return std::ranges::count(ids, id) > 0; };
    for (const GameInviteVM& invite : invites) {
        const std::string& id = invite.InviteId;
        if (isOneOf(_answeredInviteIds, id) || WasDeclined(id) || isOneOf(_postponedInviteIds, id)) continue;
        if (_friendsService->IsBlocked(invite.FromUid)) continue;
        if (invite.ExpiresAtUnix < 1 || invite.ExpiresAtUnix > invite.ServerTimeUnix) return &invite;
    }
    return nullptr;
}

void GameInviteInboxController::MarkAnswered(const std::string& inviteId) {
    _answeredInviteIds.push_back(inviteId);
    if (_answeredInviteIds.size() > kMaxAnsweredInviteIds) _answeredInviteIds.pop_front();
}

// --- showing and answering -------------------------------------------------------------------------------------------

void GameInviteInboxController::Show(const GameInviteVM& invite) {
    Dialog dialog;
    try {
        dialog =
            dynamic_cast<IncomingGameInviteDialogView*>(_dialogService->ShowDialog(Dialogs::IncomingGameInviteDialog));
    } catch (...) {
        LogException("[GameInviteInbox] The dialog can't be made");
    }
    if (!dialog) {
        _dialogService->HideCurrentDialog();
        LogError("[GameInviteInbox] IncomingGameInviteDialogView not found on dialog prefab.");
        NotifyError("game_invite_dialog_missing", "Could not show game invite.");
        return;
    }
    const auto join = [this, invite, dialog] { RunSafe(Accept(invite, dialog), "[GameInviteInbox] Joining failed"); };
    const auto accept = [this, join, dialog, id = invite.InviteId] {
        if (!CanAccept()) return Hide(dialog);  // it comes again
        const auto* drawing = dynamic_cast<IDrawingState*>(_stateMachine->ActiveState());
        if (!drawing || !drawing->IsAnythingDrawn()) return join();
        _postponedInviteIds.push_back(id);  // for who stays
        ExitDrawingDialog::Ask(*_dialogService, join);
    };
    const auto decline = [this, invite, dialog] {
        RunSafe(Decline(invite, dialog), "[GameInviteInbox] Declining failed");
    };
    dialog->Init(BuildDialogData(invite), accept, decline, decline);
}

// The drawing's id is another player's word: catalogue, texts and pictures only look it up.
IncomingGameInviteDialogData GameInviteInboxController::BuildDialogData(const GameInviteVM& invite) const {
    IncomingGameInviteDialogData data{
        .Invite = invite, .FriendName = invite.FromDisplayName, .RoomName = invite.RoomName};
    std::string id(Trim(invite.DrawingId));
    if (id.empty()) return data;
    if (const MultiplayerDrawingConfig* drawing = _drawingDataService->GetMultiplayerDrawingById(id)) {
        id = drawing->drawingId;
        data.DrawingTitle = drawing->title;
    }
    for (const char* table : {"bat.", "drw."}) {
        const std::string title = _localizationService->TryGet(table + id).value_or("");
        if (IsBlank(title)) continue;
        data.DrawingTitle = title;
        break;
    }
    data.DrawingSprite = _assetProvider->LoadAsset<Sprite>(MultiplayerPreviewPathHelper::GetSpritePath(id));
    return data;
}

Task<> GameInviteInboxController::Accept(GameInviteVM invite, Dialog dialog) {
    if (!CanAccept()) co_return Hide(dialog);
    const std::optional<GameInviteVM> accepted = co_await Respond(std::move(invite), true);
    Hide(dialog);
    if (!accepted) co_return NotifyError("game_invite_accept_failed", "Could not accept invite.");
    if (!CanAccept()) co_return;
    const MultiplayerDrawingConfig* drawing = _drawingDataService->GetMultiplayerDrawingById(accepted->DrawingId);
    if (!drawing) co_return NotifyError("game_invite_drawing_missing", "Drawing is not available.");
    _stateMachine->Enter<MultiplayerCreateOrJoinRoomState>(MultiplayerEntryPayload{
        .drawingConfig = drawing, .inviteCode = accepted->InviteCode, .invitePassword = accepted->Password});
}

Task<> GameInviteInboxController::Decline(GameInviteVM invite, Dialog dialog) {
    RememberDeclined(invite.InviteId);
    Hide(dialog);
    _isDeclining = true;
    co_await Respond(std::move(invite), false);
    _isDeclining = false;
}

// A friend who has invited again since has replaced the invitation on the screen. The answer goes to the new one then.
Task<std::optional<GameInviteVM>> GameInviteInboxController::Respond(GameInviteVM invite, bool accepted) {
    MarkAnswered(invite.InviteId);
    try {
        GameInviteOpResult result = co_await _gameInviteService->RespondGameInviteAsync(invite.InviteId, accepted, {});
        if (result.Error == GameInviteError::InviteNotFound) {
            const std::vector<GameInviteVM> pending = co_await _gameInviteService->FetchPendingGameInvitesAsync({});
            const auto latest = std::ranges::find(pending, invite.FromUid, &GameInviteVM::FromUid);
            if (latest == pending.end()) co_return std::nullopt;
            invite = *latest;
            MarkAnswered(invite.InviteId);
            result = co_await _gameInviteService->RespondGameInviteAsync(invite.InviteId, accepted, {});
        }
        if (result.IsSuccess) co_return invite;
    } catch (...) {
        // It could not sign in.
    }
    co_return std::nullopt;
}

// While the server took its time, another dialog may have taken this one's place.
void GameInviteInboxController::Hide(Dialog dialog) {
    if (dialog && dialog.Get() == _dialogService->CurrentDialog()) _dialogService->HideCurrentDialog();
}

void GameInviteInboxController::NotifyError(const char* dedupKey, const char* message) {
    _notificationService->Enqueue({.DedupKey = dedupKey,
                                   .Type = AppNotificationType::Error,
                                   .Priority = AppNotificationPriority::High,
                                   .TitleKey = LocKeys::Dialogs::GameInvite::Error,
                                   .TitleFallback = "Invite error",
                                   .MessageFallback = message});
}

}  // namespace quenrel
