/*
 * Connects the profile screen's widgets to events and plain setters. Construct passes button
 * clicks on to the public events, fills in the fixed captions and puts the support id into its
 * waiting state, so it has to run before the screen is used. After that, data flows in through the
 * setters and taps flow out through the events. A widget that isn't set is skipped, so a scene may
 * leave some out.
 */
#include "Game/Achievement/Profile/ProfileMediator.h"

#include "Engine/Base/Text.h"
#include "Game/Infrastructure/Localization/ILocalizationService.h"
#include "Game/Infrastructure/Localization/LocKeys.h"

namespace quenrel {

void ProfileMediator::Construct(ILocalizationService* localizationService) {
    if (_safeArea) _safeArea->ForceRefresh();
    // The captured reference is to the event member itself and not to the parameter, so it stays
    // valid after connect returns. Handlers that subscribe after Construct are reached as well. A
    // second Construct would connect the buttons again.
    const auto connect = [this](const Ref<Button>& button, const Event<>& event) {
        if (button) button->Clicked.Subscribe(this, [&event] { event.Raise(); });
    };
    connect(_closeButton, CloseClicked);
    connect(_avatarButton, AvatarClicked);
    connect(_randomNameButton, RandomNameClicked);
    connect(_ageButton, AgeClicked);
    connect(_achievementsTabButton, AchievementsTabClicked);
    connect(_friendsTabButton, FriendsTabClicked);
    connect(_idCopyButton, IdCopyClicked);
    // A dash and a locked copy button until an id arrives.
    SetSupportId("", false);
    if (_friendsTabWidget) _friendsTabWidget->Construct(localizationService);
    Show(_levelCaptionText, localizationService->Get(LocKeys::Profile::LevelLabel, "Level"));
    Show(_ageButtonText, localizationService->Get(LocKeys::Profile::AgeButtonLabel, "Age"));
    Show(_achievementsTabText, localizationService->Get(LocKeys::Profile::AchievementsTab, "Achievements"));
    Show(_friendsTabText, localizationService->Get(LocKeys::Profile::FriendsTab, "Friends"));
}

// Drops the owner's handlers but leaves the buttons connected to the events. A new event needs a
// place in this list too, or its handlers would outlive the owner's visit.
void ProfileMediator::UnsubscribeAll(const void* owner) {
    for (Event<>* clicked : {&CloseClicked, &RandomNameClicked, &AvatarClicked, &AgeClicked, &AchievementsTabClicked,
                             &FriendsTabClicked, &IdCopyClicked}) {
        clicked->UnsubscribeAll(owner);
    }
}

void ProfileMediator::SetupStickerAlbum(IAchievementService* achievements, IUIFactory* uiFactory,
                                        ILocalizationService* localizationService,
                                        IAchievementStickerProvider* stickerProvider) {
    if (_stickerAlbum) _stickerAlbum->Construct(achievements, uiFactory, localizationService, stickerProvider);
}

// The two nodes are opposites, so one of them shows at a time.
void ProfileMediator::SetStreakBurns(bool burns) {
    if (_streakBurns) _streakBurns->SetActive(burns);
    if (_streakRests) _streakRests->SetActive(!burns);
}

void ProfileMediator::SetXp(float current, float max, const std::string& label) {
    // Keeps the division below from dividing by zero: 0 of 0 becomes 0 of 1, an empty ring.
    max = std::max(max, 1.0f);
    if (_xpSlider) {
        // The range goes first, so that a value of 150 out of 200 isn't measured against an
        // earlier end of 100.
        _xpSlider->SetRange(0, max);
        _xpSlider->SetValue(current);
    }
    // The ring takes a share from 0 to 1: 30 of 120 fills a quarter, and 150 of 100 stays at full.
    if (_xpRing) _xpRing->SetFillAmount(Clamp01(current / max));
    Show(_xpText, label);
}

void ProfileMediator::SetLayeredAvatar(const std::vector<AvatarLayerSprite>& sprites) {
    if (!_avatarPreviewView) return;
    _avatarPreviewView->GetNode().SetActive(true);
    _avatarPreviewView->ApplySprites(sprites);
}

// A blank id shows as a dash and can't be copied, even when available is true.
void ProfileMediator::SetSupportId(const std::string& value, bool available) {
    Show(_idText, "Support ID: " + (IsBlank(value) ? "—" : value));
    if (_idCopyButton) _idCopyButton->SetInteractable(available && !IsBlank(value));
}

// Switches the content and marks the chosen tab's card. Starting or stopping the friends' polling
// is left to the caller.
void ProfileMediator::ShowTab(bool friends) {
    const auto show = [](const Ref<Node>& root, const Ref<Button>& button, bool isOpen) {
        if (root) root->SetActive(isOpen);
        // Without a button, or without a card on it, there is nothing to mark.
        if (Card* card = button ? button->GetNode().Get<Card>() : nullptr) card->chosen = isOpen;
    };
    show(_achievementsTabRoot, _achievementsTabButton, !friends);
    show(_friendsTabRoot, _friendsTabButton, friends);
}

// Hides just the button; the tab's content keeps its state.
void ProfileMediator::SetFriendsTabVisible(bool visible) {
    if (_friendsTabButton) _friendsTabButton->GetNode().SetActive(visible);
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
