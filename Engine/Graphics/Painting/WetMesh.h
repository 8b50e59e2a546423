// What was drawn last of a mesh that changes again and again, in sections that know where they are on the picture. So
// a stroke that grows costs as little at its end as at its start: only its tail is compared, and only the sections
// near what has changed are drawn.
#pragma once

#include <vector>

#include "Engine/Graphics/Painting/Gpu.h"
#include "Engine/Graphics/Painting/View.h"

namespace quenrel {

class WetMesh {
public:
    bool IsEmpty() const { return _vertices.empty(); }
    void Clear() { _vertices.clear(); }

    // Takes over the mesh, and gives the box around all triangles that don't look as they did. Nobody else may have
    // drawn it since the last time: what the device has of it counts as unchanged.
    Bounds Follow(const Mesh& mesh, bool isTextured, const Mat4& toWorld, const View& view);

    // All of this submesh that may reach into this part. False in another view.
    bool FindWithin(size_t submesh, const View& view, const Rect& part, std::vector<IndexRange>& found) const;

private:
    struct Section {
        Rect pixels;
        uint32_t lastVertex = 0;
    };
    struct Submesh {
        std::vector<uint32_t> indices;
        std::vector<Section> sections;
    };
    Bounds Difference(const Mesh& mesh, size_t submesh, size_t fromVertex, size_t fromIndex, bool isTextured) const;

    const Mesh* _mesh = nullptr;  // only ever compared
    std::vector<Vertex> _vertices;
    std::vector<Submesh> _submeshes;
    Mat4 _toWorld;
    View _view;
};

}  // namespace quenrel
