// Everything that draws in the world. One order for all: sorting layer, then order, then age. Depth never decides.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Graphics/Material.h"
#include "Engine/Graphics/Mesh.h"
#include "Engine/Graphics/Sprite.h"
#include "Engine/Scene/Component.h"

namespace quenrel {

// Back to front: Default, Fill, Sketch, Contour, NeonLine, Layer01 ... Layer35, Ants. An unknown name is Default.
int SortingLayerIndex(std::string_view name);

// Which cameras see a node (Node::SetRenderLayer); a camera's mask has one bit for each. The screen never shows what is
// hidden: it waits to have its picture taken.
enum RenderLayer { kDefaultLayer = 0, kLineLayer = 1, kNeonLayer = 2, kUiLayer = 3, kHiddenLayer = 4 };

class Renderer : public Component {
public:
    Renderer();
    void OnEnabled() override;
    void OnDisabled() override;

    bool IsVisible() const { return _visible; }
    void SetVisible(bool visible);
    const std::string& SortingLayer() const { return _layerName; }
    void SetSortingLayer(std::string_view name);
    int SortingOrder() const { return _place.order; }
    void SetSortingOrder(int order);

    const std::vector<std::shared_ptr<Material>>& Materials() const { return _materials; }  // one a submesh
    void SetMaterial(std::shared_ptr<Material> material) { SetMaterials({std::move(material)}); }
    void SetMaterials(std::vector<std::shared_ptr<Material>> materials);
    const PropertyBlock& Properties() const { return _properties; }
    void SetProperties(PropertyBlock properties);

    // Where it is in the drawing order: a smaller one is drawn first, and lies below.
    struct Place {
        int layer = 0, order = 0;
        uint64_t age = 0;
        auto operator<=>(const Place&) const = default;
    };
    const Place& GetPlace() const { return _place; }

    virtual Bounds LocalBounds() const = 0;
    Bounds WorldBounds() const;  // empty when there is nothing to see

    // What is drawn, in the node's space. Called only when the renderer is seen, this many pixels to a world unit.
    virtual const Mesh* GetMesh(float pixelsPerUnit) = 0;
    // Its own picture in place of the material's; none for most.
    const std::shared_ptr<Texture>& OwnTexture() const { return _texture; }
    // Takes the mesh to the world: the node's pose, unless the mesh is there already.
    virtual Mat4 ToWorld() const;
    // Another number whenever it looks different, apart from its mesh, its own texture and its pose.
    uint64_t LookVersion() const;

protected:
    void LookChanged() { ++_look; }
    std::shared_ptr<Texture> _texture;

private:
    std::string _layerName = "Default";
    Place _place;
    bool _visible = true;
    std::vector<std::shared_ptr<Material>> _materials;
    PropertyBlock _properties;
    uint64_t _look = 1;
};

class MeshRenderer : public Renderer {
public:
    MeshRenderer();
    std::shared_ptr<Mesh> mesh;  // its own from the start; may be shared
    Bounds LocalBounds() const override;
    const Mesh* GetMesh(float) override { return mesh.get(); }
};

class SpriteRenderer : public Renderer {
public:
    void SetSprite(std::shared_ptr<Sprite> sprite);
    const std::shared_ptr<Sprite>& GetSprite() const { return _sprite; }
    void SetColor(Color color);
    Color GetColor() const { return _color; }
    Bounds LocalBounds() const override;
    const Mesh* GetMesh(float pixelsPerUnit) override;

protected:
    virtual Vec2 ScaleOfPicture() const;  // at which the sprite is sharp: the node's in the world

private:
    std::shared_ptr<Sprite> _sprite;
    Color _color;
    Mesh _mesh;
};

// A line through points, with round caps and joins, its width and colour running from start to end.
class LineRenderer : public Renderer {
public:
    enum class TextureMode { Stretch, Tile };

    int PositionCount() const { return static_cast<int>(_positions.size()); }
    void SetPositionCount(int count);  // growing keeps the points there are and adds zeros
    Vec3 Position(int index) const { return _positions[static_cast<size_t>(index)]; }
    void SetPosition(int index, Vec3 position);
    const std::vector<Vec3>& Positions() const { return _positions; }
    void SetPositions(std::vector<Vec3> positions);
    void SetWidth(float start, float end);
    float StartWidth() const { return _startWidth; }
    void SetColor(Color start, Color end);
    Color StartColor() const { return _startColor; }
    void SetTextureMode(TextureMode mode);
    void SetWorldSpace(bool worldSpace);  // points are world coordinates, whatever the node's pose
    Mat4 ToWorld() const override;
    Bounds LocalBounds() const override;
    const Mesh* GetMesh(float pixelsPerUnit) override;

private:
    std::vector<Vec3> _positions;
    float _startWidth = 1, _endWidth = 1;
    Color _startColor, _endColor;
    TextureMode _textureMode = TextureMode::Stretch;
    bool _worldSpace = true;
    Mesh _mesh;
    uint64_t _builtLook = 0;
};

}  // namespace quenrel
