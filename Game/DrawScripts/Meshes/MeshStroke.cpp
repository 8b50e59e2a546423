#include "Game/DrawScripts/Meshes/MeshStroke.h"

#include "Engine/Scene/Node.h"

namespace quenrel {

size_t MeshStroke::IndexCount() const {
    size_t count = 0;
    for (int i = 0; _mesh && i < _mesh->SubmeshCount(); ++i) count += _mesh->Indices(i).size();
    return count;
}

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
