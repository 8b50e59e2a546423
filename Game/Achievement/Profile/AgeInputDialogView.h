#pragma once

#include "Engine/Base/Time.h"
#include "Engine/UI/Widgets.h"
#include "Game/Infrastructure/Dialogs/DialogView.h"
#include "Game/Infrastructure/States/IState.h"

namespace quenrel {

// Asks for a birthday with three sliders. Only a date that the player has moved to, and that can be true, gets out.
class AgeInputDialogView : public DialogView, public IEditor {
public:
    using Confirm = std::function<void(int year, int month, int day)>;

    // 0 is "not set". Either action may be none.
    void Init(int initialYear, int initialMonth, int initialDay, Confirm onConfirm, std::function<void()> onSkip);

    FIELDS(_titleText, _yearCaptionText, _monthCaptionText, _dayCaptionText, _yearSlider, _monthSlider, _daySlider,
           _yearLabel, _monthLabel, _dayLabel, _okButton, _okButtonLabel, _cancelButton, _cancelButtonLabel, _errorText,
           _minYear, _maxYear)

    void OnCreated() override;
    bool IsEdited() const override { return _isEdited; }

protected:
    void ApplyLocalization() override;

private:
    Date Picked() const;
    void ShowPicked();
    void OnEdited(float);
    void OnConfirm();
    void OnCancel();

    Ref<Label> _titleText;
    Ref<Label> _yearCaptionText, _monthCaptionText, _dayCaptionText;
    Ref<Slider> _yearSlider, _monthSlider, _daySlider;
    Ref<Label> _yearLabel, _monthLabel, _dayLabel;
    Ref<Button> _okButton;
    Ref<Label> _okButtonLabel;
    Ref<Button> _cancelButton;
    Ref<Label> _cancelButtonLabel;
    Ref<Label> _errorText;
    int _minYear = 1950;
    int _maxYear = 2020;  // 0: this year
    bool _isEdited = false;
    Confirm _onConfirm;
    std::function<void()> _onSkip;
};

}  // namespace quenrel
