/*
 * Turns a finished match into a result screen, a final animation and booked progress. Open does
 * this in one pass, handing the HUD the experience total from before the reward so that it can
 * count up. The handle of the final animation is the only member that changes after construction:
 * Open may set it, and Close gives it up.
 */
#include "Game/Multiplayer/Results/MatchResultScreen.h"

#include "Engine/Base/Log.h"
#include "Engine/Scene/Template.h"
#include "Game/Achievement/Progress/Experience.h"
#include "Game/Achievement/Progress/IProgressService.h"
#include "Game/DrawScripts/Input/CameraController.h"
#include "Game/DrawScripts/Strokes/DrawnLine.h"
#include "Game/DrawScripts/Strokes/LineDataForSave.h"
#include "Game/GuidedDrawing/FinalAnimation/IFinalDrawingAnimation.h"
#include "Game/GuidedDrawing/Session/DrawnStepsContainer.h"
#include "Game/Infrastructure/Widgets/IUIFactory.h"
#include "Game/Services/Adverts/AdvertBreak.h"

namespace quenrel {

MatchResultScreen::MatchResultScreen(IUIFactory* uiFactory, IProgressService* progressService, AdvertBreak* advertBreak,
                                     ILocalizationService* localizationService,
                                     ILocalizedTextApplier* localizedTextApplier,
                                     IFinalDrawingAnimationPlaybackService* finalDrawingAnimationPlaybackService)
    : _uiFactory(uiFactory),
      _progressService(progressService),
      _advertBreak(advertBreak),
      _localizationService(localizationService),
      _localizedTextApplier(localizedTextApplier),
      _finalDrawingAnimationPlaybackService(finalDrawingAnimationPlaybackService) {}

MultiplayerDrawCompleteHUD* MatchResultScreen::Open(const Easel& easel, const FinishedPart& mine,
                                                    std::vector<Bounds> others) {
    const int earned = ExperienceFor(static_cast<size_t>(mine.LineCount), mine.Accuracy);
    MultiplayerDrawCompleteHUD* hud = nullptr;
    // Without the template `hud` stays null and just the showing is skipped. Other exceptions
    // reach the caller, before anything is booked.
    try {
        hud = _uiFactory->CreateMultiplayerDrawCompleteHUD();
    } catch (const MissingTemplate&) {
    }
    if (hud) {
        hud->Construct(Camera::Main(), _localizationService, _localizedTextApplier);
        // It still glides back, but nobody moves the result.
        if (easel.CameraController) easel.CameraController->SetEnabled(false);
        // `others` came by value, so its storage is reused: two strokes of others and three of
        // mine make five to frame.
        std::vector<Bounds> strokes = std::move(others);
        for (const auto& line : mine.Lines) strokes.push_back(line->Bounds());
        hud->FramePicture(strokes, easel.InitialCameraSize);

        // Must be read before AddExperience below. With 100 before and 20 earned the HUD gets 100
        // and 20; read later, it would start from 120.
        const int totalExpBefore = _progressService->GetExperience();
        hud->SetMyStats(mine.Accuracy, mine.Seconds, mine.LineCount, totalExpBefore);
        hud->AnimateExperience(mine.Lines, earned, totalExpBefore);
    }
    TryStartFinalAnimation(easel);
    _progressService->AddExperience(earned);
    _progressService->IncrementCompletedDrawings();
    return hud;
}

void MatchResultScreen::Close() {
    // The member is emptied before Stop runs, so a second Close finds nothing to stop.
    if (_finalAnimationHandle) std::exchange(_finalAnimationHandle, nullptr)->Stop();
}

void MatchResultScreen::TryStartFinalAnimation(const Easel& easel) {
    if (!easel.DrawnStepsContainer || !easel.FinalAnimationPlan) return;
    // A start that throws is only logged, so that Open still goes on to book the experience and
    // the drawing.
    try {
        _finalAnimationHandle = _finalDrawingAnimationPlaybackService->TryStart(easel.DrawnStepsContainer.Get(),
                                                                                &*easel.FinalAnimationPlan);
    } catch (const std::exception& error) {
        LogWarning(std::string("[MatchResultScreen] Failed to start final animation: ") + error.what());
    }
}

Task<> MatchResultScreen::ShowLeaveAdAsync(CancelToken left, double timeLimit) {
    co_await NextFrame{};  // the screen answers the tap first
    co_await _advertBreak->ShowAsync(InterstitialSlot::Complete, left, timeLimit);
    co_await _advertBreak->WaitForPlayerAsync(left);
}

void AddBoundsOf(const std::vector<LineDataForSave>& lines, std::vector<Bounds>& strokes) {
    for (const LineDataForSave& line : lines) {
        // Skipped before emplace_back, or a line without points would leave a box that covers no
        // stroke.
        if (line.IsDeleted || line.Points.empty()) continue;
        Bounds& stroke = strokes.emplace_back();
        // Each point is widened by the line width in x and y, so the box takes in the paint and
        // not just the middle of the line.
        for (const Vec3 point : line.Points) stroke.Add(Bounds::Around(point, {line.LineWidth, line.LineWidth, 0}));
    }
}

}  // namespace quenrel
