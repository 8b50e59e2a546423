/*
 * Runs a visit to the profile: loads the scene, creates the view, connects it to the services and
 * keeps it up to date. Enter starts the work and returns at once, so the player can leave while it
 * is still waiting; the cancel token tells resumed work that its visit is over. A tap changes a
 * service or the state, and the profile's Changed event then redraws the view and publishes the
 * name. Exit undoes the subscriptions, since the services live on after the visit. The question
 * about the birthday comes last, once no other dialog is open.
 */
#include "Game/Achievement/Profile/ProfileState.h"

#include <fmt/format.h>

#include "Engine/Data/Preferences.h"
#include "Engine/Platform/System.h"
#include "Game/Achievement/Awards/IAchievementService.h"
#include "Game/Achievement/FriendsTab/FriendsTab.h"
#include "Game/Achievement/FriendsTab/PublicProfile.h"
#include "Game/Achievement/FriendsTab/SupportId.h"
#include "Game/Achievement/Player/IProfileService.h"
#include "Game/Achievement/Profile/AgeInputDialogView.h"
#include "Game/Achievement/Profile/ProfileMediator.h"
#include "Game/Achievement/Progress/IProfileStatsService.h"
#include "Game/Avatar/Editor/AvatarEditorState.h"
#include "Game/Avatar/Layers/IAvatarService.h"
#include "Game/DrawingLibrary/Menu/MainMenuState.h"
#include "Game/Infrastructure/Assets/ISceneLoader.h"
#include "Game/Infrastructure/States/StateMachine.h"
#include "Game/Infrastructure/Widgets/IUIFactory.h"

namespace quenrel {

namespace {

namespace Keys = LocKeys::Profile;

// 1 once the question has been answered, skipped or found needless.
constexpr const char* kAgePromptShownKey = "profile_age_prompt_shown_v1";

void MarkAgePromptShown() {
    Preferences::SetInt(kAgePromptShownKey, 1);
    // Saved at once, so the question doesn't return if the game is closed soon after.
    Preferences::Save();
}

}  // namespace

ProfileState::ProfileState(StateMachine* stateMachine, ISceneLoader* sceneLoader, IUIFactory* uiFactory,
                           IAchievementService* achievements, IProfileService* profile, IProfileStatsService* stats,
                           IDialogService* dialogs, ILocalizationService* localizationService,
                           IAchievementStickerProvider* stickers, IAvatarService* avatar, FriendsTab* friendsTab,
                           PublicProfile* publicProfile, SupportId* supportId, FriendBanners* banners)
    : _stateMachine(stateMachine),
      _sceneLoader(sceneLoader),
      _uiFactory(uiFactory),
      _achievements(achievements),
      _profile(profile),
      _stats(stats),
      _dialogs(dialogs),
      _localizationService(localizationService),
      _stickers(stickers),
      _avatar(avatar),
      _friendsTab(friendsTab),
      _publicProfile(publicProfile),
      _supportId(supportId),
      _banners(banners) {}

void ProfileState::Enter(ProfileEntryPayload payload) {
    RunSafe(EnterAsync(std::move(payload), _visit.Enter()), "[ProfileState] Showing the profile");
}

void ProfileState::Exit() {
    // The visit ends first, so that work resuming later finds its token cancelled.
    _visit.Exit();
    // Also reached when the player leaves during loading, before BeginVisit has been called.
    _friendsTab->EndVisit();
    _profile->Changed.UnsubscribeAll(this);
    _achievements->OnUnlocked.UnsubscribeAll(this);
    // There is no view if loading hadn't finished or the view couldn't be created.
    if (_view) _view->UnsubscribeAll(this);
    _view = nullptr;  // goes with its scene
}

// The payload is taken by value: it lives in the coroutine and is still there after the scene has
// loaded.
Task<> ProfileState::EnterAsync(ProfileEntryPayload payload, CancelToken left) {
    co_await _sceneLoader->LoadAsync(SceneEnum::Profile);
    // Without this check, a player who left during loading would get the profile's view in another
    // state's scene.
    if (left.IsCancelled()) co_return;
    _view = _uiFactory->CreateProfileView();
    if (!_view) {
        _stateMachine->Enter<MainMenuState>();  // an empty scene has no way out
        co_return;
    }
    // Construct goes first: it connects the buttons and prepares the friends' widget that
    // BeginVisit receives.
    _view->Construct(_localizationService);
    BindEvents();
    _friendsTab->BeginVisit(_view->GetFriendsTabWidget(), left);
    _view->SetupStickerAlbum(_achievements, _uiFactory, _localizationService, _stickers);
    _view->SetScreenTitle(_localizationService->Get(Keys::Title, "Profile"));
    // Changed reports later changes, so the first filling has to be asked for.
    RefreshProfileView();
    _view->SetFriendsTabVisible(true);
    // Not awaited, so a slow answer holds up neither the tabs nor the question about the birthday.
    RunSafe(LoadSupportIdAsync(left), "[ProfileState] Loading the support id");
    // A friend's code opens the friends' tab with the invitation; a plain visit starts on the
    // achievements.
    if (payload.FriendCode.empty()) {
        _view->ShowAchievementsTab();
    } else {
        _view->ShowFriendsTab();
        _friendsTab->OpenWithInvite(payload.FriendCode);
    }
    // An invitation may have come while the scene was loading.
    co_await _dialogs->WhenFree(left, std::bind_front(&ProfileState::ShowAgeDialogIfNeeded, this));
}

// The subscriptions carry this as their owner, by which Exit finds and removes them. Left in
// place, those on the services would pile up with further visits.
void ProfileState::BindEvents() {
    _view->CloseClicked.Subscribe(this, [this] { _stateMachine->Enter<MainMenuState>(); });
    // Nothing is redrawn here; that is left to the Changed handler below.
    _view->RandomNameClicked.Subscribe(this, [this] { _profile->RandomizeDisplayName(); });
    _view->AvatarClicked.Subscribe(this,
                                   [this] { _stateMachine->Enter<AvatarEditorState>(AvatarEditorEntryPayload()); });
    _view->AgeClicked.Subscribe(this, &ProfileState::OpenAgeDialog);
    _view->IdCopyClicked.Subscribe(this, &ProfileState::CopySupportId);
    _view->AchievementsTabClicked.Subscribe(this, [this] {
        // The friends' tab needs no polling while it is hidden; Open is called when it is chosen
        // again.
        _friendsTab->StopPolling();
        _view->ShowAchievementsTab();
    });
    _view->FriendsTabClicked.Subscribe(this, [this] {
        _view->ShowFriendsTab();
        _friendsTab->Open();
    });
    _profile->Changed.Subscribe(this, [this] {
        RefreshProfileView();
        RunSafe(_publicProfile->PublishNameAsync(), "[ProfileState] Publishing the name");
    });
    // An award can arrive during the visit, and the counters would otherwise stay behind.
    _achievements->OnUnlocked.Subscribe(this, [this](const AchievementData&) { RefreshProfileView(); });
}

void ProfileState::RefreshProfileView() {
    if (!_view) return;
    const ILocalizationService& texts = *_localizationService;
    const std::string& name = _profile->Data().DisplayName;
    // One snapshot for all the figures, so that they agree with each other.
    const ProfileStats stats = _stats->GetSnapshot();
    _view->SetDisplayName(name.empty() ? "Guest" : name);
    RefreshAvatarPreview();
    _view->SetLevelText(std::to_string(stats.Level));
    // XpToNext is the end of the bar, not the distance left: 30 and 100 give "30/100 XP" and a bar
    // filled to 30%.
    _view->SetXp(static_cast<float>(stats.XpCurrent), static_cast<float>(stats.XpToNext),
                 fmt::format("{}/{} {}", stats.XpCurrent, stats.XpToNext, texts.Get(LocKeys::MainMenu::XpShort, "XP")));
    _view->SetCompletedDrawingsText(texts.Format(Keys::DrawingsCounterLabel, "Drawings - {count}",
                                                 {{"count", std::to_string(stats.CompletedDrawings)}}));
    _view->SetAchievementsText(texts.Format(Keys::AchievementsCounterLabel, "Achievements: {unlocked}/{total}",
                                            {{"unlocked", std::to_string(stats.AchievementsUnlocked)},
                                             {"total", std::to_string(stats.AchievementsTotal)}}));
    const TextArgs days = {{"count", std::to_string(stats.CurrentStreak)}};
    // 1 takes the singular; 0 and anything from 2 up take the plural, as in "Streak - 0 days".
    _view->SetStreakText(stats.CurrentStreak == 1
                             ? texts.Format(Keys::StreakCounterLabel, "Streak - {count} day", days)
                             : texts.Format(Keys::StreakCounterLabelPlural, "Streak - {count} days", days));
    _view->SetStreakBurns(stats.CurrentStreak > 0);
}

// Expects a view, which the caller has checked. An empty list also leaves the last picture in
// place.
void ProfileState::RefreshAvatarPreview() {
    try {
        const std::vector<AvatarLayerSprite> sprites = _avatar->GetCurrentLayerSprites();
        if (!sprites.empty()) _view->SetLayeredAvatar(sprites);
    } catch (...) {
        // The picture stays as it was; the rest of the profile doesn't depend on it.
    }
}

// --- the support id --------------------------------------------------------------------------------------------------

// The last one shows at once, until the account turns out to have another.
Task<> ProfileState::LoadSupportIdAsync(CancelToken left) {
    // If none is cached yet, the view shows a dash and keeps copying locked despite the true.
    _view->SetSupportId(SupportId::Cached(), true);
    co_await _supportId->FetchAsync();
    // The token matters even when there is a view: it may belong to a later visit. The fetched id
    // is read from the cache, not from a result.
    if (!left.IsCancelled() && _view) _view->SetSupportId(SupportId::Cached(), true);
}

void ProfileState::CopySupportId() {
    // Taken from the cache and not from the label, which holds a prefix and possibly a dash.
    const std::string id = SupportId::Cached();
    if (id.empty())
        return _banners->Error("support_id_not_ready", LocKeys::Friends::Error, "Support ID is not ready yet.");
    Clipboard::SetText(id);
    _banners->Success("support_id_copied", LocKeys::Friends::FriendCodeCopied, "Support ID copied");
}

// --- the birthday ----------------------------------------------------------------------------------------------------

void ProfileState::ShowAgeDialogIfNeeded() {
    if (Preferences::GetInt(kAgePromptShownKey) == 1) return;
    const ProfileData& data = _profile->Data();
    // An age or a complete birth date makes the question needless. A year of 2015 without a month
    // and a day, and with an age of 0, still leads to it.
    if (data.Age > 0 || (data.BirthYear > 0 && data.BirthMonth > 0 && data.BirthDay > 0)) {
        MarkAgePromptShown();
    } else if (AgeInputDialogView* dialog = ShowAgeDialog()) {
        // Marked on an answer and not on showing the dialog: if the game closes while it is open,
        // or no dialog appears, the next visit asks again.
        const auto confirm = [this](int year, int month, int day) {
            _profile->SetAgeFromBirthDate(year, month, day);
            MarkAgePromptShown();
        };
        // Zeros let the dialog suggest a date. Cancelling marks the question too, so a skip counts
        // as an answer.
        dialog->Init(0, 0, 0, confirm, MarkAgePromptShown);
    }
}

// Opened by the player's own tap, so cancelling leaves everything as it was and there is nothing
// to mark. The stored date fills the sliders.
void ProfileState::OpenAgeDialog() {
    AgeInputDialogView* dialog = ShowAgeDialog();
    if (!dialog) return;
    const ProfileData& data = _profile->Data();
    dialog->Init(data.BirthYear, data.BirthMonth, data.BirthDay,
                 std::bind_front(&IProfileService::SetAgeFromBirthDate, _profile), nullptr);
}

// Null if no dialog was shown or if it is of another type, so both callers check.
AgeInputDialogView* ProfileState::ShowAgeDialog() {
    return dynamic_cast<AgeInputDialogView*>(_dialogs->ShowDialog(Dialogs::AgeInputDialog));
}

}  // namespace quenrel
