/*
 * Declares the profile screen as a set of events going out and setters coming in, with no link to
 * the profile's data. The owner calls Construct first, subscribes to the events, then pushes
 * finished texts and numbers through the setters. Before it lets go of the screen it calls
 * UnsubscribeAll with the same owner pointer it subscribed with.
 */
#pragma once

#include "Engine/UI/Widgets.h"
#include "Game/Achievement/FriendsTab/ProfileFriendsTabWidget.h"
#include "Game/Achievement/Profile/StickerAlbumWidget.h"
#include "Game/Avatar/Layers/AvatarLayeredPreviewView.h"
#include "Game/Infrastructure/Widgets/SafeAreaFilter.h"

namespace quenrel {

// The profile's screen. It decides nothing: ProfileState fills it and hears of every tap.
class ProfileMediator : public Component {
public:
    // Raised by the buttons once Construct has connected them. A tap changes nothing on the screen
    // by itself, not even the tab.
    Event<> CloseClicked, RandomNameClicked, AvatarClicked, AgeClicked;
    Event<> AchievementsTabClicked, FriendsTabClicked, IdCopyClicked;

    // Needs a localization service, which it uses without a check.
    void Construct(ILocalizationService* localizationService);
    void UnsubscribeAll(const void* owner);
    // Separate from Construct, as the album needs services that the rest of the screen doesn't.
    void SetupStickerAlbum(IAchievementService* achievements, IUIFactory* uiFactory,
                           ILocalizationService* localizationService, IAchievementStickerProvider* stickerProvider);

    void SetScreenTitle(const std::string& text) { Show(_screenTitleText, text); }
    void SetDisplayName(const std::string& text) { Show(_nameText, text); }
    void SetLevelText(const std::string& text) { Show(_levelText, text); }
    void SetCompletedDrawingsText(const std::string& text) { Show(_completedDrawingsText, text); }
    void SetAchievementsText(const std::string& text) { Show(_achievementsText, text); }
    void SetStreakText(const std::string& text) { Show(_streakText, text); }
    void SetStreakBurns(bool burns);
    // Current and max are on the same scale, and max is raised to at least 1. The label is shown
    // as given, so it must already hold the numbers.
    void SetXp(float current, float max, const std::string& label);
    void SetLayeredAvatar(const std::vector<AvatarLayerSprite>& sprites);
    // The copy button needs both available and an id that isn't blank.
    void SetSupportId(const std::string& value, bool available);

    // Null if the scene has no such widget.
    ProfileFriendsTabWidget* GetFriendsTabWidget() const { return _friendsTabWidget.Get(); }
    // The two calls are exclusive: showing one tab hides the other.
    void ShowAchievementsTab() { ShowTab(false); }
    void ShowFriendsTab() { ShowTab(true); }
    void SetFriendsTabVisible(bool visible);  // its button

    // An empty text shows "Loading...".
    void ShowLoading(const std::string& text);
    void HideLoading();

    FIELDS(_safeArea, _screenTitleText, _nameText, _avatarPreviewView, _avatarButton, _randomNameButton,
           _levelCaptionText, _levelText, _xpSlider, _xpRing, _xpText, _completedDrawingsText, _achievementsText,
           _streakText, _streakBurns, _streakRests, _achievementsTabButton, _friendsTabButton, _achievementsTabRoot,
           _friendsTabRoot, _friendsTabWidget, _achievementsTabText, _friendsTabText, _stickerAlbum, _closeButton,
           _ageButton, _ageButtonText, _overlayPanel, _overlayText, _idCopyButton, _idText)

private:
    // Accepts a label that isn't set, which spares the setters a check of their own.
    static void Show(const Ref<Label>& label, const std::string& text);
    void ShowTab(bool friends);

    // Any of these may be unset, so new code has to check before using one directly.
    Ref<SafeAreaFilter> _safeArea;
    Ref<Label> _screenTitleText, _nameText;
    Ref<AvatarLayeredPreviewView> _avatarPreviewView;
    Ref<Button> _avatarButton, _randomNameButton;
    // The caption is a fixed word from Construct; the other label holds the level's number and
    // changes with it.
    Ref<Label> _levelCaptionText, _levelText;
    Ref<Slider> _xpSlider;
    Ref<Image> _xpRing;  // shows the slider's value around the avatar
    Ref<Label> _xpText, _completedDrawingsText, _achievementsText, _streakText;
    // Shown in turn: the first while a streak is running, the second at 0 days.
    Ref<Node> _streakBurns, _streakRests;
    Ref<Button> _achievementsTabButton, _friendsTabButton;
    // The contents of the tabs, switched together with the marks on their buttons.
    Ref<Node> _achievementsTabRoot, _friendsTabRoot;
    Ref<ProfileFriendsTabWidget> _friendsTabWidget;
    Ref<Label> _achievementsTabText, _friendsTabText;
    Ref<StickerAlbumWidget> _stickerAlbum;
    Ref<Button> _closeButton, _ageButton;
    Ref<Label> _ageButtonText;
    Ref<Node> _overlayPanel;
    Ref<Label> _overlayText;
    Ref<Button> _idCopyButton;
    Ref<Label> _idText;
};

}  // namespace quenrel
