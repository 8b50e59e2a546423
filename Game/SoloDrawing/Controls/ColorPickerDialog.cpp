#include "Game/SoloDrawing/Controls/ColorPickerDialog.h"

#include "Game/Infrastructure/Localization/LocKeys.h"

namespace quenrel {

void ColorPickerDialog::OnCreated() {
    if (_applyButton) {
        _applyButton->Clicked.Subscribe(this, [this] {
            if (_onApply) _onApply((_colorPicker ? _colorPicker->CurrentColor() : _startColor).WithAlpha(1));
            CloseSelf();
        });
    }
    if (_cancelButton) {
        _cancelButton->Clicked.Subscribe(this, [this] {
            if (_onCancel) _onCancel();
            CloseSelf();
        });
    }
}

void ColorPickerDialog::Init(Color startColor, std::function<void(Color)> onApply, std::function<void()> onCancel) {
    _startColor = startColor;
    _onApply = std::move(onApply);
    _onCancel = std::move(onCancel);
    if (_colorPicker) _colorPicker->SetColor(startColor, false);
}

void ColorPickerDialog::BrightenFirstPick() {
    if (_colorPicker) _colorPicker->BrightenFirstPick();
}

void ColorPickerDialog::ApplyLocalization() {
    Set(_applyText.Get(), LocKeys::ColorPicker::ApplyButton, "Apply");
    Set(_cancelText.Get(), LocKeys::ColorPicker::CancelButton, "Cancel");
}

}  // namespace quenrel
