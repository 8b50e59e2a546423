// The battle's pen: a stroke is a plain ribbon through the pointer's own points, without smoothing.
#pragma once

#include <string>
#include <vector>

#include "Engine/Base/Color.h"
#include "Engine/Base/Event.h"
#include "Engine/Scene/Component.h"
#include "Game/DadiZaze/Rules/SpellBattleTrack.h"

namespace quenrel {

class Camera;
class InputRouter;

class SimpleLineInput : public Component {
public:
    Ref<InputRouter> inputRouter;
    std::string lineMaterial;  // its key; without one the mesh keeps its own
    float lineWidth = 0.1f;
    Color lineColor = kBlack;
    std::string sortingLayerName = "Contour";
    int sortingOrder = 1000;
    float lineZ = 0;
    FIELDS(inputRouter, lineMaterial, lineWidth, lineColor, sortingLayerName, sortingOrder, lineZ)

    // The stroke on the screen belongs to whoever listens.
    Event<const SpellStrokeLine&> StrokeCompleted;

    void Init(Camera* camera);
    void Enable(bool value);  // switching off drops a stroke in progress
    void StartInput();
    void StopInput();

    bool IsDrawing() const { return static_cast<bool>(_current); }
    int LastStrokeTimeMs() const { return _lastStrokeTimeMs; }

    void OnEnabled() override;
    void OnDisabled() override;

private:
    void BeginStroke(Vec2 pixel);
    void Append(Vec2 pixel);
    void EndStroke(Vec2 pixel);
    void DropStroke();

    Ref<Camera> _camera;
    bool _isListening = true;
    Ref<LineMeshRenderer> _current;
    std::vector<Vec2> _points;
    double _strokeStartTime = 0;
    int _lastStrokeTimeMs = 0;
};

}  // namespace quenrel
