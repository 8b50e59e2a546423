#pragma once

#include "Engine/Scene/Node.h"
#include "Engine/UI/Canvas.h"
#include "Game/Infrastructure/Dialogs/IDialogService.h"
#include "Game/Infrastructure/Localization/ILocalizedTextApplier.h"

namespace quenrel {

// Base of all dialogs. IDialogService opens them; they close themselves with CloseSelf.
class DialogView : public Component {
public:
    void Construct(ILocalizationService* localizationService, IDialogService* dialogService,
                   ILocalizedTextApplier* textApplier);
    void ShowOpenAnimation();   // until its end, taps do nothing
    void ShowCloseAnimation();  // then the dialog is gone

protected:
    virtual void ApplyLocalization() {}  // the dialog's own texts
    void CloseSelf();

    // Without the services the fallback is shown.
    void Set(Label* text, const std::string& key, const std::string& fallback);
    void SetRaw(Label* text, const std::string& value);
    void SetLtr(Label* text, const std::string& value);
    void SetLabelValue(Label* text, const std::string& labelKey, const std::string& labelFallback,
                       const std::string& value, bool valueIsLtr);

    ILocalizationService* _localizationService = nullptr;
    IDialogService* _dialogService = nullptr;
    ILocalizedTextApplier* _localizedTextApplier = nullptr;

private:
    Group& OwnGroup() { return GetNode().GetOrAdd<Group>(); }
    void SetTouchable(bool touchable);
};

}  // namespace quenrel
