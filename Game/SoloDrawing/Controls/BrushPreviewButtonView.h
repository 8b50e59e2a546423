#pragma once

#include "Engine/UI/Widgets.h"

namespace quenrel {

class BrushHudOptionSO;

// The brush button: the brush that is used now, in the colour that is used now.
class BrushPreviewButtonView : public Component {
public:
    bool _autoContrastBackground = true;
    Color _lightBackground{0.96f, 0.96f, 0.96f, 1}, _darkBackground{0.13f, 0.13f, 0.16f, 1};
    float _darkBackgroundThreshold = 0.62f;  // colours as light as this get the dark one
    float _colorTweenDuration = 0.12f;
    FIELDS(_button, _background, _strokePreview, _nameText, _tip, _autoContrastBackground, _lightBackground,
           _darkBackground, _darkBackgroundThreshold, _colorTweenDuration)

    Event<> Clicked;

    void SetVisible(bool visible);
    void SetInteractable(bool interactable);
    void SetBrush(const BrushHudOptionSO* option, std::shared_ptr<Sprite> preview, Color color, bool immediate);
    void SetFallback(const std::string& name, Color color, bool immediate);  // for a brush that nobody lists
    void SetBrushColor(Color color, bool immediate);
    void KillTweens();

    void OnEnabled() override;
    void OnDisabled() override;

private:
    void Show(const std::string& name, std::shared_ptr<Sprite> preview);
    void ApplyVisuals(bool immediate);
    void Paint(const Ref<Image>& image, Color color, bool immediate) const;

    Ref<Button> _button;
    Ref<Image> _background, _strokePreview;
    Ref<Image> _tip;  // of the brush itself
    Ref<Label> _nameText;
    Color _currentBrushColor = kBlack;
};

}  // namespace quenrel
