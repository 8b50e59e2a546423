#pragma once

#include <optional>

#include "Engine/UI/Widgets.h"
#include "Game/DrawingLibrary/Catalogue/DrawingCatalogue.h"

namespace quenrel {

// The tile of a picture that several players draw together. A grid binds it again and again.
class MultiplayerItemView : public Component {
public:
    Event<const MultiplayerDrawingConfig*> Click;
    Event<const MultiplayerDrawingConfig*> InfoClick;

    void BindVirtualized(const MultiplayerDrawingConfig* itemConfig, const std::string& localizedTitle);
    void UnbindVirtualized() { BindVirtualized(nullptr, {}); }
    void Render(std::shared_ptr<Sprite> sprite);  // hidden without one
    void SetPlaceInList(int index);               // neighbours stand before different colours

    void OnCreated() override;

    FIELDS(_background, _button, _icon, _title, _partCount, _infoButton, _window, _windowPaints)

private:
    struct BaseLook {
        Color background, title, partCount;
        float crescent = 0;
    };
    void ApplyBaseLook();

    Ref<Card> _background;
    Ref<Button> _button;
    Ref<Image> _icon;
    Ref<Label> _title;
    Ref<Label> _partCount;
    Ref<Button> _infoButton;
    Ref<Card> _window;
    std::vector<Color> _windowPaints;
    const MultiplayerDrawingConfig* _itemConfig = nullptr;
    std::optional<BaseLook> _baseLook;  // as the template has it
};

}  // namespace quenrel
