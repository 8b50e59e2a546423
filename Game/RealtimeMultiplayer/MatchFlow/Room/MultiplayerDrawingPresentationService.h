#pragma once

#include "Game/DrawingLibrary/Catalogue/IDrawingDataService.h"
#include "Game/Infrastructure/Assets/IAssetProvider.h"
#include "Game/Infrastructure/Localization/ILocalizationService.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Room/IMultiplayerDrawingPresentationService.h"

namespace quenrel {

// The title and the picture of a room's drawing. One that this game doesn't know goes by its id.
class MultiplayerDrawingPresentationService : public IMultiplayerDrawingPresentationService {
public:
    MultiplayerDrawingPresentationService(IDrawingDataService* drawings, ILocalizationService* localization,
                                          IAssetProvider* assets)
        : _drawings(drawings), _localization(localization), _assets(assets) {}

    std::string GetTitle(const std::string& drawingId) override;
    std::shared_ptr<Sprite> GetPreviewSprite(const std::string& drawingId) override;

private:
    IDrawingDataService* _drawings;
    ILocalizationService* _localization;
    IAssetProvider* _assets;
};

}  // namespace quenrel
