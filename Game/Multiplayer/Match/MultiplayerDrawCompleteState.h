#pragma once

#include <set>

#include "Game/Infrastructure/States/EnterVersion.h"
#include "Game/Infrastructure/States/IState.h"
#include "Game/Multiplayer/Match/MultiplayerDrawingResult.h"

namespace quenrel {

class AdvertBreak;
class IAnalyticService;
class IFinalDrawingAnimationPlaybackHandle;
class IFinalDrawingAnimationPlaybackService;
class IFirebaseMultiplayerService;
class IInAppReviewService;
class ILocalizationService;
class ILocalizedTextApplier;
class IProgressService;
class IRemoteConfigService;
class IUIFactory;
class MultiplayerDrawCompleteHUD;
class StateMachine;

// The end of a ghost match. The player's part comes alive, earns its experience and is left for later matches at once;
// who has won is told when the last ghost has finished.
class MultiplayerDrawCompleteState : public IPayloadedState<MultiplayerDrawingResult> {
public:
    MultiplayerDrawCompleteState(StateMachine* stateMachine, IUIFactory* uiFactory, IAnalyticService* analyticsService,
                                 IInAppReviewService* inAppReviewService, AdvertBreak* advertBreak,
                                 IRemoteConfigService* remoteConfigService,
                                 IFirebaseMultiplayerService* firebaseMultiplayerService,
                                 IProgressService* progressService, ILocalizationService* localizationService,
                                 ILocalizedTextApplier* localizedTextApplier,
                                 IFinalDrawingAnimationPlaybackService* finalDrawingAnimationPlaybackService);

    void Enter(MultiplayerDrawingResult drawingResult) override;
    void Exit() override;

private:
    void ShowHud(int earnedExperience);
    void TryStartFinalAnimation();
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
    IUIFactory* _uiFactory;
    IAnalyticService* _analyticsService;
    IInAppReviewService* _inAppReviewService;
    AdvertBreak* _advertBreak;
    IRemoteConfigService* _remoteConfigService;
    IFirebaseMultiplayerService* _firebaseMultiplayerService;
    IProgressService* _progressService;
    ILocalizationService* _localizationService;
    ILocalizedTextApplier* _localizedTextApplier;
    IFinalDrawingAnimationPlaybackService* _finalDrawingAnimationPlaybackService;

    MultiplayerDrawingResult _result;
    EnterVersion _visit;
    Ref<MultiplayerDrawCompleteHUD> _hud;
    std::shared_ptr<IFinalDrawingAnimationPlaybackHandle> _finalDrawingAnimationHandle;
    std::set<int> _pendingOpponentIndexes;
    bool _leavingToMenu = false;
};

}  // namespace quenrel
