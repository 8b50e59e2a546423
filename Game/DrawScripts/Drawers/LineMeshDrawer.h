// Draws the strokes of solo drawings and of matches against recorded players: follows the pointer with a smooth line,
// and hands the finished stroke over. Very long strokes are handed over in parts while they are drawn.
#pragma once

#include "Game/DrawScripts/Drawers/MeshDrawer.h"

namespace quenrel {

class LineMeshDrawer : public MeshDrawer, public IInitializableLineDrawer, public IBrushWidthModeProvider {
public:
    LineMeshDrawer() : MeshDrawer("LineMeshDrawer", 0.045f) {}
    void Initialize(InputRouter* input, Camera* camera) override;  // without a camera, the scene's main one

    BrushWidthMode WidthMode() const override { return BrushWidthMode::ContinuousWorld; }
    LineWidthUiConfig GetLineWidthUiConfig() const override { return {0.01f, 0.3f, false}; }

private:
    void OnDown(Vec2 p) override;
    void OnMove(Vec2 p) override;
    void OnUp(Vec2 p) override;
    void OnInterrupted() override { _stroke.Abandon(); }
    void FinishPart() override;

    void AddPoint(Vec2 point, float bend = 0);
    void ShowStroke();
    StrokeCenterLine::Steps LineSteps() const;
};

}  // namespace quenrel
