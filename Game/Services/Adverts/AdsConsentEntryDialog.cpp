#include "Game/Services/Adverts/AdsConsentEntryDialog.h"

#include "Engine/Base/Time.h"
#include "Game/Infrastructure/Localization/LocKeys.h"

namespace quenrel {

void AdsConsentEntryDialog::Init(std::function<void()> onContinue) {
    _onContinue = std::move(onContinue);
    ApplyLocalization();
}

void AdsConsentEntryDialog::OnCreated() {
    if (_continueButton) _continueButton->Clicked.Subscribe(this, &AdsConsentEntryDialog::OnContinue);
}

void AdsConsentEntryDialog::ApplyLocalization() {
    namespace Keys = LocKeys::AdsConsentEntry;
    Set(_titleText.Get(), Keys::Title, "Help us keep the app free");
    Set(_messageText.Get(), Keys::Message,
        "We use ads to keep the app free. On the next step, you’ll be able to choose your privacy and advertising "
        "preferences.");
    Set(_continueLabel.Get(), Keys::ContinueButton, "Continue");
}

void AdsConsentEntryDialog::OnContinue() {
    _continueButton->SetInteractable(false);
    if (_onContinue) Scheduler::PostAt(Time::RealNow() + 0.35, std::exchange(_onContinue, nullptr));
    CloseSelf();
}

}  // namespace quenrel
