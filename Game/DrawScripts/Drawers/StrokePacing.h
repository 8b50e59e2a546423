// Decides how close together the points of a stroke are: closer when the view is near, in bends and while the pointer
// is slow. Steps are whole steps of half a pixel and change gently, so that a line isn't sampled anew all the time.
#pragma once

#include <span>

#include "Engine/Base/Math.h"
#include "Engine/Base/Ref.h"

namespace quenrel {

class Camera;

class StrokePacing {
public:
    explicit StrokePacing(float baseStep) : _baseStep(baseStep) {}
    ~StrokePacing() { LeaveCamera(); }
    StrokePacing(const StrokePacing&) = delete;
    StrokePacing& operator=(const StrokePacing&) = delete;

    void LookThrough(Camera& camera);
    void BeginStroke(Vec2 pointer);

    // Whether this place of the pointer is far enough from the last point to become one.
    bool IsFarEnough(Vec2 pointer, Vec2 lastPoint, float bend = 0) const;
    float MinDistance() const;  // on a straight way
    // Adapts the step to a new point.
    void Follow(Vec2 point, float bend = 0);

    float Step() const { return _targetStep; }
    float Speed01() const { return _speed01; }
    float Pixel() const;                  // in world units
    float Zoom() const { return _zoom; }  // 1 in the usual view, less from near

    // How sharply the last three points turn: 0 straight on, 0.75 at a right angle, 1 back.
    static float Bend(std::span<const Vec2> points);

private:
    void LeaveCamera();
    void FollowZoom();
    float Quantized(float length) const;

    Ref<Camera> _camera;
    float _baseStep;
    float _zoom = 1;
    float _minDistance = 0.01f;
    float _targetStep = 0.05f;
    float _desiredStep = 0;
    double _strokeStart = 0;  // game time
    Vec2 _lastPointer;
    float _way = 0;        // of the pointer, since then:
    double _lastTime = 0;  // real time
    float _speed01 = 0;
};

}  // namespace quenrel
