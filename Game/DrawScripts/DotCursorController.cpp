#include "Game/DrawScripts/DotCursorController.h"

#include "Engine/Scene/Node.h"

namespace quenrel {

void DotCursorController::Show(float size, Color color) {
    if (!_dot) return;
    _dot->GetNode().SetActive(true);
    _dot->GetNode().SetLocalScale({size * 1.1f, size * 1.1f, 1});
    _dot->SetColor(color);
}

void DotCursorController::Move(Vec2 worldPos) {
    if (_dot) _dot->GetNode().SetPosition(Vec3(worldPos, _dot->GetNode().Position().z));
}

void DotCursorController::Hide() {
    if (_dot) _dot->GetNode().SetActive(false);
}

}  // namespace quenrel
