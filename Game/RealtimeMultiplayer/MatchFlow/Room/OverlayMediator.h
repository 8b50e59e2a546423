#pragma once

#include "Engine/UI/Canvas.h"
#include "Engine/UI/Graphic.h"

namespace quenrel {

class ILocalizationService;
class ILocalizedTextApplier;

// Covers the room screen while the game connects, creates or joins, and says which.
class OverlayMediator : public Component {
public:
    void Construct(ILocalizationService* localizationService, ILocalizedTextApplier* localizedTextApplier);
    void Show(const std::string& message);  // "Connecting..." for an empty one
    void Hide();
    void HideImmediate();

    FIELDS(_panel, _text, _fadeDuration)

private:
    void Block(bool blocks);

    Ref<Group> _panel;
    Ref<Label> _text;
    float _fadeDuration = 0.25f;

    ILocalizationService* _localizationService = nullptr;
    ILocalizedTextApplier* _localizedTextApplier = nullptr;
};

}  // namespace quenrel
