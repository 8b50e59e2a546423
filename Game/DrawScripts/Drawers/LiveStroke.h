// A stroke while it is drawn, or the present part of a very long one: the pointer's points, the line through them, and
// the scene object that shows it.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "Engine/Base/Ref.h"
#include "Game/DrawScripts/Brushes/LineDrawnType.h"
#include "Game/DrawScripts/Drawers/StrokeCenterLine.h"

namespace quenrel {

class Camera;
class Component;
class DotCursorController;
class DrawnLine;
class LineMeshRenderer;
class Mesh;
class Node;
struct LineRuntimeSettings;

class LiveStroke {
public:
    // How often the whole line may be sampled anew, once its steps have changed.
    struct Resampling {
        int everyNPoints;
        float orAfterSeconds;
    };

    // The device takes its time over the first stroke of a brush. Better now, with one that nobody sees, than under the
    // player's finger.
    void WarmUp(Component& drawer, const LineRuntimeSettings& settings, const Camera* camera);

    // A DotCursorController below `parent`, if there is one, stays at the end of the line.
    void Begin(Node& parent, const LineRuntimeSettings& settings, int sortingOrder);
    void Abandon();
    bool IsUnderWay() const { return _renderer.Get() != nullptr; }  // not while one part is handed over for the next

    std::span<const Vec2> Control() const { return {_control.data(), _control.size() - _hasTip}; }
    void Add(Vec2 point);
    // Where the pointer is by now, though that isn't far enough from the last point to become one.
    bool MoveTip(Vec2 point);  // false when it was there already
    size_t Length() const { return Points().size(); }
    std::span<const Vec2> Points() const { return _center.Points(); }  // of the line, also once it is finished

    // A new end costs next to nothing, so the line is always under the pointer. `pixel` is one in world units: a dot is
    // as long as that.
    void Show(const StrokeCenterLine::Steps& steps, Resampling resampling, float pixel);
    void CatchUp();  // once a frame: stamps of a very long stroke can't always keep up
    // The record of it. From here on its effect runs, if it has one, and the scene object is the receiver's.
    std::shared_ptr<DrawnLine> Finish(const StrokeCenterLine::Steps& steps, const LineRuntimeSettings& settings,
                                      float pixel);

private:
    void DropTip();
    void HideCursor();
    Vec2 EndOfDot(float pixel) const;

    std::optional<LineDrawnType> _warmedUp;
    Ref<LineMeshRenderer> _renderer;
    Ref<DotCursorController> _cursor;
    std::shared_ptr<Mesh> _mesh;  // large enough by now; a finished stroke gets one of its own size
    std::vector<Vec2> _control;   // the pointer's points, and the tip if there is one
    bool _hasTip = false;
    StrokeCenterLine _center;
    double _start = 0;  // real time, like the next
    double _lastSampled = 0;
    int _pointsSinceSampled = 0;
};

}  // namespace quenrel
