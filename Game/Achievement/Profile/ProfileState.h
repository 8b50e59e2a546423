/*
 * Declares the game state behind the profile screen, which brings the view and the services
 * together. The services are held as plain pointers and must outlive the state, while the view
 * exists just for part of a visit. Work that waits receives the visit's cancel token and has to
 * check it before touching the view again.
 */
#pragma once

#include <string>

#include "Engine/Async/Task.h"
#include "Engine/Base/Ref.h"
#include "Game/Infrastructure/States/EnterVersion.h"
#include "Game/Infrastructure/States/IState.h"

namespace quenrel {

// Pointers need no full types, so those who include this header don't pull in the services'
// headers.
class AgeInputDialogView;
class FriendBanners;
class FriendsTab;
class IAchievementService;
class IAchievementStickerProvider;
class IAvatarService;
class IDialogService;
class ILocalizationService;
class IProfileService;
class IProfileStatsService;
class ISceneLoader;
class IUIFactory;
class ProfileMediator;
class PublicProfile;
class StateMachine;
class SupportId;

struct ProfileEntryPayload {
    // Empty for a plain visit, which opens the achievements.
    std::string FriendCode;  // of the friend to add
};

// Who the player is, what they have earned, and their friends. The first visit asks for the birthday.
class ProfileState : public IState, public IPayloadedState<ProfileEntryPayload>, public IGameInvitePollingAllowedState {
public:
    ProfileState(StateMachine* stateMachine, ISceneLoader* sceneLoader, IUIFactory* uiFactory,
                 IAchievementService* achievements, IProfileService* profile, IProfileStatsService* stats,
                 IDialogService* dialogs, ILocalizationService* localizationService,
                 IAchievementStickerProvider* stickers, IAvatarService* avatar, FriendsTab* friendsTab,
                 PublicProfile* publicProfile, SupportId* supportId, FriendBanners* banners);

    // Same path as a visit with a payload, with an empty friend code.
    void Enter() override { Enter({}); }
    void Enter(ProfileEntryPayload payload) override;
    void Exit() override;

private:
    // Takes its payload by value because it goes on after Enter has returned.
    Task<> EnterAsync(ProfileEntryPayload payload, CancelToken left);
    void BindEvents();
    void RefreshProfileView();
    // Called from RefreshProfileView, which has made sure of the view.
    void RefreshAvatarPreview();
    Task<> LoadSupportIdAsync(CancelToken left);
    void CopySupportId();
    void ShowAgeDialogIfNeeded();
    void OpenAgeDialog();
    // May return null, so the result needs a check.
    AgeInputDialogView* ShowAgeDialog();

    StateMachine* _stateMachine;
    ISceneLoader* _sceneLoader;
    IUIFactory* _uiFactory;
    IAchievementService* _achievements;
    IProfileService* _profile;
    IProfileStatsService* _stats;
    IDialogService* _dialogs;
    ILocalizationService* _localizationService;
    IAchievementStickerProvider* _stickers;
    IAvatarService* _avatar;
    FriendsTab* _friendsTab;
    PublicProfile* _publicProfile;
    SupportId* _supportId;
    FriendBanners* _banners;

    // Gives each visit its token; Exit ends the visit before anything else is taken down.
    EnterVersion _visit;
    // Set once the scene has loaded and cleared in Exit, so it is null before, between and after
    // visits.
    Ref<ProfileMediator> _view;
};

}  // namespace quenrel
