#pragma once

#include "Engine/UI/Widgets.h"
#include "Game/Infrastructure/Dialogs/DialogView.h"

namespace quenrel {

// Says why there are adverts, for platforms that then ask for consent themselves.
class AdsConsentEntryDialog : public DialogView {
public:
    void Init(std::function<void()> onContinue);  // called once, when the dialog has gone

    FIELDS(_titleText, _messageText, _continueLabel, _continueButton)
    void OnCreated() override;

private:
    void ApplyLocalization() override;
    void OnContinue();

    Ref<Label> _titleText;
    Ref<Label> _messageText;
    Ref<Label> _continueLabel;
    Ref<Button> _continueButton;
    std::function<void()> _onContinue;
};

}  // namespace quenrel
