#pragma once

#include "Engine/UI/Widgets.h"
#include "Game/DrawingLibrary/Catalogue/DrawingCatalogue.h"
#include "Game/Infrastructure/Localization/ILocalizedTextApplier.h"

namespace quenrel {

// The tile of one drawing.
class PreviewItemView : public Component {
public:
    Event<const PreviewItemConfig*> Click;

    void Construct(const PreviewItemConfig* itemConfig, const std::string& displayTitle,
                   ILocalizedTextApplier* textApplier);
    void Render(std::shared_ptr<Sprite> sprite);

    void OnStarted() override;

    FIELDS(_back, _button, _icon, _text, _window, _windowPaints)

private:
    Ref<Card> _back;
    Ref<Button> _button;
    Ref<Image> _icon;
    Ref<Label> _text;
    Ref<Card> _window;                 // behind the picture
    std::vector<Color> _windowPaints;  // one after the other, by the tile's place among its neighbours
    const PreviewItemConfig* _itemConfig = nullptr;
};

}  // namespace quenrel
