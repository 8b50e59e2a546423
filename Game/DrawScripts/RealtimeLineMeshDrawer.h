// Draws the player's strokes in a room, and lets the others watch them grow.
#pragma once

#include "Engine/Scene/Component.h"
#include "Game/DrawScripts/ILineDrawer.h"

namespace quenrel {

class RealtimeLineMeshDrawer : public Component, public IRealtimeLineDrawer {
public:
    enum class DrawerState { Created = 0, Initialized = 1, Configured = 2, Active = 3, Disposed = 4 };

    void Initialize(InputRouter* input, Camera* camera, IRealtimeMultiplayerService* realtimeService) override;
    void ApplySettings(std::shared_ptr<LineRuntimeSettings> settings, int stepIndex) override;
    void SetLineWidth(float value) override;
    void SetLineColor(Color color) override;
    void SetSortingOrder(int order) override;
    void Activate() override;
    void Deactivate() override;
    void Shutdown() override;

    // Brushes with so many stamps that weak devices get smaller budgets for them.
    static bool IsHeavyStampLineType(LineDrawnType type);
};

}  // namespace quenrel
