#include "Game/DrawScripts/Effects/MovingInk.h"

#include "Engine/Scene/Node.h"
#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"

namespace quenrel {

namespace {

// World units: more than ten times the outline of a picture. How wide the strokes are hardly matters.
constexpr float kEnough = 400;

float gMoving = 0;

}  // namespace

bool MovingInk::IsEnough() { return gMoving >= kEnough; }

void MovingInk::OnCreated() {
    const std::span<const Vec3> points = GetNode().Get<LineMeshRenderer>()->Positions();
    for (size_t i = 1; i < points.size(); ++i) _length += Distance(points[i - 1], points[i]);
    gMoving += _length;
}

void MovingInk::OnDestroyed() { gMoving -= _length; }

}  // namespace quenrel
