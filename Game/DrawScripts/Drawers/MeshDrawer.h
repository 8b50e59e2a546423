// What the drawers of mesh strokes have in common: their life, the pointer in the world's measure, and the stroke that
// is under way. How close its points lie, what it may cost and who hears of it, each of them says itself.
#pragma once

#include "Engine/Scene/Component.h"
#include "Game/DrawScripts/Drawers/DrawerLife.h"
#include "Game/DrawScripts/Drawers/ILineDrawer.h"
#include "Game/DrawScripts/Drawers/LiveStroke.h"
#include "Game/DrawScripts/Drawers/StrokePacing.h"

namespace quenrel {

class MeshDrawer : public Component, public virtual ILineDrawer, public IStrokeActivityProvider {
public:
    void ApplySettings(std::shared_ptr<LineRuntimeSettings> settings, int stepIndex) override;
    void SetLineWidth(float value) override;
    void SetLineColor(Color color) override;
    void SetSortingOrder(int order) override { _sortingOrder = order; }
    void Activate() override;
    void Deactivate() override;
    void Shutdown() override;
    bool IsStrokeActive() const override { return _drawing; }
    DrawerState State() const { return _life.State(); }

    void OnLateUpdate() override;
    void OnDisabled() override;
    void OnDestroyed() override { Shutdown(); }

protected:
    MeshDrawer(std::string name, float baseStep) : _life(std::move(name)), _pacing(baseStep) {}

    virtual void OnDown(Vec2 point) = 0;  // never over the UI
    virtual void OnMove(Vec2 point) = 0;  // these three only between a down and its end
    virtual void OnUp(Vec2 point) = 0;
    virtual void OnInterrupted() = 0;
    virtual void FinishPart() = 0;  // hands over what there is of the stroke

    void Bind(InputRouter& input, Camera& camera);
    void BeginStroke(Vec2 point);
    void Interrupt();
    bool CutStroke();  // finishes this part and begins the next; false when the receiver had enough

    DrawerLife _life;
    StrokePacing _pacing;
    int _sortingOrder = 0;
    int _stepIndex = 0;
    bool _drawing = false;
    LiveStroke _stroke;  // or the present part of a very long one

private:
    void OnPointerDown(Vec2 screenPos);
    void OnPointerMove(Vec2 screenPos);
    void OnPointerUp(Vec2 screenPos);
    Vec2 InWorld(Vec2 screenPos) const { return _life.View()->ScreenToWorld(screenPos).XY(); }
};

}  // namespace quenrel
