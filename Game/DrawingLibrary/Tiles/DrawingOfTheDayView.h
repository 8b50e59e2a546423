#pragma once

#include "Engine/UI/Widgets.h"
#include "Game/DrawingLibrary/Catalogue/DrawingCatalogue.h"

namespace quenrel {

// A tile for one drawing that is put in front of all others.
class DrawingOfTheDayView : public Component {
public:
    Event<const PreviewItemConfig*> Click;

    void Construct(std::shared_ptr<Sprite> sprite, const std::string& title, const PreviewItemConfig* config) {
        _icon->SetSprite(std::move(sprite));
        _text->SetText(title);
        _config = config;
    }
    void OnStarted() override {
        _button->Clicked.Subscribe(this, [this] {
            if (_config) Click.Raise(_config);
        });
    }

    FIELDS(_button, _icon, _text)

private:
    Ref<Button> _button;
    Ref<Image> _icon;
    Ref<Label> _text;
    const PreviewItemConfig* _config = nullptr;
};

}  // namespace quenrel
