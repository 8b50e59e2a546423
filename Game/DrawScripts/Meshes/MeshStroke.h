// Holds the triangles of one stroke. The object of a stroke carries this, the MeshRenderer that shows them, the
// LineMeshRenderer that builds them, and perhaps an effect.
#pragma once

#include <memory>

#include "Engine/Graphics/Renderer.h"

namespace quenrel {

class MeshStroke : public Component {
public:
    MeshRenderer* Renderer() const { return _mr.Get(); }
    const std::shared_ptr<quenrel::Mesh>& Mesh() const { return _mesh; }

    size_t IndexCount() const;  // the more, the longer it takes to build and to draw

    void EnsureMesh();  // a mesh of its own, also after somebody exchanged it
    void SetMesh(std::shared_ptr<quenrel::Mesh> mesh);
    void Clear();

    void OnCreated() override { EnsureMesh(); }

private:
    Ref<MeshRenderer> _mr;
    std::shared_ptr<quenrel::Mesh> _mesh;
};

}  // namespace quenrel
