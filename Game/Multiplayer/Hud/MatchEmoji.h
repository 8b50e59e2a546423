// The player's emoji in a match: the button, the picker, the limit of three and the rain. It is added to the node of
// the HUD, and goes with it.
//
//   MatchEmoji& emoji = hud.GetNode().Add<MatchEmoji>();
//   emoji.Construct(hud, rain, dialogService, notificationService, left);
//   emoji.Sent.Subscribe(this, [this](int emojiId) { ... tell the others ... });
//   emoji.UpdateEmojiUI();  // from now on the button works
#pragma once

#include "Engine/Async/Cancel.h"
#include "Engine/Base/Event.h"
#include "Engine/Scene/Component.h"

namespace quenrel {

class EmojiDialog;
class EmojiRainSpawner;
class IAppNotificationService;
class IDialogService;
class MultiplayerDrawHUD;

class MatchEmoji : public Component {
public:
    static constexpr int kMaxEmojisPerMatch = 3;

    Event<int> Sent;  // the player chose this one, and it is raining

    // Without `notificationService` there are no banners, without `rain` no rain. Once `left` is cancelled, nothing is
    // sent or shown any more.
    void Construct(MultiplayerDrawHUD& hud, EmojiRainSpawner* rain, IDialogService* dialogService,
                   IAppNotificationService* notificationService, CancelToken left);
    void UpdateEmojiUI();            // shows how many are left; the button is off until the first call
    void ShowReceived(int emojiId);  // an opponent's

private:
    void OnEmojiButtonPressed();
    void OnEmojiChosen(int emojiId);
    void OpenDialog();

    Ref<MultiplayerDrawHUD> _hud;
    Ref<EmojiRainSpawner> _rain;
    Ref<EmojiDialog> _emojiDialog;
    IDialogService* _dialogService = nullptr;
    IAppNotificationService* _notificationService = nullptr;
    CancelToken _left;
    int _sentEmojiCount = 0;
};

}  // namespace quenrel
