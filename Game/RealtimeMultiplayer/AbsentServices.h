// Stand-ins for what is not built yet: they answer as if there were nothing, at once and without a word.
#pragma once

#include "Game/RealtimeMultiplayer/MatchFlow/Room/IMultiplayerDrawingPresentationService.h"

namespace quenrel {

class AbsentMultiplayerDrawingPresentationService : public IMultiplayerDrawingPresentationService {
public:
    std::string GetTitle(const std::string& drawingId) override { return drawingId; }
    std::shared_ptr<Sprite> GetPreviewSprite(const std::string&) override { return nullptr; }
};

}  // namespace quenrel
