#include "Game/Achievement/Profile/ProfileMediator.h"

#include "Game/Infrastructure/Localization/ILocalizationService.h"
#include "Game/Infrastructure/Localization/LocKeys.h"

namespace quenrel {

void ProfileMediator::Construct(ILocalizationService* localizationService) {
    if (_safeArea) _safeArea->ForceRefresh();
    if (_closeButton) _closeButton->Clicked.Subscribe(this, [this] { CloseClicked.Raise(); });
    if (_avatarButton) _avatarButton->Clicked.Subscribe(this, [this] { AvatarClicked.Raise(); });
    if (_randomNameButton) _randomNameButton->Clicked.Subscribe(this, [this] { RandomNameClicked.Raise(); });
    if (_ageButton) _ageButton->Clicked.Subscribe(this, [this] { AgeClicked.Raise(); });
    Show(_levelCaptionText, localizationService->Get(LocKeys::Profile::LevelLabel, "Level"));
    Show(_ageButtonText, localizationService->Get(LocKeys::Profile::AgeButtonLabel, "Age"));
    Show(_achievementsTabText, localizationService->Get(LocKeys::Profile::AchievementsTab, "Achievements"));
}

void ProfileMediator::UnsubscribeAll(const void* owner) {
    for (Event<>* clicked : {&CloseClicked, &RandomNameClicked, &AvatarClicked, &AgeClicked}) {
        clicked->UnsubscribeAll(owner);
    }
}

void ProfileMediator::SetupStickerAlbum(IAchievementService* achievements, IUIFactory* uiFactory,
                                        ILocalizationService* localizationService,
                                        IAchievementStickerProvider* stickerProvider) {
    if (_stickerAlbum) _stickerAlbum->Construct(achievements, uiFactory, localizationService, stickerProvider);
}

void ProfileMediator::SetXp(float current, float max, const std::string& label) {
    max = std::max(max, 1.0f);
    if (_xpSlider) {
        _xpSlider->SetRange(0, max);
        _xpSlider->SetValue(current);
    }
    if (_xpRing) _xpRing->SetFillAmount(Clamp01(current / max));
    Show(_xpText, label);
}

void ProfileMediator::SetLayeredAvatar(const std::vector<AvatarLayerSprite>& sprites) {
    if (!_avatarPreviewView) return;
    _avatarPreviewView->GetNode().SetActive(true);
    _avatarPreviewView->ApplySprites(sprites);
}

void ProfileMediator::ShowLoading(const std::string& text) {
    if (_overlayPanel) _overlayPanel->SetActive(true);
    Show(_overlayText, text.empty() ? "Loading..." : text);
}

void ProfileMediator::HideLoading() {
    if (_overlayPanel) _overlayPanel->SetActive(false);
    Show(_overlayText, "");
}

void ProfileMediator::Show(const Ref<Label>& label, const std::string& text) {
    if (label) label->SetText(text);
}

}  // namespace quenrel
