// What was drawn last of a mesh that changes again and again, in sections that know where they are on the picture. So
// a stroke that grows costs as little at its end as at its start: only its tail is compared, and only the sections
// near what has changed are drawn.
#pragma once

#include <vector>

#include "Engine/Graphics/Mesh.h"
#include "Engine/Graphics/Painting/View.h"

namespace quenrel {

class WetMesh {
public:
    static constexpr size_t kSection = 3 * 32;  // indices

    bool IsEmpty() const { return _vertices.empty(); }
    void Clear();

    // Takes over the first submesh, and gives the box around all triangles that don't look as they did. Nobody else may
    // have drawn the mesh since the last time: what the device has of it counts as unchanged.
    Bounds Follow(const Mesh& mesh, bool isTextured, const Mat4& toWorld, const View& view);

    // Calls draw(firstIndex, count) for all that may reach into this part. False, and nothing, in another view.
    template <class Draw>
    bool DrawWithin(const View& view, const Rect& part, Draw draw) const {
        if (IsEmpty() || view != _view) return false;
        for (size_t end = 0; end < _sections.size(); ++end) {
            const size_t first = end;
            while (end < _sections.size() && _sections[end].pixels.Overlaps(part)) ++end;
            if (end > first) draw(first * kSection, std::min(end * kSection, _indices.size()) - first * kSection);
        }
        return true;
    }

private:
    struct Section {
        Rect pixels;
        uint32_t lastVertex = 0;
    };
    Bounds Difference(const Mesh& mesh, size_t fromVertex, size_t fromIndex, bool isTextured) const;

    const Mesh* _mesh = nullptr;  // only ever compared
    std::vector<Vertex> _vertices;
    std::vector<uint32_t> _indices;
    std::vector<Section> _sections;
    Mat4 _toWorld;
    View _view;
};

}  // namespace quenrel
