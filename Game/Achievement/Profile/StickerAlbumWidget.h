#pragma once

#include <map>

#include "Engine/Base/Fields.h"
#include "Engine/UI/Rectangle.h"

namespace quenrel {

class IAchievementService;
class IAchievementStickerProvider;
class ILocalizationService;
class IUIFactory;
class StickerView;
struct AchievementData;

// Every achievement as a sticker. One that is earned while the album is open gets its colours at once.
class StickerAlbumWidget : public Component {
public:
    void Construct(IAchievementService* achievements, IUIFactory* uiFactory, ILocalizationService* localizationService,
                   IAchievementStickerProvider* stickerProvider);

    FIELDS(_grid)

private:
    void OnUnlocked(const AchievementData& definition);

    Ref<Rectangle> _grid;
    std::map<std::string, Ref<StickerView>> _views;  // by the definition's key
};

}  // namespace quenrel
