/*
 * Declares the state between choosing a match and drawing in it. Enter starts a coroutine that
 * works through the private steps and gathers their results in one payload, which is either moved
 * on to the next state or abandoned on Exit. The services are plain pointers that the state uses
 * but does not delete, so they must outlive it.
 */
#pragma once

#include "Game/Infrastructure/Banners/AppNotification.h"
#include "Game/Infrastructure/States/EnterVersion.h"
#include "Game/Infrastructure/States/IState.h"
#include "Game/Multiplayer/Match/MultiplayerDrawLoopPayload.h"

namespace quenrel {

// Forward declarations are enough here, since the header just stores and copies pointers to these
// types.
class AdvertBreak;
class EaselBuilder;
class GhostLoader;
class IAppNotificationService;
class IBrushHudService;
class ILocalizedTextApplier;
class IProgressService;
class IRemoteConfigService;
class ISceneLoader;
class IUIFactory;
class StateMachine;

// Prepares a ghost match while "Loading..." sways: the scene, the player's part, perhaps an advert, then the opponents.
// All of it goes to MultiplayerDrawLoopState. When no match can be had, a banner says so and the list follows.
class MultiplayerDrawBootstrapState : public IPayloadedState<MultiplayerEntryPayload> {
public:
    MultiplayerDrawBootstrapState(StateMachine* stateMachine, ISceneLoader* sceneLoader, IUIFactory* uiFactory,
                                  IDrawingFactory* drawingFactory, EaselBuilder* easelBuilder, GhostLoader* ghostLoader,
                                  AdvertBreak* advertBreak, IRemoteConfigService* remoteConfigService,
                                  IProgressService* progressService, ILocalizationService* localizationService,
                                  ILocalizedTextApplier* localizedTextApplier,
                                  IAppNotificationService* appNotificationService, IBrushHudService* brushHudService)
        : _stateMachine(stateMachine),
          _sceneLoader(sceneLoader),
          _uiFactory(uiFactory),
          _drawingFactory(drawingFactory),
          _easelBuilder(easelBuilder),
          _ghostLoader(ghostLoader),
          _advertBreak(advertBreak),
          _remoteConfigService(remoteConfigService),
          _progressService(progressService),
          _localizationService(localizationService),
          _localizedTextApplier(localizedTextApplier),
          _appNotificationService(appNotificationService),
          _brushHudService(brushHudService) {}

    void Enter(MultiplayerEntryPayload payload) override;
    void Exit() override;

private:
    Task<> EnterAsync(CancelToken left);
    // Reports failure by calling GiveUp and then returning as usual, so the caller has to check
    // `left` afterwards.
    void SetUpScene(CancelToken left);
    // Has to pass before PrepareLocalDrawing, which uses the drawing config without a null check.
    bool CheckPayloadValidity() const;
    bool SetupGameUI(CancelToken left);
    Task<> UnlockMenuAfterDelayAsync(CancelToken left);
    void PrepareLocalDrawing();
    Task<> ShowStartAdIfDueAsync(CancelToken left);
    Task<> LoadRemoteAndEnterLoopAsync(CancelToken left);
    // Switches the state at once after queueing the banner, so a caller should return straight
    // after it and leave `_match` alone.
    void GiveUp(AppNotification banner);

    StateMachine* _stateMachine;
    ISceneLoader* _sceneLoader;
    IUIFactory* _uiFactory;
    IDrawingFactory* _drawingFactory;
    EaselBuilder* _easelBuilder;
    GhostLoader* _ghostLoader;
    AdvertBreak* _advertBreak;
    IRemoteConfigService* _remoteConfigService;
    IProgressService* _progressService;
    ILocalizationService* _localizationService;
    ILocalizedTextApplier* _localizedTextApplier;
    IAppNotificationService* _appNotificationService;
    IBrushHudService* _brushHudService;

    // Gives out the token for one visit. Work begun in that visit uses it to notice that the state
    // has been left.
    EnterVersion _visit;
    // Emptied by both the hand-over and Exit, so code that resumes after a wait must check its
    // token or the pointer it needs before using this.
    MultiplayerDrawLoopPayload _match;  // as far as it is ready
};

}  // namespace quenrel
