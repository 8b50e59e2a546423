/*
 * Holds the widgets of the main menu behind events and setters, so that its state deals with
 * neither buttons nor labels. The state constructs it, subscribes, hands over the grid adapter and
 * the entries, and on leaving calls UnsubscribeAll and ClearPreviewItems. A screen with no grid
 * can be filled tile by tile instead.
 */
#pragma once

#include "Engine/UI/Canvas.h"
#include "Game/Avatar/Layers/AvatarLayeredPreviewView.h"
#include "Game/DrawingLibrary/Menu/MainMenuVirtualizedGrid.h"
#include "Game/DrawingLibrary/Menu/SocialPagesConfig.h"
#include "Game/Infrastructure/Localization/ILocalizedTextApplier.h"

namespace quenrel {

// The main menu's screen.
class MainMenuMediator : public Component {
public:
    Event<> SavedClicked;
    Event<> AchievementsClicked;
    // This event and the next are raised by tiles, through the Bind methods, and not by buttons of
    // the screen. With a grid, the adapter's own callbacks carry such taps.
    Event<> DadiZazeClicked;
    Event<> MultiplayerClicked;
    Event<const std::string&> GroupClicked;
    Event<> FacebookClicked;
    Event<> InstagramClicked;
    Event<> TiktokClicked;
    Event<> YoutubeClicked;
    // Takes the owner's handlers off every event above.
    void UnsubscribeAll(const void* owner);

    void Construct(Camera* camera, ILocalizationService* localizationService,
                   ILocalizedTextApplier* localizedTextApplier);
    void SetExperience(int experienceCount);
    void SetStreak(bool isActive, int dayCount);
    void ShowSocialButtons(const SocialPagesConfig& pages);
    void SetLayeredAvatar(const std::vector<AvatarLayerSprite>& sprites);

    // Comes before SetPreviewEntries. The adapter is passed as a plain pointer, so the caller
    // keeps it alive until ClearPreviewItems.
    void InitializeVirtualizedGrid(IMainMenuPreviewGridAdapter* adapter);
    void SetPreviewEntries(std::vector<MainMenuPreviewEntry> entries);
    void ClearPreviewItems();
    float GetScrollPosition() const;  // 1 is the top
    void SetScrollPosition(float position);
    // Falls back to 5 columns without a grid.
    int GetVirtualizedGridColumns() const { return _virtualizedGrid ? _virtualizedGrid->Columns() : 5; }

    // A screen without a grid is given its tiles one by one, and tells of their taps itself.
    Node* PreviewContainer() const { return _previewItemConatiner.Get(); }
    // From here on ClearPreviewItems destroys the tile's node; the Bind methods only listen and do
    // not add it.
    void AddPreviewView(PreviewGroupView& view);
    void BindNormalGroupView(PreviewGroupView& view);
    void BindDadiZazeView(PreviewGroupView& view);
    void BindMultiplayerView(PreviewGroupView& view);

    FIELDS(_canvas, _saved, _achievementsButton, _scrollRect, _previewItemConatiner, _experienceText, _streakIndicator,
           _streakPaint, _streakDayCount, _facebookButton, _instagramButton, _tiktokButton, _youtubeButton,
           _newDrawingsEveryWeekText, _followUsText, _profileText, _savedText, _avatarPreviewView, _virtualizedGrid)

private:
    // Called by Construct once the applier is stored.
    void ApplyLocalization();

    Ref<Canvas> _canvas;
    Ref<Button> _saved, _achievementsButton;
    Ref<ScrollView> _scrollRect;
    Ref<Node> _previewItemConatiner;
    Ref<Label> _experienceText;
    Ref<Image> _streakIndicator, _streakPaint;  // the flame's lines, and its colours while it burns
    Ref<Label> _streakDayCount;
    Ref<Button> _facebookButton, _instagramButton, _tiktokButton, _youtubeButton;
    Ref<Label> _newDrawingsEveryWeekText, _followUsText, _profileText, _savedText;
    Ref<AvatarLayeredPreviewView> _avatarPreviewView;
    Ref<MainMenuVirtualizedGrid> _virtualizedGrid;
    // This pointer and the next stay null until Construct.
    ILocalizationService* _localizationService = nullptr;
    ILocalizedTextApplier* _localizedTextApplier = nullptr;
    std::vector<Ref<PreviewGroupView>> _groupViews;  // those that no grid looks after
};

}  // namespace quenrel
