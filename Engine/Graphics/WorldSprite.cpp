/*
 * Shows one of several poses through SpriteRenderer, and asks for the pictures of all poses
 * whenever its mesh is fetched and there is one.
 */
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
    const Mesh* mesh = SpriteRenderer::GetMesh(pixelsPerUnit);
    if (!mesh) return nullptr;  // first the pose that is to be seen
    for (const auto& pose : _poses) {
        // The result isn't needed; the asking itself keeps the pose's picture wanted.
        if (pose) pose->At(pose->LocalBounds().Size().XY() * pixelsPerUnit);
    }
    return mesh;
}

}  // namespace quenrel
