// Draws pixel art: squares of a grid instead of lines, each popping in as it is painted.
#pragma once

#include "Engine/Scene/Component.h"
#include "Game/DrawScripts/ILineDrawer.h"

namespace quenrel {

class PixelLineDrawer : public Component, public IInitializableLineDrawer, public IBrushWidthModeProvider {
public:
    enum class DrawerState { Created = 0, Initialized = 1, Configured = 2, Active = 3, Disposed = 4 };

    void Initialize(InputRouter* input, Camera* camera) override;
    void ApplySettings(std::shared_ptr<LineRuntimeSettings> settings, int stepIndex) override;
    void SetLineWidth(float value) override;
    void SetLineColor(Color color) override;
    void SetSortingOrder(int order) override;
    void Activate() override;
    void Deactivate() override;
    void Shutdown() override;

    BrushWidthMode WidthMode() const override { return BrushWidthMode::PixelDiscrete; }
    LineWidthUiConfig GetLineWidthUiConfig() const override { return {1, 3, true}; }
};

}  // namespace quenrel
