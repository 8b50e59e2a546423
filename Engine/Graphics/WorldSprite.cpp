#include "Engine/Graphics/WorldSprite.h"

namespace quenrel {

void WorldSprite::OnCreated() {
    SetSortingLayer(_layer);
    SetSortingOrder(_order);
    ShowPose(0);
}

void WorldSprite::ShowPose(size_t index) {
    if (index < _poses.size()) SetSprite(_poses[index]);
}

const Mesh* WorldSprite::GetMesh(float pixelsPerUnit) {
    for (const auto& pose : _poses) {
        if (pose) pose->At(pose->LocalBounds().Size().XY() * pixelsPerUnit);
    }
    return SpriteRenderer::GetMesh(pixelsPerUnit);
}

}  // namespace quenrel
