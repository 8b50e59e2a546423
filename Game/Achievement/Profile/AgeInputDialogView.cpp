/*
 * Turns three slider positions into a calendar date and hands it to the caller's callback.
 * OnCreated settles the last year and connects the widgets, so it has to run before Init, which
 * sets the ranges and locks OK. Any slider change goes through OnEdited, which unlocks OK and
 * redraws the date. OnConfirm reads the sliders afresh, and a refused date leaves the dialog open
 * with a message.
 */
#include "Game/Achievement/Profile/AgeInputDialogView.h"

#include <fmt/format.h>

#include "Game/Achievement/Player/BirthDate.h"
#include "Game/Infrastructure/Localization/LocKeys.h"

namespace quenrel {

namespace {

namespace Keys = LocKeys::Dialogs::AgeInput;

// The year offered when none is stored: in 2030 the slider would start at 2012.
constexpr int kSuggestedAge = 18;
// An age of 120 still passes, 121 doesn't.
constexpr int kOldestAge = 120;

// The value is set silently because Changed would run OnEdited and unlock OK for a date nobody has
// picked. The range comes first, so the value meets its new limits.
void Prepare(Slider* slider, int min, int max, int value) {
    if (!slider) return;
    slider->SetWholeNumbers(true);
    slider->SetRange(static_cast<float>(min), static_cast<float>(max));
    slider->SetSilently(static_cast<float>(value));
}

}  // namespace

void AgeInputDialogView::OnCreated() {
    // Init uses _maxYear as the end of the year's range, so 0 must have become a real year by
    // then.
    if (_maxYear <= 0) _maxYear = UtcToday().year;
    for (const Ref<Slider>& slider : {_yearSlider, _monthSlider, _daySlider}) {
        if (slider) slider->Changed.Subscribe(this, &AgeInputDialogView::OnEdited);
    }
    if (_okButton) _okButton->Clicked.Subscribe(this, &AgeInputDialogView::OnConfirm);
    if (_cancelButton) _cancelButton->Clicked.Subscribe(this, &AgeInputDialogView::OnCancel);
}

void AgeInputDialogView::ApplyLocalization() {
    Set(_titleText.Get(), Keys::Title, "Set your birthday");
    Set(_yearCaptionText.Get(), Keys::YearLabel, "Year:");
    Set(_monthCaptionText.Get(), Keys::MonthLabel, "Month:");
    Set(_dayCaptionText.Get(), Keys::DayLabel, "Day:");
    Set(_okButtonLabel.Get(), Keys::Apply, "Apply");
    Set(_cancelButtonLabel.Get(), LocKeys::Common::Cancel, "Cancel");
}

void AgeInputDialogView::Init(int initialYear, int initialMonth, int initialDay, Confirm onConfirm,
                              std::function<void()> onSkip) {
    _onConfirm = std::move(onConfirm);
    _onSkip = std::move(onSkip);
    if (_okButton) _okButton->SetInteractable(false);
    Prepare(_yearSlider.Get(), _minYear, _maxYear, initialYear > 0 ? initialYear : UtcToday().year - kSuggestedAge);
    Prepare(_monthSlider.Get(), 1, 12, initialMonth);
    Prepare(_daySlider.Get(), 1, 31, initialDay);
    ShowPicked();
}

// Rounding keeps a position such as 2.9999 from being cut down to 2. A missing slider counts as
// this year, or as 1 for the month and the day.
Date AgeInputDialogView::Picked() const {
    const auto value = [](const Ref<Slider>& slider, int without) {
        return slider ? RoundHalfEven(slider->Value()) : without;
    };
    return {value(_yearSlider, UtcToday().year), value(_monthSlider, 1), value(_daySlider, 1)};
}

void AgeInputDialogView::ShowPicked() {
    // The last day depends on the other two sliders: with February 2023 picked, the day's range
    // ends at 28.
    if (_daySlider) _daySlider->SetRange(1, static_cast<float>(DaysInMonth(Picked().year, Picked().month)));
    // Read again, as the new range may have moved the day.
    const Date date = Picked();
    SetLtr(_yearLabel.Get(), std::to_string(date.year));
    SetLtr(_monthLabel.Get(), fmt::format("{:02}", date.month));
    SetLtr(_dayLabel.Get(), fmt::format("{:02}", date.day));
    // A message about the previous date no longer applies.
    SetRaw(_errorText.Get(), "");
}

void AgeInputDialogView::OnEdited(float) {
    _isEdited = true;
    if (_okButton) _okButton->SetInteractable(true);
    ShowPicked();
}

void AgeInputDialogView::OnConfirm() {
    const Date date = Picked();
    // The calendar check comes first, so that an age is worked out just for dates that exist.
    if (!IsInCalendar(date)) {
        Set(_errorText.Get(), Keys::ErrInvalidDate, "Invalid date.");
    } else if (AgeToday(date) < 0) {
        Set(_errorText.Get(), Keys::ErrFutureDate, "Birth date is in the future.");
    } else if (AgeToday(date) > kOldestAge) {
        Set(_errorText.Get(), Keys::ErrUnrealistic, "Please enter a realistic age.");
    } else {
        // The callback is a member of this view, so it is called before the view closes.
        if (_onConfirm) _onConfirm(date.year, date.month, date.day);
        CloseSelf();
    }
}

void AgeInputDialogView::OnCancel() {
    if (_onSkip) _onSkip();
    CloseSelf();
}

}  // namespace quenrel
