/*
 * Declares the state that turns a chosen drawing into one that can be drawn. Enter starts the
 * coroutines and does not wait for them to finish, so Exit can come at any of their waits. Two
 * members tie them together: _visit supplies the token that tells them to stop, and _drawing
 * collects the parts for the hand-over.
 */
#pragma once

#include "Game/Infrastructure/States/EnterVersion.h"
#include "Game/Infrastructure/States/IState.h"
#include "Game/SoloDrawing/Flow/DrawLoopPayload.h"

namespace quenrel {

class AdvertBreak;
class EaselBuilder;
class IAppLifecycleState;
class IAppNotificationService;
class IAssetPackDeliveryService;
class IDrawingContentLocator;
class ILocalizationService;
class ILocalizedTextApplier;
class IProgressService;
class IRemoteConfigService;
class ISceneLoader;
class IUIFactory;
class StateMachine;
// Declaring it is enough here, even for the by-value parameter below; the .cpp needs the full
// type.
struct DrawingContentRef;

// Prepares a drawing behind a veil: the scene, the tools, the drawing's steps, perhaps an advert. Then the drawing goes
// to DrawLoopState. What goes wrong is logged, and the player is back among the group's drawings.
class DrawBootstrapState : public IPayloadedState<DrawStartContext> {
public:
    DrawBootstrapState(StateMachine* stateMachine, ISceneLoader* sceneLoader, IUIFactory* uiFactory,
                       IDrawingFactory* drawingFactory, IDrawingContentLocator* drawingContentLocator,
                       IAssetPackDeliveryService* assetPackDeliveryService, AdvertBreak* advertBreak,
                       IRemoteConfigService* remoteConfigService, IProgressService* progressService,
                       IAppLifecycleState* lifecycle, ILocalizationService* localizationService,
                       ILocalizedTextApplier* localizedTextApplier, EaselBuilder* easelBuilder,
                       IAppNotificationService* appNotificationService);

    void Enter(DrawStartContext context) override;
    void Exit() override;

private:
    Task<> EnterAsync(CancelToken left);
    void SetUpScene();
    // Reports no result: a GuidedDrawing that is still null afterwards tells EnterAsync to try
    // again.
    Task<> InitializeSceneObjectsSafeAsync(CancelToken left);
    ILineDrawer& CreateLineDrawer();
    // Takes contentRef by value, so the coroutine has its own copy across the wait for the pack.
    Task<bool> EnsureDrawingContentAvailableAsync(DrawingContentRef contentRef, CancelToken left);
    void ShowGroupDownloadFailedNotification(const std::string& groupId);
    Task<> WaitStartAdIfNeeded(CancelToken left);
    void EnterLoop();

    // The constructor only stores these pointers and the methods use them unchecked, so each
    // service must be there for as long as the state is used.
    StateMachine* _stateMachine;
    ISceneLoader* _sceneLoader;
    IUIFactory* _uiFactory;
    IDrawingFactory* _drawingFactory;
    IDrawingContentLocator* _drawingContentLocator;
    IAssetPackDeliveryService* _assetPackDeliveryService;
    AdvertBreak* _advertBreak;
    IRemoteConfigService* _remoteConfigService;
    IProgressService* _progressService;
    IAppLifecycleState* _lifecycle;
    ILocalizationService* _localizationService;
    ILocalizedTextApplier* _localizedTextApplier;
    EaselBuilder* _easelBuilder;
    IAppNotificationService* _appNotificationService;

    EnterVersion _visit;
    DrawLoopPayload _drawing;  // as far as it is ready
};

}  // namespace quenrel
