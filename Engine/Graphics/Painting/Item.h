// A renderer as the painter sees it: what is drawn of it, and whether that is still what was drawn last.
#pragma once

#include "Engine/Graphics/Painting/Damage.h"
#include "Engine/Graphics/Painting/Gpu.h"
#include "Engine/Graphics/Painting/View.h"
#include "Engine/Graphics/Painting/WetMesh.h"
#include "Engine/Graphics/Renderer.h"

namespace quenrel {

class KeptPicture;
class MovingPicture;

class Item {
public:
    explicit Item(Renderer& renderer) : _renderer(renderer) {}

    Renderer& Who() const { return _renderer; }
    // Once a frame: brings it up to date and adds where it looks different from before.
    void Update(const View& view, uint32_t layers, Damage& damage);
    // Back to front onto the present target, which shows this view; only this part of it, and as they are before they
    // fade.
    static void Draw(std::span<const Item* const> items, const View& view, const Rect& part);
    void NoteDrawnElsewhere() { _wet.Clear(); }  // its mesh was, perhaps with changes that this hasn't seen

    bool IsSeen() const { return _look.isSeen; }
    bool IsDry() const { return _still >= _patience; }  // it hasn't changed for a while
    // Below 1 for solid ink that is tinted see-through: the painter lets it fade together with its like.
    float Opacity() const { return _look.opacity; }
    size_t IndexCount() const { return _indexCount; }
    // For a while nothing has changed but the pose of a node above.
    bool OnlyMoves() const { return _hasMoved && _firm >= kPatience; }
    uint64_t InkId() const { return _inkId; }  // another number for each look below that node
    // How long it takes to draw this part of it, in pixels of plain ink.
    float Work(const View& view, const Rect& part) const;
    const Bounds& World() const { return _world; }
    Rect Pixels() const { return _pixels; }
    uint64_t LookId() const { return _lookId; }  // another number for each look

    KeptPicture* picture = nullptr;   // the one it was last put on
    MovingPicture* moving = nullptr;  // the same, of those that move
    bool floats = false;              // over a picture of the page
    const Item* fadesWith = nullptr;  // the first of those that it last faded together with

private:
    static constexpr int kPatience = 8;
    // Everything about it but the triangles.
    struct Look {
        bool isSeen = false;
        Mat4 toWorld;
        Renderer::Place place;
        std::vector<Ink> inks;  // one a submesh
        float opacity = 1;
        bool operator==(const Look&) const = default;
    };
    // Below the node above.
    struct Pose {
        Vec3 position;
        Quat rotation;
        Vec3 scale;
        bool operator==(const Pose&) const = default;
    };
    struct Layered {
        const Item* item;
        size_t ink;
        Rect part;
        int place;  // on the layer
    };
    static void DrawLayered(std::span<const Layered> layered, const View& view);
    void DrawInk(size_t number, const View& view, const Rect& part) const;
    bool HasChanged(bool isSeen) const;
    Pose OwnPose() const;
    uint64_t MeshVersion() const { return _mesh ? _mesh->Version() : 0; }

    Renderer& _renderer;
    Look _look, _lastLook;
    uint64_t _lookId = 0;
    uint64_t _lookVersion = 0;
    uint32_t _poseVersion = 0;
    Pose _ownPose;
    uint64_t _textureVersion = 0, _meshVersion = 0;
    const Mesh* _mesh = nullptr;  // while it is seen
    size_t _indexCount = 0;
    Bounds _world;
    Rect _pixels;
    View _view;  // that the pixels belong to

    int _still = 0;             // frames
    int _patience = kPatience;  // so many of them make it dry
    int _firm = 0;              // frames in which at most a node above moved
    bool _hasMoved = false;     // since it was last dry
    uint64_t _inkId = 0;
    mutable size_t _measured = 0;      // indices; none: not yet
    mutable float _areaOfAnIndex = 0;  // of those, in square units of the mesh
    WetMesh _wet;                      // empty unless it changes again and again
};

}  // namespace quenrel
