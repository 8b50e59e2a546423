/*
 * Passes button clicks on as events, animates the buttons, and arranges the result around the
 * finished picture. Construct must run before Init, which uses the camera stored there. Widgets
 * are checked before use, so a HUD without one of them still shows the others.
 */
#include "Game/SoloDrawing/Flow/DrawCompleteHUD.h"

#include "Engine/UI/Motion.h"
#include "Game/DrawScripts/Strokes/DrawnLine.h"
#include "Game/SoloDrawing/Result/MultiplayerMainPlayerStatsUI.h"

namespace quenrel {

void DrawCompleteHUD::OnCreated() {
    if (_menuButton) _menuButton->Clicked.Subscribe(this, [this] { MenuButtonClick.Raise(); });
    if (_shareButton) _shareButton->Clicked.Subscribe(this, [this] { ShareButtonClick.Raise(); });
}

void DrawCompleteHUD::OnStarted() {
    if (_menuButton) PopIn(_menuButton->GetNode(), ResultLayout::kCloseSeconds);
    Node* face = _shareButton ? _shareButton->GetNode().FindChild("Face") : nullptr;
    if (!face) return;
    // Hidden for half a second, then it pops to 1.2 and eases to 1.1; the whole sequence runs back
    // and forth without end.
    face->SetLocalScale({0, 0, 0});
    MakeSequence()
        .AppendInterval(0.5f)
        .Append(ScaleTo(*face, 1.2f, 0.5f).Ease(Easing::OutBack))
        .Append(ScaleTo(*face, 1.1f, 1.5f).Ease(Easing::InOutSine))
        .Loops(-1, LoopMode::Yoyo)
        .BoundTo(*face);
}

void DrawCompleteHUD::SetButtonsInteractable(bool interactable) {
    if (_buttons) _buttons->interactable = interactable;
}

void DrawCompleteHUD::Construct(Camera* camera, ILocalizationService* localizationService,
                                ILocalizedTextApplier* localizedTextApplier) {
    _mainCamera = camera;
    if (!_playerStatsUI) return;
    _playerStatsUI->Construct(localizationService, localizedTextApplier);
    // Stays hidden until Init has filled in the numbers.
    _playerStatsUI->GetNode().SetActive(false);
}

void DrawCompleteHUD::Init(const DrawCompletePayload& drawing, int earnedExperience, int totalExperience) {
    const Bounds picture = ResultLayout::PictureOf(drawing.Lines, drawing.CameraSize);
    if (_layout) _layout->CloseAround(picture, _mainCamera.Get(), drawing.CameraSize);
    if (!_playerStatsUI) return;
    // The duration loses its fraction: 75.9 seconds are shown as 75.
    _playerStatsUI->SetRaw(drawing.Accuracy, static_cast<int>(drawing.DrawingDuration),
                           static_cast<int>(drawing.Lines.size()));
    _playerStatsUI->SetTotalExperience(totalExperience);
    _playerStatsUI->Show();
    // Comes after the return above, so without the stats view no orbs fly.
    if (_experienceOrbs) _experienceOrbs->Fly(drawing.Lines, _mainCamera.Get(), earnedExperience, totalExperience);
}

}  // namespace quenrel
