#include "Engine/Graphics/Painting/WetMesh.h"

namespace quenrel {

namespace {

constexpr size_t kSection = 3 * 12;    // indices
constexpr size_t kRoomToGrow = 16384;  // vertices, or indices

// What grows gets room for a long stroke at once, until it is dry: else it would ask for memory in every frame.
template <class T>
void CopyTail(std::span<const T> from, std::vector<T>& to, size_t first) {
    if (!to.empty() && to.capacity() < from.size()) to.reserve(std::max(4 * from.size(), kRoomToGrow));
    to.resize(first);
    to.insert(to.end(), from.begin() + static_cast<ptrdiff_t>(first), from.end());
}

}  // namespace

void WetMesh::Clear() {
    _vertices.clear();
    _indices.clear();
    _sections.clear();
}

Bounds WetMesh::Follow(const Mesh& mesh, bool isTextured, const Mat4& toWorld, const View& view) {
    const Gpu::Sent sent = std::exchange(_mesh, &mesh) == &mesh ? Gpu::SentOf(mesh) : Gpu::Sent{};
    const size_t sameVertices = std::min(sent.vertices, _vertices.size());
    const size_t sameSections =
        view == _view && toWorld == _toWorld ? std::min(sent.indices, _indices.size()) / kSection : 0;
    size_t kept = 0;
    while (kept < sameSections && _sections[kept].lastVertex < sameVertices) ++kept;

    const Bounds changed = IsEmpty() ? Bounds{} : Difference(mesh, sameVertices, kept * kSection, isTextured);
    CopyTail(mesh.Vertices(), _vertices, sameVertices);
    CopyTail(mesh.Indices(), _indices, kept * kSection);
    _view = view;
    _toWorld = toWorld;

    _sections.resize(kept);
    _sections.reserve(_indices.capacity() / kSection + 1);
    for (size_t first = kept * kSection; first < _indices.size(); first += kSection) {
        Bounds box;
        uint32_t lastVertex = 0;
        for (size_t i = first; i < std::min(first + kSection, _indices.size()); ++i) {
            box.Add(_vertices[_indices[i]].position);
            lastVertex = std::max(lastVertex, _indices[i]);
        }
        _sections.push_back({view.ToPixels(box.IsEmpty() ? box : box.Transformed(toWorld)), lastVertex});
    }
    return changed;
}

bool WetMesh::FindWithin(const View& view, const Rect& part, std::vector<IndexRange>& found) const {
    found.clear();
    found.reserve(_sections.capacity());
    if (IsEmpty() || view != _view) return false;
    for (size_t end = 0; end < _sections.size(); ++end) {
        const size_t first = end;
        while (end < _sections.size() && _sections[end].pixels.Overlaps(part)) ++end;
        if (end > first)
            found.push_back({first * kSection, std::min(end * kSection, _indices.size()) - first * kSection});
    }
    return true;
}

// Where there is no texture, its coordinates don't count: along a line that grows they may all change.
Bounds WetMesh::Difference(const Mesh& mesh, size_t fromVertex, size_t fromIndex, bool isTextured) const {
    const std::span<const Vertex> oldVertices = _vertices, newVertices = mesh.Vertices();
    const std::span<const uint32_t> oldIndices = _indices, newIndices = mesh.Indices();
    auto isEqual = [&](const Vertex& a, const Vertex& b) {
        return a.position == b.position && a.color == b.color && a.rim == b.rim && (!isTextured || a.uv == b.uv);
    };
    const auto firstChanged = static_cast<uint32_t>(
        std::ranges::mismatch(oldVertices.subspan(fromVertex), newVertices.subspan(fromVertex), isEqual).in1 -
        oldVertices.begin());
    const size_t common = std::min(oldIndices.size(), newIndices.size());
    Bounds changed;
    for (size_t i = fromIndex; i < std::max(oldIndices.size(), newIndices.size()); i += 3) {
        bool isSame = i < common;
        for (size_t k = i; isSame && k < i + 3; ++k) {
            const uint32_t before = oldIndices[k], now = newIndices[k];
            isSame = before == now && (now < firstChanged || isEqual(oldVertices[before], newVertices[now]));
        }
        if (isSame) continue;
        for (size_t k = i; k < i + 3; ++k) {
            if (k < oldIndices.size()) changed.Add(oldVertices[oldIndices[k]].position);
            if (k < newIndices.size()) changed.Add(newVertices[newIndices[k]].position);
        }
    }
    return changed;
}

}  // namespace quenrel
