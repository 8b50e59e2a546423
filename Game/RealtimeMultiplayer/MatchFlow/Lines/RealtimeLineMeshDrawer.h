// Draws the player's strokes in a room and lets the others watch them grow: they hear where a stroke begins, get its
// points in small batches, hear of its end, and get the finished stroke in one piece, which the room keeps for those
// who join late.
#pragma once

#include <vector>

#include "Game/DrawScripts/Drawers/MeshDrawer.h"
#include "Game/DrawScripts/Strokes/FinalStrokeData.h"

namespace quenrel {

class RealtimeLineMeshDrawer : public MeshDrawer, public IRealtimeLineDrawer {
public:
    RealtimeLineMeshDrawer() : MeshDrawer("RealtimeLineMeshDrawer", 0.05f) {}
    void Initialize(InputRouter* input, Camera* camera, IRealtimeMultiplayerService* realtimeService) override;
    void Shutdown() override;
    void OnLateUpdate() override;

private:
    void OnDown(Vec2 p) override;
    void OnMove(Vec2 p) override;
    void OnUp(Vec2 p) override;
    void OnInterrupted() override;
    void FinishPart() override;

    void AddPoint(Vec2 point);
    void ShowStroke();
    bool IsFull() const;
    void GoOnInNewPart();

    struct Budget;
    const Budget& CurrentBudget() const;
    StrokeCenterLine::Steps LineSteps() const;

    void TellPoint(Vec2 point);
    void SendBegin();
    void SendPoints();
    static void MakePlain(const DrawnLine& line);
    std::vector<Vec2> PointsToTell(float tolerance) const;
    FinalStrokeData MakeFinalStroke() const;

    IRealtimeMultiplayerService* _net = nullptr;
    bool _beginSent = false;
    std::vector<float> _xs, _ys;  // points not sent yet
    double _lastSent = 0;         // game time
};

}  // namespace quenrel
