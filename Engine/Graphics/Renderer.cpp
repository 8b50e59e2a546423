/*
 * Holds what decides whether, in what order and with what look a renderer is drawn, and builds the
 * quad of a sprite. The setters return early when nothing changes and otherwise raise the look
 * counter; LookVersion mixes that counter with the versions of the materials, so that a caller can
 * compare one number instead of the contents. Enabling a renderer adds it to WorldPainter and
 * disabling it takes it out again.
 */
#include "Engine/Graphics/Renderer.h"

#include "Engine/Base/Hash.h"
#include "Engine/Graphics/Painting/WorldPainter.h"
#include "Engine/Scene/Node.h"

namespace quenrel {

int SortingLayerIndex(std::string_view name) {
    // A name's position here is its index, so reordering the list reorders the drawing. The
    // numbered layers follow it: Layer01 is 5, Layer35 is 39, and Ants comes last with 40.
    static constexpr std::string_view kNames[] = {"Default", "Fill", "Sketch", "Contour", "NeonLine"};
    constexpr int kFirstNumbered = std::size(kNames), kNumbered = 35;
    if (name == "Ants") return kFirstNumbered + kNumbered;
    if (name.size() == 7 && name.starts_with("Layer")) {
        // Layer07 gives 7 and so index 5 + 7 - 1 = 11. A number out of range, as in Layer00, falls
        // through to the search below, finds nothing there and ends as 0, the index of Default.
        const int number = (name[5] - '0') * 10 + name[6] - '0';
        if (number >= 1 && number <= kNumbered) return kFirstNumbered + number - 1;
    }
    const auto* found = std::find(std::begin(kNames), std::end(kNames), name);
    return found == std::end(kNames) ? 0 : static_cast<int>(found - kNames);
}

Renderer::Renderer() {
    static uint64_t renderers = 0;
    // Of two renderers with the same layer and order, the one constructed later has the greater
    // age and is drawn above.
    _place.age = ++renderers;
}

void Renderer::OnEnabled() { WorldPainter::Add(*this); }
void Renderer::OnDisabled() { WorldPainter::Remove(*this); }

void Renderer::SetVisible(bool visible) {
    if (_visible == visible) return;
    _visible = visible;
    LookChanged();
}

void Renderer::SetSortingLayer(std::string_view name) {
    if (_layerName == name) return;
    _layerName = name;
    _place.layer = SortingLayerIndex(name);
    LookChanged();
}

void Renderer::SetSortingOrder(int order) {
    if (_place.order == order) return;
    _place.order = order;
    LookChanged();
}

void Renderer::SetMaterials(std::vector<std::shared_ptr<Material>> materials) {
    // This compares pointers. A change inside a material is noticed through its Version, in
    // LookVersion.
    if (_materials == materials) return;
    _materials = std::move(materials);
    LookChanged();
}

void Renderer::SetProperties(PropertyBlock properties) {
    if (_properties == properties) return;
    _properties = std::move(properties);
    LookChanged();
}

Mat4 Renderer::ToWorld() const { return GetNode().ToWorld(); }

Bounds Renderer::WorldBounds() const {
    const Bounds local = LocalBounds();
    return local.IsEmpty() ? local : local.Transformed(ToWorld());
}

uint64_t Renderer::LookVersion() const {
    uint64_t version = _look;
    for (const auto& material : _materials) {
        if (material) version = Stir(version, material->Version());
    }
    return version;
}

// --- meshes --------------------------------------------------------------------------------------------------------

MeshRenderer::MeshRenderer() : mesh(std::make_shared<Mesh>()) {}

Bounds MeshRenderer::LocalBounds() const { return mesh ? mesh->GetBounds() : Bounds{}; }

// --- sprites -------------------------------------------------------------------------------------------------------

void SpriteRenderer::SetSprite(std::shared_ptr<Sprite> sprite) {
    if (_sprite == sprite) return;
    _sprite = std::move(sprite);
    LookChanged();
}

void SpriteRenderer::SetColor(Color color) {
    if (_color == color) return;
    _color = color;
    LookChanged();
}

Bounds SpriteRenderer::LocalBounds() const { return _sprite ? _sprite->LocalBounds() : Bounds{}; }

Vec2 SpriteRenderer::ScaleOfPicture() const {
    const Mat4& pose = GetNode().ToWorld();
    // The lengths of the node's axes in the world: a node scaled by 2 gives 2 however it is
    // rotated.
    return {pose.Direction({1, 0, 0}).Length(), pose.Direction({0, 1, 0}).Length()};
}

const Mesh* SpriteRenderer::GetMesh(float pixelsPerUnit) {
    if (!_sprite) return nullptr;
    const Bounds bounds = _sprite->LocalBounds();
    // The size on the screen: 2 units at scale 1.5 and 100 pixels a unit ask for 300 pixels.
    const Sprite::View view = _sprite->At(bounds.Size().XY() * ScaleOfPicture() * pixelsPerUnit);
    if (!view.texture) return nullptr;
    _texture = view.texture;

    const Rect& uv = view.uv;
    const Rgba8 color = Rgba8::From(_color);
    const std::array<Vertex, 4> corners = {{{{bounds.min.x, bounds.min.y}, uv.Min(), color, {}},
                                            {{bounds.min.x, bounds.max.y}, {uv.x, uv.y + uv.height}, color, {}},
                                            {{bounds.max.x, bounds.max.y}, uv.Max(), color, {}},
                                            {{bounds.max.x, bounds.min.y}, {uv.x + uv.width, uv.y}, color, {}}}};
    // The mesh is written only when a corner differs, so a sprite that stays as it is leaves it
    // untouched.
    if (!std::ranges::equal(corners, _mesh.Vertices())) {
        static constexpr uint32_t kQuad[] = {0, 1, 2, 0, 2, 3};
        _mesh.SetVertices(corners);
        _mesh.SetIndices(kQuad);
    }
    return &_mesh;
}

}  // namespace quenrel
