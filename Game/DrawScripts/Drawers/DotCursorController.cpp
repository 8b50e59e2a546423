#include "Game/DrawScripts/Drawers/DotCursorController.h"

#include "Engine/Scene/Node.h"

namespace quenrel {

namespace {

constexpr float kSizeMul = 1.1f;

}  // namespace

void DotCursorController::OnCreated() {
    _dot = GetNode().GetOrAdd<LineRenderer>();
    _dot->SetWorldSpace(false);
    _dot->SetPositions({{0, 0}, {1e-4f, 0}});
    Hide();
}

void DotCursorController::Show(float size, Color color) {
    if (!_dot) return;
    _dot->SetWidth(size * kSizeMul, size * kSizeMul);
    _dot->SetColor(color, color);
    _dot->SetVisible(true);
}

void DotCursorController::SetSorting(std::string_view layer, int order) {
    if (!_dot) return;
    _dot->SetSortingLayer(layer);
    _dot->SetSortingOrder(order);
}

void DotCursorController::Move(Vec2 worldPos) { GetNode().SetPosition(Vec3(worldPos, GetNode().Position().z)); }

void DotCursorController::Hide() {
    if (_dot) _dot->SetVisible(false);
}

}  // namespace quenrel
