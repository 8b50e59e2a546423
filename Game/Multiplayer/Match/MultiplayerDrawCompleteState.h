#pragma once

#include <set>

#include "Game/Infrastructure/States/EnterVersion.h"
#include "Game/Infrastructure/States/IState.h"
#include "Game/Multiplayer/Match/MultiplayerDrawingResult.h"

namespace quenrel {

class IAnalyticService;
class IFirebaseMultiplayerService;
class IInAppReviewService;
class IProgressService;
class IRemoteConfigService;
class MatchResultScreen;
class MultiplayerDrawCompleteHUD;
class StateMachine;

// The end of a ghost match. The player's part comes alive, earns its experience and is left for later matches at once;
// who has won is told when the last ghost has finished.
class MultiplayerDrawCompleteState : public IPayloadedState<MultiplayerDrawingResult> {
public:
    MultiplayerDrawCompleteState(StateMachine* stateMachine, MatchResultScreen* screen,
                                 IAnalyticService* analyticsService, IInAppReviewService* inAppReviewService,
                                 IRemoteConfigService* remoteConfigService,
                                 IFirebaseMultiplayerService* firebaseMultiplayerService,
                                 IProgressService* progressService);

    void Enter(MultiplayerDrawingResult drawingResult) override;
    void Exit() override;

private:
    Task<> UploadPlayerDrawingSafe();

    void BeginAwaitingOpponentResults();
    void StopAwaitingOpponentResults();
    void OnReplayCompleted(int index, std::shared_ptr<RemoteDrawingData> data);
    void ApplyOpponentAdjustedData(const MultiplayerOpponentResult& opponent);
    void FinalizeResultPresentation();
    void UpdateBattleAchievements(bool isWinner);
    void TryRequestReviewIfNeeded(bool isWinner);

    void OnMenuButtonClick();
    Task<> ShowMenuAdAndGoMenuAsync(CancelToken left);
    void GoMenuNow();

    StateMachine* _stateMachine;
    MatchResultScreen* _screen;
    IAnalyticService* _analyticsService;
    IInAppReviewService* _inAppReviewService;
    IRemoteConfigService* _remoteConfigService;
    IFirebaseMultiplayerService* _firebaseMultiplayerService;
    IProgressService* _progressService;

    MultiplayerDrawingResult _result;
    EnterVersion _visit;
    Ref<MultiplayerDrawCompleteHUD> _hud;
    std::set<int> _pendingOpponentIndexes;
    bool _leavingToMenu = false;
};

}  // namespace quenrel
