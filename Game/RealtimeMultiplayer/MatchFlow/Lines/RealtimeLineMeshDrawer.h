// Draws the player's strokes in a room and lets the others watch them grow: they hear where a stroke begins, get its
// points in small batches, hear of its end, and get the finished stroke in one piece, which the room keeps for those
// who join late.
#pragma once

#include <vector>

#include "Engine/Scene/Component.h"
#include "Game/DrawScripts/Drawers/DrawerLife.h"
#include "Game/DrawScripts/Drawers/ILineDrawer.h"
#include "Game/DrawScripts/Drawers/LiveStroke.h"
#include "Game/DrawScripts/Drawers/StrokePacing.h"
#include "Game/DrawScripts/Strokes/FinalStrokeData.h"

namespace quenrel {

class RealtimeLineMeshDrawer : public Component, public IRealtimeLineDrawer {
public:
    void Initialize(InputRouter* input, Camera* camera, IRealtimeMultiplayerService* realtimeService) override;
    void ApplySettings(std::shared_ptr<LineRuntimeSettings> settings, int stepIndex) override;
    void SetLineWidth(float value) override;
    void SetLineColor(Color color) override;
    void SetSortingOrder(int order) override { _sortingOrder = order; }
    void Activate() override;
    void Deactivate() override;
    void Shutdown() override;
    DrawerState State() const { return _life.State(); }

    // Brushes with so many stamps that weak devices get smaller budgets for them.
    static bool IsHeavyStampLineType(LineDrawnType type);

    void OnLateUpdate() override;
    void OnDisabled() override;
    void OnDestroyed() override { Shutdown(); }

private:
    void OnDown(Vec2 screenPos);
    void OnMove(Vec2 screenPos);
    void OnUp(Vec2 screenPos);
    void Interrupt();

    void AddPoint(Vec2 point);
    void ShowStroke();
    void FinishPart();
    void GoOnInNewPart();

    struct Budget;
    const Budget& CurrentBudget() const;
    StrokeCenterLine::Steps LineSteps() const;

    void TellPoint(Vec2 point);
    void SendBegin();
    void SendPoints();
    std::optional<FinalStrokeData> MakeFinalStroke(const DrawnLine& line) const;

    DrawerLife _life{"RealtimeLineMeshDrawer"};
    IRealtimeMultiplayerService* _net = nullptr;
    StrokePacing _pacing{0.05f};
    int _sortingOrder = 0;
    int _currentStepIndex = 0;

    bool _drawing = false;
    LiveStroke _stroke;  // or the present part of a very long one

    bool _beginSent = false;
    std::vector<float> _xs, _ys;  // points not sent yet
    double _lastSent = 0;         // game time
};

}  // namespace quenrel
