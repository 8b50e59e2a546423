/*
 * Counts the emoji that the player sends and refuses more than the limit. A press comes from the
 * HUD to OnEmojiButtonPressed, which opens the picker or enqueues a banner; the choice comes back
 * to OnEmojiChosen, which counts it, refreshes both displays, starts the rain and raises Sent. An
 * opponent's emoji goes from ShowReceived straight to the rain and costs nothing. What is left is
 * always worked out from _sentEmojiCount, which only grows. Construct has to come first, as it
 * hands over the HUD, the services and the token that shuts all three of these paths.
 */
#include "Game/Multiplayer/Hud/MatchEmoji.h"

#include "Engine/Base/Log.h"
#include "Game/Infrastructure/Banners/IAppNotificationService.h"
#include "Game/Infrastructure/Localization/LocKeys.h"
#include "Game/Infrastructure/Widgets/IUIFactory.h"
#include "Game/Multiplayer/Hud/EmojiDialog.h"
#include "Game/Multiplayer/Hud/EmojiRainSpawner.h"
#include "Game/Multiplayer/Hud/MultiplayerDrawHUD.h"

namespace quenrel {

namespace {

constexpr float kBannerSeconds = 1.8f;

}  // namespace

// `dialogService` has to be given, since OpenDialog calls it without asking; the rain and the
// notifications are checked wherever they are used.
void MatchEmoji::Construct(MultiplayerDrawHUD& hud, EmojiRainSpawner* rain, IDialogService* dialogService,
                           IAppNotificationService* notificationService, CancelToken left) {
    _hud = hud;
    _rain = rain;
    _dialogService = dialogService;
    _notificationService = notificationService;
    _left = std::move(left);
    hud.EmojiButtonPressed.Subscribe(this, &MatchEmoji::OnEmojiButtonPressed);
}

// After two emoji this tells the HUD, and the picker if one is held, that 3 - 2 = 1 of 3 is left.
void MatchEmoji::UpdateEmojiUI() {
    const int remaining = kMaxEmojisPerMatch - _sentEmojiCount;
    if (_hud) _hud->SetEmojiRemaining(remaining, kMaxEmojisPerMatch);
    if (!_emojiDialog) return;
    _emojiDialog->SetRemaining(remaining, kMaxEmojisPerMatch);
    _emojiDialog->SetButtonsInteractable(remaining > 0);
}

void MatchEmoji::ShowReceived(int emojiId) {
    if (_rain && !_left.IsCancelled()) _rain->Play(emojiId);
}

void MatchEmoji::OnEmojiButtonPressed() {
    if (_left.IsCancelled()) return;
    // The HUD raises the same event when nothing is left, so the limit is decided here and not by
    // which button was pressed.
    if (_sentEmojiCount < kMaxEmojisPerMatch) return OpenDialog();
    if (!_notificationService) return;
    _notificationService->Enqueue({.DedupKey = "mp:emoji_limit",
                                   .TitleKey = LocKeys::Multiplayer::EmojiLimitReached,
                                   .TitleFallback = "No emojis left for this match",
                                   .ShowTimeOverride = kBannerSeconds});
}

void MatchEmoji::OpenDialog() {
    try {
        // A dialog of another kind gives null from the cast, and a missing template gives null
        // from the catch, so both end in the same warning and banner below.
        _emojiDialog = dynamic_cast<EmojiDialog*>(_dialogService->ShowDialog(Dialogs::EmojiDialog));
    } catch (const MissingTemplate&) {
        _emojiDialog = nullptr;
    }
    if (_emojiDialog) {
        _emojiDialog->EmojiClicked.Subscribe(this, &MatchEmoji::OnEmojiChosen);
        return UpdateEmojiUI();
    }
    LogWarning("[MatchEmoji] EmojiDialog prefab doesn't have EmojiDialog component");
    if (!_notificationService) return;
    _notificationService->Enqueue({.DedupKey = "mp:emoji_dialog_missing",
                                   .Type = AppNotificationType::Error,
                                   .TitleKey = LocKeys::Multiplayer::ErrorSomethingWentWrong,
                                   .TitleFallback = "Something went wrong",
                                   .ShowTimeOverride = kBannerSeconds});
}

// One for each time that the picker was opened, though two fingers may choose at once.
void MatchEmoji::OnEmojiChosen(int emojiId) {
    if (_left.IsCancelled() || !_emojiDialog) return;
    ++_sentEmojiCount;
    UpdateEmojiUI();
    // Forgotten only after UpdateEmojiUI, so that the picker still gets the new count and has its
    // buttons switched off at 0. From here a second choice from the same picker stops at the check
    // above.
    _emojiDialog = nullptr;
    if (_rain) _rain->Play(emojiId);
    Sent.Raise(emojiId);
}

}  // namespace quenrel
