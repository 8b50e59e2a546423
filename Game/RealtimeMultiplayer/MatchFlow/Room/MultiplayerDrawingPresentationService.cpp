/*
 * Looks up how a drawing is presented: its title from translations and catalogue, its picture from
 * the assets. It keeps no results, so each call asks the services again.
 */
#include "Game/RealtimeMultiplayer/MatchFlow/Room/MultiplayerDrawingPresentationService.h"

#include "Engine/Graphics/Sprite.h"
#include "Game/Infrastructure/Localization/LocKeys.h"
#include "Game/Multiplayer/Storage/MultiplayerPreviewPathHelper.h"

namespace quenrel {

// The first title that isn't blank wins: the battle text, the drawing text, the catalogue's title,
// and at last the id itself. Only a blank id gives an empty title.
std::string MultiplayerDrawingPresentationService::GetTitle(const std::string& drawingId) {
    if (IsBlank(drawingId)) return {};
    const MultiplayerDrawingConfig* config = _drawings->GetMultiplayerDrawingById(drawingId);
    if (!config) return drawingId;
    for (const std::string& title :
         {_localization->TryGet(LocKeys::Content::Battle(drawingId)).value_or(""),
          _localization->TryGet(LocKeys::Content::Drawing(drawingId)).value_or(""), config->title}) {
        if (!IsBlank(title)) return title;
    }
    return drawingId;
}

std::shared_ptr<Sprite> MultiplayerDrawingPresentationService::GetPreviewSprite(const std::string& drawingId) {
    const std::string path = MultiplayerPreviewPathHelper::GetSpritePath(drawingId);
    // Without a path nothing is loaded, and callers get null.
    return path.empty() ? nullptr : _assets->LoadAsset<Sprite>(path);
}

}  // namespace quenrel
