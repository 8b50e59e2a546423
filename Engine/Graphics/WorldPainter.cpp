/*
 * Draws the registered renderers into a surface, back to front. Capture sorts them, skips those
 * that are hidden or masked out, fetches each one's mesh for the camera's scale and draws its
 * submeshes. InkOf gathers the drawing parameters for one submesh from the renderer and its
 * material.
 */
#include "Engine/Graphics/WorldPainter.h"

#include <tuple>

#include "Engine/Base/Time.h"
#include "Engine/Graphics/Gpu.h"
#include "Engine/Scene/Node.h"

namespace quenrel {

namespace {

// Plain pointers that own nothing: a renderer has to be removed before it is destroyed.
std::vector<Renderer*> gRenderers;

Ink InkOf(const Renderer& renderer, size_t submesh) {
    const auto& materials = renderer.Materials();
    // The last material serves all further submeshes: with two materials, submesh 5 gets index 1.
    const Material* material = materials.empty() ? nullptr : materials[std::min(submesh, materials.size() - 1)].get();
    const Shader shader = material ? material->GetShader() : Shader::Unlit;
    const std::string_view tint = shader == Shader::Unlit ? "_Color" : "_BaseColor";
    const std::string_view picture = shader == Shader::Unlit ? "_MainTex" : "_BaseMap";
    auto color = [&](std::string_view property, Color fallback) {
        // The renderer's own property wins over the material's, and that over the fallback.
        if (const auto own = renderer.Properties().GetColor(property)) return *own;
        return material ? material->GetColor(property).value_or(fallback) : fallback;
    };

    Ink ink;
    ink.features = Ink::kSmooth;
    ink.tint = color(tint, kWhite);
    std::shared_ptr<Texture> texture = renderer.OwnTexture();
    if (!texture && material) texture = material->GetTexture(picture);
    if (texture) {
        ink.features |= Ink::kTextured;
        ink.texture = Gpu::Use(*texture);
    }
    if (material) ink.tiling = material->Tiling();
    // No material counts as Unlit, so the branches for other shaders may use it without a check.
    if (shader == Shader::Stamp && texture) {
        ink.features |= Ink::kVisibility;
        ink.number = material->GetFloat("_TextureVisibility").value_or(1);
    } else if (shader == Shader::Neon) {
        ink.features |= Ink::kNeon;
        ink.emission = color("_EmissionColor", kClear);
    } else if (shader == Shader::Ants) {
        ink.features |= Ink::kAnts;
        // The lower limit keeps the divisions by the length finite.
        const float length = std::max(material->GetFloat("_DashLength").value_or(1), 1e-3f);
        ink.tiling = ink.tiling / length;
        // Only the fraction of a dash matters, and it is taken in double so that it stays fine
        // after a long run. At 10 s, speed 1 and length 4 it is 2.5, so 0.5.
        ink.number = static_cast<float>(
            std::fmod(Time::Now() * static_cast<double>(material->GetFloat("_Speed").value_or(0) / length), 1.0));
    }
    return ink;
}

}  // namespace

void WorldPainter::Add(Renderer& renderer) { gRenderers.push_back(&renderer); }
void WorldPainter::Remove(Renderer& renderer) { std::erase(gRenderers, &renderer); }

void WorldPainter::Capture(const Camera& camera, const Surface& surface) {
    Gpu::DrawInto(surface);
    Gpu::Clear(camera.background);
    // Later ones cover earlier ones: the layer decides first, then the order, then the age.
    std::ranges::sort(gRenderers, {}, [](const Renderer* r) { return std::tuple(r->_layer, r->_order, r->_age); });
    const float aspect = static_cast<float>(surface.Width()) / static_cast<float>(surface.Height());
    const Mat4 toClip = camera.ToClip(aspect);
    // orthographicSize is half the visible height: 1080 pixels at size 5 give 108 per unit.
    const float pixelsPerUnit = static_cast<float>(surface.Height()) / (2 * camera.orthographicSize);
    for (Renderer* renderer : gRenderers) {
        // Layer 3 is drawn if bit 3 of the mask is set: 8 >> 3 & 1 is 1.
        if (!renderer->IsVisible() || !(camera.cullingMask >> renderer->GetNode().RenderLayer() & 1)) continue;
        // Comes before InkOf, since TileMap chooses its texture while it builds the mesh.
        const Mesh* mesh = renderer->GetMesh(pixelsPerUnit);
        if (!mesh) continue;
        for (int i = 0; i < mesh->SubmeshCount(); ++i) {
            Gpu::Draw(*mesh, i, toClip * renderer->ToWorld(), InkOf(*renderer, static_cast<size_t>(i)));
        }
    }
}

}  // namespace quenrel
