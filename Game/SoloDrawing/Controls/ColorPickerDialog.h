/*
 * A dialog that holds a ColorWheelPicker, a start colour and two callbacks kept by value, so
 * whatever those callbacks capture must still be valid, or be checked, when the dialog calls them.
 */
#pragma once

#include <functional>

#include "Game/Infrastructure/Dialogs/DialogView.h"
#include "Game/SoloDrawing/Controls/ColorWheelPicker.h"

namespace quenrel {

class ColorPickerDialog : public DialogView {
public:
    FIELDS(_applyButton, _cancelButton, _colorPicker, _applyText, _cancelText)

    void Init(Color startColor, std::function<void(Color)> onApply, std::function<void()> onCancel);
    void BrightenFirstPick();
    void OnCreated() override;

protected:
    void ApplyLocalization() override;

private:
    Ref<Button> _applyButton, _cancelButton;
    Ref<ColorWheelPicker> _colorPicker;
    Ref<Label> _applyText, _cancelText;
    Color _startColor;
    std::function<void(Color)> _onApply;
    std::function<void()> _onCancel;
};

}  // namespace quenrel
