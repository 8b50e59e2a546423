/*
 * Turns the four corners of a unit square into a mesh and shows it. The corners go through the
 * tessellator, whose indices are logged as triangles and, with the positions, fill the mesh that a
 * new renderer takes. The last renderer goes first, so a failed tessellation leaves nothing on
 * show, though the former mesh is kept.
 */
#include "Game/Tools/Splines/TessellationTest.h"

#include <fmt/format.h>

#include "Engine/Base/Log.h"
#include "Engine/Spline/Tessellator.h"

namespace quenrel {

namespace {

std::vector<uint32_t> CreateTriangles(std::span<const Vec3> vertices) {
    std::vector<uint32_t> indices = Tessellate(vertices).indices;
    if (indices.empty()) LogWarning("Не удалось выполнить триангуляцию.");
    return indices;
}

}  // namespace

void TessellationTest::GenerateSquare() {
    if (_meshRenderer) _meshRenderer->GetNode().Destroy();

    constexpr Vec3 kCorners[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
    LogInfo(fmt::format("Число вершин: {}", std::size(kCorners)));
    std::vector<Vertex> vertices;
    for (const Vec3 corner : kCorners) {
        LogInfo(fmt::format("Вершина {}: ({:.2f}, {:.2f}, {:.2f})", vertices.size(), corner.x, corner.y, corner.z));
        vertices.emplace_back().position = corner;
    }

    const std::vector<uint32_t> indices = CreateTriangles(kCorners);
    if (indices.empty()) return LogWarning("Треугольники не были сгенерированы.");
    // Indices come in threes: six of them make triangles 0 and 1, at i = 0 and i = 3. The length
    // must be a multiple of three, as i + 1 and i + 2 are read unchecked.
    for (size_t i = 0; i < indices.size(); i += 3) {
        LogInfo(fmt::format("Треугольник {}: {}, {}, {}", i / 3, indices[i], indices[i + 1], indices[i + 2]));
    }
    _generatedMesh = std::make_shared<Mesh>();
    _generatedMesh->SetVertices(vertices);
    _generatedMesh->SetIndices(indices);
    Show();
}

void TessellationTest::Show() {
    // The mesh is stored by now, so GeneratedMesh() has it even without a usable template.
    if (!meshRendererTemplate || !meshRendererTemplate->Has<MeshRenderer>()) {
        return LogError("[TessellationTest] The renderer template needs a MeshRenderer.");
    }
    _meshRenderer = meshRendererTemplate->Instantiate<MeshRenderer>(&GetNode());
    _meshRenderer->mesh = _generatedMesh;
    _meshRenderer->SetSortingOrder(0);
    _meshRenderer->SetSortingLayer("Default");
    const std::shared_ptr<Material> material = Material::Make(Shader::Unlit);
    material->SetColor("_Color", color.WithAlpha(0.5f));
    _meshRenderer->SetMaterial(material);
}

}  // namespace quenrel
