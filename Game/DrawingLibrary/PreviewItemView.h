/*
 * Declares a menu tile that takes its config and title in Construct and its picture separately in
 * Render, and whose Click event carries a drawing's config.
 */
#pragma once

#include "Engine/UI/Widgets.h"
#include "Game/DrawingLibrary/DrawingCatalogue.h"
#include "Game/Infrastructure/ILocalizedTextApplier.h"

namespace quenrel {

// The tile of one drawing.
class PreviewItemView : public Component {
public:
    Event<const PreviewItemConfig*> Click;

    void Construct(const PreviewItemConfig* itemConfig, const std::string& displayTitle,
                   ILocalizedTextApplier* textApplier);
    void Render(std::shared_ptr<Sprite> sprite);

    void OnStarted() override;

    FIELDS(_back, _button, _icon, _text)

private:
    Ref<Card> _back;
    Ref<Button> _button;
    Ref<Image> _icon;
    Ref<Label> _text;
    // A plain pointer that doesn't keep the config alive.
    const PreviewItemConfig* _itemConfig = nullptr;
};

}  // namespace quenrel
