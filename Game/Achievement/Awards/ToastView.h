/*
 * Shows one reward on screen from the data and sprite given to Setup, which may be called again
 * for another. Construct has to come first, since Setup uses both services without a check.
 */
#pragma once

#include "Engine/UI/Graphic.h"
#include "Game/Achievement/Awards/AchievementData.h"
#include "Game/Infrastructure/Localization/ILocalizedTextApplier.h"

namespace quenrel {

// A new reward: its sticker, and what it is for.
class ToastView : public Component {
public:
    void Construct(ILocalizationService* loc, ILocalizedTextApplier* applier) {
        _loc = loc;
        _applier = applier;
    }
    void Setup(const AchievementData& data, std::shared_ptr<Sprite> sticker);

    FIELDS(_icon, _text)

private:
    // May be unset; Setup then shows the text alone, and it disables the image when there is no
    // sticker.
    Ref<Image> _icon;
    Ref<Label> _text;
    ILocalizationService* _loc = nullptr;
    ILocalizedTextApplier* _applier = nullptr;
};

}  // namespace quenrel
