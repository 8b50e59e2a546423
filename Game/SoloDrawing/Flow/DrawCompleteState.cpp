/*
 * Presents a finished drawing, books its progress, and runs the advert and sharing around it.
 * Enter follows a strict order: the HUD gets the old experience total before the new points are
 * added, and the drawing is counted before the advert threshold is tested. Advert and sharing are
 * coroutines that shut each other out through _externalUi. Both hold the visit's token, so that
 * after Exit they stop before they touch the HUD or the marker of a later visit.
 */
#include "Game/SoloDrawing/Flow/DrawCompleteState.h"

#include "Engine/Base/Time.h"
#include "Engine/Graphics/Camera.h"
#include "Engine/Scene/Template.h"
#include "Game/Achievement/Progress/Experience.h"
#include "Game/Achievement/Progress/IProgressService.h"
#include "Game/DrawingLibrary/Menu/GroupPreviewState.h"
#include "Game/DrawingLibrary/Saving/IImageGenerator.h"
#include "Game/GuidedDrawing/FinalAnimation/IFinalDrawingAnimation.h"
#include "Game/GuidedDrawing/Session/DrawnStepsContainer.h"
#include "Game/Infrastructure/Runtime/IAppLifecycleState.h"
#include "Game/Infrastructure/States/StateMachine.h"
#include "Game/Infrastructure/Widgets/IUIFactory.h"
#include "Game/Services/Adverts/AdvertBreak.h"
#include "Game/Services/Device/IRemoteConfigService.h"
#include "Game/Services/Outreach/IAnalyticService.h"
#include "Game/Services/Outreach/IInAppReviewService.h"
#include "Game/Services/Outreach/IShareService.h"
#include "Game/SoloDrawing/Flow/DrawCompleteHUD.h"

namespace quenrel {

namespace {

constexpr float kFireworkAccuracy = 0.9f;
constexpr float kAdDelay = 1.6f;
// Seconds of real time for one round, counted from before the delay. After a delay of 1.6 seconds
// about 78.4 are left for the advert itself.
constexpr double kAdTimeLimit = 80;
constexpr double kShareSheetOpens = 0.5;  // the picture is made sooner than a double tap is over

}  // namespace

DrawCompleteState::DrawCompleteState(StateMachine* stateMachine, IUIFactory* uiFactory,
                                     IImageGenerator* shareImageGenerator, IShareService* shareService,
                                     IAnalyticService* analyticsService, IInAppReviewService* inAppReviewService,
                                     IProgressService* progressService, AdvertBreak* advertBreak,
                                     IRemoteConfigService* remoteConfigService, IAppLifecycleState* lifecycle,
                                     ILocalizationService* localizationService,
                                     ILocalizedTextApplier* localizedTextApplier,
                                     IFinalDrawingAnimationPlaybackService* finalDrawingAnimationPlaybackService)
    : _stateMachine(stateMachine),
      _uiFactory(uiFactory),
      _shareImageGenerator(shareImageGenerator),
      _shareService(shareService),
      _analyticsService(analyticsService),
      _inAppReviewService(inAppReviewService),
      _progressService(progressService),
      _advertBreak(advertBreak),
      _remoteConfigService(remoteConfigService),
      _lifecycle(lifecycle),
      _localizationService(localizationService),
      _localizedTextApplier(localizedTextApplier),
      _finalDrawingAnimationPlaybackService(finalDrawingAnimationPlaybackService) {}

void DrawCompleteState::Enter(DrawCompletePayload drawCompletePayload) {
    _visit.Enter();
    // A share or advert that was cut off by leaving does not reset this itself, so each visit has
    // to start from None.
    _externalUi = ExternalUi::None;
    _drawing = std::move(drawCompletePayload);
    try {
        _hud = _uiFactory->CreateDrawCompleteHUD();
    } catch (...) {
        LogException("[DrawCompleteState] Failed to create DrawCompleteHUD.");
        _stateMachine->Enter<GroupPreviewState>();
        // Returns before anything is counted, added or logged: without a HUD there is no result to
        // show.
        return;
    }
    const int earned = ExperienceFor(_drawing.Lines.size(), _drawing.Accuracy);
    // Must come before AddExperience, since Init wants the total without this drawing. With 100
    // points so far and 12 earned, the HUD starts at 100 and the service ends at 112.
    ShowHud(earned);
    TryStartFinalAnimation();

    // Counted before it is read back, so this drawing is included: at the default threshold of 3,
    // the third drawing raises 2 to 3 and is the first that can bring an advert.
    _progressService->IncrementCompletedDrawings();
    _progressService->AddExperience(earned);
    const int completed = _progressService->GetCompletedDrawingsCount();
    const int threshold = _remoteConfigService->GetInt("InterstitialAdDrawingsThreshold", 3);
    const bool isAdDue = completed >= threshold && _advertBreak->MayShow();
    // Asked before the advert begins. _externalUi is still None at this point, so isAdDue is what
    // tells the review service that an advert is coming.
    TryRequestReviewIfEligible(completed, isAdDue);
    if (isAdDue) RunSafe(ShowCompleteAdAsync(_visit.Token()), "[DrawCompleteState] ShowCompleteAdFlowAsync failed");
    if (_drawing.Accuracy >= kFireworkAccuracy) TrySpawnFirework();
    _analyticsService->LogDrawingCompleted(_drawing.Context.DrawingId(), _drawing.DrawingDuration, _drawing.Accuracy);
}

void DrawCompleteState::Exit() {
    _visit.Exit();
    // Stops the animation before _drawing is emptied below, because TryStart was given a pointer
    // to the plan inside it. The handle is null when no animation was started.
    if (_finalDrawingAnimationHandle) std::exchange(_finalDrawingAnimationHandle, nullptr)->Stop();
    if (_hud) {
        _hud->MenuButtonClick.UnsubscribeAll(this);
        _hud->ShareButtonClick.UnsubscribeAll(this);
    }
    _hud = nullptr;  // goes with the scene
    _drawing = {};
}

void DrawCompleteState::ShowHud(int earnedExperience) {
    try {
        _hud->Construct(Camera::Main(), _localizationService, _localizedTextApplier);
        _hud->Init(_drawing, earnedExperience, _progressService->GetExperience());
    } catch (const std::exception& error) {
        LogWarning(std::string("[DrawCompleteState] HUD Construct threw: ") + error.what());
    }
    // Subscribed outside the try block, so the menu button still leads out when filling the HUD
    // has failed.
    _hud->MenuButtonClick.Subscribe(this, [this] { _stateMachine->Enter<GroupPreviewState>(); });
    _hud->ShareButtonClick.Subscribe(this, &DrawCompleteState::OnShareButtonClick);
}

void DrawCompleteState::TryStartFinalAnimation() {
    // Both are optional; without either the drawing simply stays still.
    if (!_drawing.DrawnStepsContainer || !_drawing.FinalAnimationPlan) return;
    _finalDrawingAnimationHandle = _finalDrawingAnimationPlaybackService->TryStart(_drawing.DrawnStepsContainer.Get(),
                                                                                   &*_drawing.FinalAnimationPlan);
}

// A failed request is only logged, so it cannot keep Enter from going on to the advert, the
// firework and the analytics.
void DrawCompleteState::TryRequestReviewIfEligible(int completedDrawings, bool hasPendingAd) {
    try {
        _inAppReviewService->TryRequestReview({.Trigger = ReviewTrigger::SinglePlayerComplete,
                                               .CompletedDrawings = completedDrawings,
                                               .Accuracy = _drawing.Accuracy,
                                               .IsWinner = false,
                                               .HasPendingAd = hasPendingAd,
                                               .HasBlockingExternalUi = _externalUi != ExternalUi::None});
    } catch (const std::exception& error) {
        LogWarning(std::string("[DrawCompleteState] TryRequestReviewIfEligible failed: ") + error.what());
    }
}

void DrawCompleteState::TrySpawnFirework() {
    const TemplateRef firework = Template::Load("SFX/Firework");
    if (!firework) return LogWarning("[DrawCompleteState] There is no template SFX/Firework");
    firework->Instantiate().SetPosition({0, -6, 0});
}

// --- the advert ---------------------------------------------------------------------------------------------------

// The buttons wait for it: nobody shall tap them and hit an advert instead.
Task<> DrawCompleteState::ShowCompleteAdAsync(CancelToken left) {
    _hud->SetButtonsInteractable(false);
    double givenUpAt;
    do {
        co_await _advertBreak->WaitForPlayerAsync(left);
        givenUpAt = Time::RealNow() + kAdTimeLimit;
        // Adds up unscaled frame times, so a changed game speed does not alter the wait. At 0.5
        // seconds a frame it takes four frames: 0, 0.5, 1.0 and 1.5 are below 1.6, and 2.0 ends
        // it.
        for (float waited = 0; waited < kAdDelay; waited += Time::UnscaledDelta()) {
            co_await NextFrame{};
            // Throws out of the whole coroutine when the player has left, so the code below does
            // not run for a closed HUD.
            left.ThrowIfCancelled();
        }
        // Begins anew when the player went away meanwhile, or the device slept until the time was up.
    } while (Time::RealNow() >= givenUpAt || !_lifecycle->IsPlayerWithUs());

    // If sharing holds the screen, the advert is dropped for this drawing, not put off, and the
    // buttons come back at once.
    if (_externalUi == ExternalUi::None) {
        _externalUi = ExternalUi::Ad;
        // Gets only what is left of the round's time limit; the loop above has made sure that this
        // is more than zero when it was checked.
        co_await _advertBreak->ShowAsync(InterstitialSlot::Complete, left, givenUpAt - Time::RealNow());
        left.ThrowIfCancelled();
        _externalUi = ExternalUi::None;
    }
    if (_hud) _hud->SetButtonsInteractable(true);
}

// --- sharing ------------------------------------------------------------------------------------------------------

void DrawCompleteState::OnShareButtonClick() {
    if (_externalUi != ExternalUi::None) return;
    // Set before the coroutine starts, so a second tap is turned away while the picture is still
    // being made.
    _externalUi = ExternalUi::Share;
    RunSafe(ShareFlowAsync(_visit.Token()), "[DrawCompleteState]");
}

Task<> DrawCompleteState::ShareFlowAsync(CancelToken left) {
    try {
        const std::string picture =
            co_await _shareImageGenerator->GenerateImageForShareAsync(_drawing.Lines, _drawing.Context.Neon(), left);
        // The player may have left while the picture was made; then no share sheet may open over
        // another screen.
        left.ThrowIfCancelled();
        _shareService->ShareGeneratedImage(picture);  // which also tells the player when there is none
        // Keeps _externalUi at Share for this time, so neither a tap nor an advert gets in before
        // the sheet is up.
        co_await Delay(kShareSheetOpens, left);
    } catch (const Cancelled&) {
    } catch (const std::exception& error) {
        LogWarning(std::string("[DrawCompleteState] ShareFlow failed: ") + error.what());
    }
    // Reached after success and failure alike. After a cancel the marker is left alone, as it may
    // already belong to the next visit.
    if (!left.IsCancelled()) _externalUi = ExternalUi::None;
}

}  // namespace quenrel
