// Stand-ins for what is not built yet: they answer as if there were nothing, at once and without a word.
#pragma once

#include "Game/RealtimeMultiplayer/MatchFlow/Room/IMultiplayerDrawingPresentationService.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/IRealtimeMultiplayerService.h"

namespace quenrel {

class AbsentRealtimeMultiplayerService : public IRealtimeMultiplayerService {
public:
    int LocalActorNumber() const override { return 0; }
    void SendBeginLine(Vec3, float, Color, int, const std::string&, int, int, LineDrawnType) override {}
    void SendAppendLine(std::span<const float>, std::span<const float>) override {}
    void SendEndLine(int) override {}
    void SendFinalStroke(const FinalStrokeData&) override {}
    void SendFinalAnimationPlan(int, const FinalDrawingAnimationPlan*) override {}
    std::string GetLocalRealtimePlayerId() override { return {}; }
};

class AbsentMultiplayerDrawingPresentationService : public IMultiplayerDrawingPresentationService {
public:
    std::string GetTitle(const std::string& drawingId) override { return drawingId; }
    std::shared_ptr<Sprite> GetPreviewSprite(const std::string&) override { return nullptr; }
};

}  // namespace quenrel
