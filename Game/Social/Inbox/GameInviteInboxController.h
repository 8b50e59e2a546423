#pragma once

#include <deque>
#include <optional>

#include "Game/Infrastructure/States/EnterVersion.h"
#include "Game/Social/Dialogs/IncomingGameInviteDialogView.h"
#include "Game/Social/Inbox/IGameInviteInboxController.h"

namespace quenrel {

class IAppLifecycleState;
class IAppNotificationService;
class IAssetProvider;
class IDrawingDataService;
class IFriendsService;
class IGameInviteService;
class StateMachine;

// Asks only while the player is with us and has no dialog open; without friends, once a minute whether there is one.
// An invitation comes again until it is answered; Join leads to its room.
class GameInviteInboxController : public IGameInviteInboxController, public Object {
public:
    GameInviteInboxController(IAppLifecycleState* lifecycle, IGameInviteService* gameInviteService,
                              IFriendsService* friendsService, IDialogService* dialogService,
                              StateMachine* stateMachine, IDrawingDataService* drawingDataService,
                              IAppNotificationService* notificationService, IAssetProvider* assetProvider,
                              ILocalizationService* localizationService);

    void Start() override;
    void Stop() override;  // an open dialog stays, and an answer on its way goes on
    void SetPollingAllowed(bool allowed) override;
    void BoostPolling() override;

private:
    using Dialog = Ref<IncomingGameInviteDialogView>;

    bool IsAllowedHere() const;
    bool CanAccept() const;
    bool HasFriends() const;
    bool CanPoll() const;
    float PollInterval() const;

    Task<> Poll(CancelToken stopped);
    Task<> LookForFirstFriend();
    const GameInviteVM* Pick(const std::vector<GameInviteVM>& invites) const;
    void MarkAnswered(const std::string& inviteId);

    void Show(const GameInviteVM& invite);
    IncomingGameInviteDialogData BuildDialogData(const GameInviteVM& invite) const;
    Task<> Accept(GameInviteVM invite, Dialog dialog);
    Task<> Decline(GameInviteVM invite, Dialog dialog);
    Task<std::optional<GameInviteVM>> Respond(GameInviteVM invite, bool accepted);  // the answered one
    void Hide(Dialog dialog);
    void NotifyError(const char* dedupKey, const char* message);

    IAppLifecycleState* _lifecycle;
    IGameInviteService* _gameInviteService;
    IFriendsService* _friendsService;
    IDialogService* _dialogService;
    StateMachine* _stateMachine;
    IDrawingDataService* _drawingDataService;
    IAppNotificationService* _notificationService;
    IAssetProvider* _assetProvider;
    ILocalizationService* _localizationService;

    bool _pollingAllowed = false;
    bool _isDeclining = false;  // the answer may go to an invitation that nobody has been shown yet
    EnterVersion _running;
    double _fastPollingUntilUnscaledTime = 0;
    double _looksForFriendsAt = 60;                // the start has just done so
    std::deque<std::string> _answeredInviteIds;    // the oldest first
    std::vector<std::string> _postponedInviteIds;  // they wait until the present drawing is over
};

}  // namespace quenrel
