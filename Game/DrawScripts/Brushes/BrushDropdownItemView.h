// One brush in the list: its name, a stroke of it, and whether it can be had.
#pragma once

#include <functional>

#include "Engine/UI/Widgets.h"
#include "Game/DrawScripts/Brushes/IBrushHudService.h"

namespace quenrel {

class ILocalizationService;

std::string LocalizedBrushName(const BrushHudOptionSO* option, const ILocalizationService* localizationService);

class BrushDropdownItemView : public Component {
public:
    using Clicked = std::function<void(const BrushHudOptionSO*)>;

    Color _normalBackgroundColor{1, 1, 1, 1};
    Color _selectedBackgroundColor{0.82f, 1, 0.78f, 1};
    Color _disabledBackgroundColor{1, 1, 1, 0.85f};
    float _availableContentAlpha = 1, _disabledContentAlpha = 0.5f;
    FIELDS(_button, _background, _strokePreview, _nameText, _badgeRoot, _lockIcon, _normalBackgroundColor,
           _selectedBackgroundColor, _disabledBackgroundColor, _availableContentAlpha, _disabledContentAlpha)

    // A brush that can't be had yet takes its tap too: whoever listens decides what that means.
    void Bind(const BrushHudOptionSO* option, std::shared_ptr<Sprite> preview, bool selected, Clicked clicked,
              const ILocalizationService* localizationService);
    void SetSelected(bool selected);

private:
    void Show();

    Ref<Button> _button;
    Ref<Graphic> _background;
    Ref<Image> _strokePreview;
    Ref<Label> _nameText;
    Ref<Node> _badgeRoot, _lockIcon;
    bool _selected = false, _selectable = false;
};

}  // namespace quenrel
