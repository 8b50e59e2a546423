/*
 * Decides whether a player may open a public room, and gets the consent for it. AskAsync shows the
 * dialog only if no consent is stored for the current version, then answers from the profile and
 * not from the button that was tapped. The age and language check is separate, so a caller has to
 * make it itself.
 */
#include "Game/RealtimeMultiplayer/MatchFlow/Entry/PublicRoomsConsent.h"

#include "Game/Achievement/Player/IProfileService.h"
#include "Game/Infrastructure/Dialogs/ConfirmDialogView.h"
#include "Game/Infrastructure/Localization/ILocalizationService.h"
#include "Game/Infrastructure/Localization/LocKeys.h"

namespace quenrel {

namespace {

constexpr const char* kWarning =
    "Public rooms have no moderation and may be unsafe.\n\n"
    "By continuing, you confirm you are 18+ and understand the risks.\n\n"
    "You can block a player: tap (!) and select their name.";

}  // namespace

// Nobody can agree to a warning in a language that they may not read.
bool PublicRoomsConsent::CanCreatePublicRooms() const {
    return _profile->IsAdult() && _localization->IsSystemLanguageSupported();
}

bool PublicRoomsConsent::IsGiven() const { return _profile->HasPublicRoomsConsent(PublicConsentVersion); }

Task<> PublicRoomsConsent::AskAsync(std::function<void(bool)> answer) {
    // The answer stands outside the try, so that the caller gets a "no" even if the dialog throws.
    try {
        if (!IsGiven()) co_await ShowDialogAsync();
    } catch (...) {
        LogException("[PublicRoomsConsent] The dialog can't be shown");
    }
    answer(IsGiven());
}

Task<> PublicRoomsConsent::ShowDialogAsync() {
    const Ref<ConfirmDialogView> dialog =
        dynamic_cast<ConfirmDialogView*>(_dialogs->ShowDialog(Dialogs::PublicRoomsConsent));
    // Without the expected view there are no buttons to listen to, so whatever was opened is
    // hidden again.
    if (!dialog) co_return _dialogs->HideCurrentDialog();
    dialog->Setup(_localization->Get(LocKeys::MultiplayerRoom::PublicConsentTitle, "Public rooms"),
                  _localization->Get(LocKeys::MultiplayerRoom::PublicConsentBody, kWarning),
                  _localization->Get(LocKeys::Common::Continue, "Continue"),
                  _localization->Get(LocKeys::Common::Cancel, "Cancel"));
    // Cancel stores nothing. Hiding the dialog ends the wait below, and the profile then still
    // says no.
    dialog->OnCancel.Subscribe(this, [this] { _dialogs->HideCurrentDialog(); });
    dialog->OnOk.Subscribe(this, [this] {
        _dialogs->HideCurrentDialog();
        _profile->SetPublicRoomsConsent(true, PublicConsentVersion);
    });
    while (dialog && dialog.Get() == _dialogs->CurrentDialog()) co_await NextFrame{};
}

}  // namespace quenrel
