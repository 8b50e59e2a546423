#include "Game/DrawScripts/Meshes/MeshStroke.h"

#include "Engine/Scene/Node.h"

namespace quenrel {

void MeshStroke::EnsureMesh() {
    if (!_mr) _mr = GetNode().GetOrAdd<MeshRenderer>();
    if (!_mesh || _mr->mesh != _mesh) SetMesh(std::make_shared<quenrel::Mesh>());
}

void MeshStroke::SetMesh(std::shared_ptr<quenrel::Mesh> mesh) {
    _mesh = std::move(mesh);
    _mr->mesh = _mesh;
}

void MeshStroke::Clear() {
    if (_mesh) _mesh->Clear();
}

}  // namespace quenrel
