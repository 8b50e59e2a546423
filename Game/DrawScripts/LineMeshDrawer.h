// Draws the strokes of solo drawings and of matches against recorded players.
#pragma once

#include "Engine/Scene/Component.h"
#include "Game/DrawScripts/ILineDrawer.h"

namespace quenrel {

// Initialize binds it to input and camera, ApplySettings gives it the look, and Activate makes it
// listen. Stroke by stroke it then follows the pointer by itself.
class LineMeshDrawer : public Component,
                       public IInitializableLineDrawer,
                       public IBrushWidthModeProvider,
                       public IStrokeActivityProvider {
public:
    enum class DrawerState { Created = 0, Initialized = 1, Configured = 2, Active = 3, Disposed = 4 };

    // Without a camera it takes the main one. A drawer that is active is deactivated first, which
    // drops its stroke.
    void Initialize(InputRouter* input, Camera* camera) override;
    // `stepIndex` has no effect here.
    void ApplySettings(std::shared_ptr<LineRuntimeSettings> settings, int stepIndex) override;
    void SetLineWidth(float value) override;
    void SetLineColor(Color color) override;
    void SetSortingOrder(int order) override;
    void Activate() override;
    // Drops an unfinished stroke without raising LineDrawn for it.
    void Deactivate() override;
    void Shutdown() override;

    BrushWidthMode WidthMode() const override { return BrushWidthMode::ContinuousWorld; }
    LineWidthUiConfig GetLineWidthUiConfig() const override { return {0.01f, 0.3f, false}; }
    bool IsStrokeActive() const override;
};

}  // namespace quenrel
