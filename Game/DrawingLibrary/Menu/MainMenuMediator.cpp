/*
 * Turns the buttons and tiles of the main menu into events, and puts experience, streak, social
 * links, avatar and drawing tiles on its widgets. Construct comes first: it stores the
 * localization pointers that the text methods use without a check. Tiles come either from the
 * virtualized grid, which gets an adapter and then entries, or one by one through AddPreviewView
 * and one of the Bind methods.
 */
#include "Game/DrawingLibrary/Menu/MainMenuMediator.h"

#include "Engine/Tween/Tween.h"
#include "Game/DrawingLibrary/Tiles/PreviewGroupView.h"
#include "Game/Infrastructure/Localization/LocKeys.h"

namespace quenrel {

void MainMenuMediator::Construct(Camera* camera, ILocalizationService* localizationService,
                                 ILocalizedTextApplier* localizedTextApplier) {
    _localizationService = localizationService;
    _localizedTextApplier = localizedTextApplier;
    if (_canvas) _canvas->worldCamera = camera;
    const std::pair<Ref<Button>, Event<>*> buttons[] = {
        {_saved, &SavedClicked},
        {_achievementsButton, &AchievementsClicked},
        {_facebookButton, &FacebookClicked},
        {_instagramButton, &InstagramClicked},
        {_tiktokButton, &TiktokClicked},
        {_youtubeButton, &YoutubeClicked},
    };
    for (const auto& [button, clicked] : buttons) {
        // The pointer to the event is copied into the handler, because the array is gone by the
        // time of a tap. The event itself is a member and lasts as long as this component.
        if (button) button->Clicked.Subscribe(this, [clicked = clicked] { clicked->Raise(); });
    }
    ApplyLocalization();
}

void MainMenuMediator::UnsubscribeAll(const void* owner) {
    // GroupClicked has another type and is handled after the list. A new event has to be added
    // here too, or its listeners stay on after the owner leaves.
    for (Event<>* clicked : {&SavedClicked, &AchievementsClicked, &DadiZazeClicked, &MultiplayerClicked,
                             &FacebookClicked, &InstagramClicked, &TiktokClicked, &YoutubeClicked}) {
        clicked->UnsubscribeAll(owner);
    }
    GroupClicked.UnsubscribeAll(owner);
}

void MainMenuMediator::ApplyLocalization() {
    const std::pair<Ref<Label>, const char*> captions[] = {
        {_followUsText, LocKeys::MainMenu::FollowUs},
        {_newDrawingsEveryWeekText, LocKeys::MainMenu::NewDrawingsEveryWeek},
        {_profileText, LocKeys::MainMenu::Profile},
        {_savedText, LocKeys::MainMenu::Sketchbook},
    };
    for (const auto& [label, key] : captions) {
        if (label) _localizedTextApplier->Set(label.Get(), key, label->GetText());
    }
}

void MainMenuMediator::SetExperience(int experienceCount) {
    const std::string label = _localizationService->Get(LocKeys::MainMenu::XpShort, "XP");
    // With 120 points and the fallback label this reads "XP: 120"; only the number goes through
    // the left-to-right wrapping, not the label.
    _localizedTextApplier->SetRaw(
        _experienceText.Get(), label + ": " + _localizedTextApplier->WrapLtrIfNeeded(std::to_string(experienceCount)));
}

void MainMenuMediator::SetStreak(bool isActive, int dayCount) {
    // An active streak of three days gives a white outline, the paint switched on and a "3"; an
    // inactive one gives black, no paint and no number, whatever dayCount says.
    if (_streakIndicator) _streakIndicator->SetColor(isActive ? kWhite : kBlack);
    if (_streakPaint) _streakPaint->SetEnabled(isActive);
    // Without a number the flame has its chip to itself.
    if (_streakDayCount) _streakDayCount->GetNode().SetActive(isActive);
    _localizedTextApplier->SetRaw(_streakDayCount.Get(),
                                  isActive ? _localizedTextApplier->WrapLtrIfNeeded(std::to_string(dayCount)) : "");
}

void MainMenuMediator::ShowSocialButtons(const SocialPagesConfig& pages) {
    const std::pair<Ref<Button>, std::string_view> buttons[] = {
        {_facebookButton, pages.facebook},
        {_instagramButton, pages.instagram},
        {_tiktokButton, pages.tiktok},
        {_youtubeButton, pages.youtube},
    };
    bool isAnyShown = false;
    for (const auto& [button, address] : buttons) {
        // An empty address hides its button. With one address of the four filled, one button and
        // the caption show; with none, the caption goes too.
        if (button) button->GetNode().SetActive(!address.empty());
        isAnyShown |= !address.empty();
    }
    if (_followUsText) _followUsText->GetNode().SetActive(isAnyShown);
}

void MainMenuMediator::SetLayeredAvatar(const std::vector<AvatarLayerSprite>& sprites) {
    if (!_avatarPreviewView) return;
    _avatarPreviewView->GetNode().SetActive(true);
    _avatarPreviewView->ApplySprites(sprites);
}

void MainMenuMediator::InitializeVirtualizedGrid(IMainMenuPreviewGridAdapter* adapter) {
    if (_virtualizedGrid) _virtualizedGrid->Initialize(adapter);
}

void MainMenuMediator::SetPreviewEntries(std::vector<MainMenuPreviewEntry> entries) {
    if (_virtualizedGrid) _virtualizedGrid->SetEntries(std::move(entries));
}

void MainMenuMediator::ClearPreviewItems() {
    if (_virtualizedGrid) _virtualizedGrid->Clear();
    // The list is emptied before the first tile is destroyed, so nothing run by the destruction
    // can find a dying tile in it.
    for (const Ref<PreviewGroupView>& view : std::exchange(_groupViews, {})) {
        if (view) view->GetNode().Destroy();
    }
}

// Without a scroll view it reports 1, the top.
float MainMenuMediator::GetScrollPosition() const { return _scrollRect ? _scrollRect->VerticalPosition() : 1; }

void MainMenuMediator::SetScrollPosition(float position) {
    if (_scrollRect) _scrollRect->SetVerticalPosition(position);
}

void MainMenuMediator::AddPreviewView(PreviewGroupView& view) {
    // Tiles added this way are destroyed by ClearPreviewItems itself, while the grid is told to
    // clear its own.
    view.GetNode().SetLocalScale({0, 0, 0});
    ScaleTo(view.GetNode(), 1, 0.5f).Ease(Easing::OutBack);
    _groupViews.push_back(&view);
}

void MainMenuMediator::BindNormalGroupView(PreviewGroupView& view) {
    view.GroupClick.Subscribe(this, [this](const std::string& groupId) { GroupClicked.Raise(groupId); });
}

void MainMenuMediator::BindDadiZazeView(PreviewGroupView& view) {
    // The id is dropped, as the event already says which entry was tapped.
    view.GroupClick.Subscribe(this, [this](const std::string&) { DadiZazeClicked.Raise(); });
}

void MainMenuMediator::BindMultiplayerView(PreviewGroupView& view) {
    view.GroupClick.Subscribe(this, [this](const std::string&) { MultiplayerClicked.Raise(); });
}

}  // namespace quenrel
