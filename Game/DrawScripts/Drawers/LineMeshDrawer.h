// Draws the strokes of solo drawings and of matches against recorded players: follows the pointer with a smooth line,
// and hands the finished stroke over. Very long strokes are handed over in parts while they are drawn.
#pragma once

#include "Engine/Scene/Component.h"
#include "Game/DrawScripts/Drawers/DrawerLife.h"
#include "Game/DrawScripts/Drawers/ILineDrawer.h"
#include "Game/DrawScripts/Drawers/LiveStroke.h"
#include "Game/DrawScripts/Drawers/StrokePacing.h"

namespace quenrel {

class LineMeshDrawer : public Component,
                       public IInitializableLineDrawer,
                       public IBrushWidthModeProvider,
                       public IStrokeActivityProvider {
public:
    void Initialize(InputRouter* input, Camera* camera) override;  // without a camera, the scene's main one
    void ApplySettings(std::shared_ptr<LineRuntimeSettings> settings, int stepIndex) override;
    void SetLineWidth(float value) override;
    void SetLineColor(Color color) override;
    void SetSortingOrder(int order) override { _sortingOrder = order; }
    void Activate() override;
    void Deactivate() override;
    void Shutdown() override;
    DrawerState State() const { return _life.State(); }

    BrushWidthMode WidthMode() const override { return BrushWidthMode::ContinuousWorld; }
    LineWidthUiConfig GetLineWidthUiConfig() const override { return {0.01f, 0.3f, false}; }
    bool IsStrokeActive() const override { return _drawing; }

    void OnLateUpdate() override;
    void OnDisabled() override;
    void OnDestroyed() override { Shutdown(); }

private:
    void OnDown(Vec2 screenPos);
    void OnMove(Vec2 screenPos);
    void OnUp(Vec2 screenPos);
    void Abandon();

    void AddPoint(Vec2 point, float bend = 0);
    void ShowStroke();
    void FinishPart();
    void GoOnInNewPart();
    StrokeCenterLine::Steps LineSteps() const;

    DrawerLife _life{"LineMeshDrawer"};
    StrokePacing _pacing{0.045f};
    int _sortingOrder = 0;
    bool _drawing = false;
    LiveStroke _stroke;  // or the present part of a very long one
};

}  // namespace quenrel
