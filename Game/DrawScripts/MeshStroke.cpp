/*
 * Gives a stroke its renderer and mesh, and empties that mesh.
 */
#include "Game/DrawScripts/MeshStroke.h"

#include "Engine/Scene/Node.h"

namespace quenrel {

void MeshStroke::EnsureMesh() {
    if (!_mr) _mr = GetNode().GetOrAdd<MeshRenderer>();
    // A renderer that shows some other mesh gets a new, empty one.
    if (_mesh && _mr->mesh == _mesh) return;
    _mesh = std::make_shared<quenrel::Mesh>();
    _mr->mesh = _mesh;
    _centerCount = 0;
}

void MeshStroke::Clear() {
    _centerCount = 0;
    if (_mesh) _mesh->Clear();
}

}  // namespace quenrel
