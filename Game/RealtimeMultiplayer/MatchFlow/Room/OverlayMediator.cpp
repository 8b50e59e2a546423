/*
 * Fades a blocking cover with a message in and out. Construct must come first, as it stores the
 * services that Show uses and leaves the cover hidden. Show, Hide and HideImmediate all go through
 * Block, which ends the running fade, so the last call decides what stays.
 */
#include "Game/RealtimeMultiplayer/MatchFlow/Room/OverlayMediator.h"

#include "Engine/UI/Motion.h"
#include "Game/Infrastructure/Localization/ILocalizedTextApplier.h"
#include "Game/Infrastructure/Localization/LocKeys.h"

namespace quenrel {

void OverlayMediator::Construct(ILocalizationService* localizationService,
                                ILocalizedTextApplier* localizedTextApplier) {
    _localizationService = localizationService;
    _localizedTextApplier = localizedTextApplier;
    HideImmediate();
}

void OverlayMediator::Show(const std::string& message) {
    const std::string text =
        message.empty() ? _localizationService->Get(LocKeys::MultiplayerRoom::OverlayConnecting, "Connecting...")
                        : message;
    _localizedTextApplier->SetRaw(_text.Get(), text);
    _panel->GetNode().SetActive(true);
    Block(true);
    FadeTo(*_panel, 1, _fadeDuration);  // from where it is: a search that names region after region doesn't blink
}

void OverlayMediator::Hide() {
    Block(false);
    FadeTo(*_panel, 0, _fadeDuration).OnComplete([this] { HideImmediate(); });
}

void OverlayMediator::HideImmediate() {
    Block(false);
    _panel->alpha = 0;
    _panel->GetNode().SetActive(false);
    _text->SetText("");
}

void OverlayMediator::Block(bool blocks) {
    // Also drops the completion of a Hide still fading, which would otherwise clear a message
    // shown since.
    KillTweens(_panel.Get());
    _panel->interactable = _panel->catchesPointer = blocks;
}

}  // namespace quenrel
