/*
 * Declares the state that owns a drawing's result from the end of drawing until the player goes
 * back. Enter stores the payload, and the HUD, the final animation and the share picture all draw
 * on that one copy until Exit clears it. The advert and share coroutines outlast the calls that
 * start them, which is why both take the visit's token.
 */
#pragma once

#include "Game/Infrastructure/States/EnterVersion.h"
#include "Game/Infrastructure/States/IState.h"
#include "Game/SoloDrawing/Flow/DrawCompletePayload.h"

namespace quenrel {

class AdvertBreak;
class DrawCompleteHUD;
class IAnalyticService;
class IAppLifecycleState;
class IFinalDrawingAnimationPlaybackHandle;
class IFinalDrawingAnimationPlaybackService;
class IImageGenerator;
class IInAppReviewService;
class ILocalizationService;
class ILocalizedTextApplier;
class IProgressService;
class IRemoteConfigService;
class IShareService;
class IUIFactory;
class StateMachine;

// The finished drawing comes alive, the player sees how it went and what it earned, and may share it.
class DrawCompleteState : public IPayloadedState<DrawCompletePayload> {
public:
    DrawCompleteState(StateMachine* stateMachine, IUIFactory* uiFactory, IImageGenerator* shareImageGenerator,
                      IShareService* shareService, IAnalyticService* analyticsService,
                      IInAppReviewService* inAppReviewService, IProgressService* progressService,
                      AdvertBreak* advertBreak, IRemoteConfigService* remoteConfigService,
                      IAppLifecycleState* lifecycle, ILocalizationService* localizationService,
                      ILocalizedTextApplier* localizedTextApplier,
                      IFinalDrawingAnimationPlaybackService* finalDrawingAnimationPlaybackService);

    void Enter(DrawCompletePayload drawCompletePayload) override;
    void Exit() override;

private:
    void ShowHud(int earnedExperience);
    // Does nothing unless the payload brings both the steps' container and a plan.
    void TryStartFinalAnimation();
    void TryRequestReviewIfEligible(int completedDrawings, bool hasPendingAd);
    void TrySpawnFirework();
    // Keeps the HUD's buttons off from its start until the advert is over or has been skipped.
    Task<> ShowCompleteAdAsync(CancelToken left);
    void OnShareButtonClick();
    // Started only by OnShareButtonClick, which has by then marked _externalUi as Share.
    Task<> ShareFlowAsync(CancelToken left);

    StateMachine* _stateMachine;
    IUIFactory* _uiFactory;
    IImageGenerator* _shareImageGenerator;
    IShareService* _shareService;
    IAnalyticService* _analyticsService;
    IInAppReviewService* _inAppReviewService;
    IProgressService* _progressService;
    AdvertBreak* _advertBreak;
    IRemoteConfigService* _remoteConfigService;
    IAppLifecycleState* _lifecycle;
    ILocalizationService* _localizationService;
    ILocalizedTextApplier* _localizedTextApplier;
    IFinalDrawingAnimationPlaybackService* _finalDrawingAnimationPlaybackService;

    // Must keep its plan until the animation has been stopped, since playback is started with a
    // pointer into it.
    DrawCompletePayload _drawing;
    EnterVersion _visit;
    // Set anew on each Enter and cleared in Exit, after this state's click handlers have been
    // removed.
    Ref<DrawCompleteHUD> _hud;
    std::shared_ptr<IFinalDrawingAnimationPlaybackHandle> _finalDrawingAnimationHandle;
    // What lies over the game now or will in a moment: never two at once.
    enum class ExternalUi { None, Share, Ad } _externalUi = ExternalUi::None;
};

}  // namespace quenrel
