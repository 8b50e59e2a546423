// What the end of a ghost match and the end of a live one do alike: the screen closes around the picture, the player's
// part comes alive and earns its experience, and an advert may come on the way out. Opponents are the states' to show.
#pragma once

#include <memory>
#include <vector>

#include "Engine/Async/Cancel.h"
#include "Game/Multiplayer/Results/MultiplayerDrawCompleteHUD.h"
#include "Game/SoloDrawing/Easel/Easel.h"

namespace quenrel {

class AdvertBreak;
class IFinalDrawingAnimationPlaybackHandle;
class IFinalDrawingAnimationPlaybackService;
class IProgressService;
class IUIFactory;
struct LineDataForSave;

struct FinishedPart {
    const std::vector<std::shared_ptr<DrawnLine>>& Lines;
    float Accuracy = 0;
    int Seconds = 0;
    int LineCount = 0;
};

class MatchResultScreen {
public:
    MatchResultScreen(IUIFactory* uiFactory, IProgressService* progressService, AdvertBreak* advertBreak,
                      ILocalizationService* localizationService, ILocalizedTextApplier* localizedTextApplier,
                      IFinalDrawingAnimationPlaybackService* finalDrawingAnimationPlaybackService);

    // `others` is where the other parts are, or will be. Gives none without a template; the part counts all the same.
    MultiplayerDrawCompleteHUD* Open(const Easel& easel, const FinishedPart& mine, std::vector<Bounds> others);
    void Close();  // the screen itself goes with the scene, like the strokes

    // Ends when the advert, if there is one, is over and the player is with us; as cancelled when the state was left.
    Task<> ShowLeaveAdAsync(CancelToken left, double timeLimit);

private:
    void TryStartFinalAnimation(const Easel& easel);

    IUIFactory* _uiFactory;
    IProgressService* _progressService;
    AdvertBreak* _advertBreak;
    ILocalizationService* _localizationService;
    ILocalizedTextApplier* _localizedTextApplier;
    IFinalDrawingAnimationPlaybackService* _finalDrawingAnimationPlaybackService;

    std::shared_ptr<IFinalDrawingAnimationPlaybackHandle> _finalAnimationHandle;
};

// Where each stroke that is still there lies.
void AddBoundsOf(const std::vector<LineDataForSave>& lines, std::vector<Bounds>& strokes);

}  // namespace quenrel
