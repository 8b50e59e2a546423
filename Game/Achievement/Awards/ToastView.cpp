#include "Game/Achievement/Awards/ToastView.h"

#include "Game/Infrastructure/Localization/LocKeys.h"

namespace quenrel {

void ToastView::Setup(const AchievementData& data, std::shared_ptr<Sprite> sticker) {
    if (_icon) {
        _icon->SetEnabled(sticker != nullptr);
        _icon->SetSprite(std::move(sticker));
    }
    // Raw: it goes into another text, and Arabic must be put in order only once.
    const std::string title = _loc->GetRaw(LocKeys::Content::Achievement(data.Key()), data.title);
    _applier->SetFormatTitle(_text.Get(), LocKeys::Common::AchievementsToastUnlocked, "New reward unlocked: {title}",
                             title);
}

}  // namespace quenrel
