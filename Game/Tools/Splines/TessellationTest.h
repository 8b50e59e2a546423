// Cuts a unit square into triangles and shows them: a look at the tessellator that fills the shapes of drawings.
#pragma once

#include "Engine/Graphics/Renderer.h"
#include "Engine/Scene/Template.h"

namespace quenrel {

class TessellationTest : public Component {
public:
    TemplateRef meshRendererTemplate;
    Color color{0, 0.5f, 1};  // shown half see-through
    FIELDS(meshRendererTemplate, color)

    void GenerateSquare();  // in place of the last one
    const std::shared_ptr<Mesh>& GeneratedMesh() const { return _generatedMesh; }

private:
    void Show();

    std::shared_ptr<Mesh> _generatedMesh;
    Ref<MeshRenderer> _meshRenderer;
};

}  // namespace quenrel
