#pragma once

#include "Game/Infrastructure/Banners/AppNotification.h"
#include "Game/Infrastructure/States/EnterVersion.h"
#include "Game/Infrastructure/States/IState.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Match/RealtimeMultiplayerDrawLoopPayload.h"

namespace quenrel {

class EaselBuilder;
class IAppNotificationService;
class ILocalizedTextApplier;
class ISceneLoader;
class IUIFactory;
class StateMachine;

// Prepares a live match, at its start or after a rejoin: the scene, the player's part and a display for each of the
// others. All of it goes to RealtimeMultiplayerDrawLoopState. When that fails, a banner says so and the list follows.
class RealtimeMultiplayerBootstrapState : public IPayloadedState<RealtimeMultiplayerPayload> {
public:
    RealtimeMultiplayerBootstrapState(StateMachine* stateMachine, ISceneLoader* sceneLoader, IUIFactory* uiFactory,
                                      IRealtimeMultiplayerService* realtime, IDrawingFactory* drawingFactory,
                                      EaselBuilder* easelBuilder, ILineTypeSettingsService* lineTypeSettingsService,
                                      ILocalizationService* localizationService,
                                      ILocalizedTextApplier* localizedTextApplier,
                                      IAppNotificationService* appNotificationService,
                                      IFinalDrawingAnimationPlaybackService* playbackService,
                                      RealtimeLobbyRecoveryCache* lobbyRecovery,
                                      RealtimeProgressRecoveryCache* progressMemory)
        : _stateMachine(stateMachine),
          _sceneLoader(sceneLoader),
          _uiFactory(uiFactory),
          _realtime(realtime),
          _drawingFactory(drawingFactory),
          _easelBuilder(easelBuilder),
          _lineTypeSettingsService(lineTypeSettingsService),
          _localizationService(localizationService),
          _localizedTextApplier(localizedTextApplier),
          _appNotificationService(appNotificationService),
          _playbackService(playbackService),
          _lobbyRecovery(lobbyRecovery),
          _progressMemory(progressMemory) {}

    void Enter(RealtimeMultiplayerPayload payload) override;
    void Exit() override;

private:
    Task<> EnterAsync(CancelToken left);
    void PrepareAndEnterLoop();
    bool TakeSeat();
    bool PrepareGameplayObjectsAndPrewarm();
    void InitHUD();
    void CreateRemoteVisualizers();
    void AbortBootstrapAndReturnToList(AppNotification banner);

    StateMachine* _stateMachine;
    ISceneLoader* _sceneLoader;
    IUIFactory* _uiFactory;
    IRealtimeMultiplayerService* _realtime;
    IDrawingFactory* _drawingFactory;
    EaselBuilder* _easelBuilder;
    ILineTypeSettingsService* _lineTypeSettingsService;
    ILocalizationService* _localizationService;
    ILocalizedTextApplier* _localizedTextApplier;
    IAppNotificationService* _appNotificationService;
    IFinalDrawingAnimationPlaybackService* _playbackService;
    RealtimeLobbyRecoveryCache* _lobbyRecovery;
    RealtimeProgressRecoveryCache* _progressMemory;

    EnterVersion _visit;
    RealtimeMultiplayerDrawLoopPayload _match;  // as far as it is ready
};

}  // namespace quenrel
