/*
 * Keeps a copy of a mesh as it was last drawn, and finds where its new state looks different.
 * Follow keeps the leading sections that the device already has unchanged, lets Difference compare
 * the rest with the copy, and only then overwrites it. FindWithin reads the sections that Follow
 * left, so it can answer only for the view of the last Follow.
 */
#include "Engine/Graphics/Painting/WetMesh.h"

namespace quenrel {

namespace {

// A multiple of 3, so that no triangle lies across two sections.
constexpr size_t kSection = 3 * 12;    // indices
constexpr size_t kRoomToGrow = 16384;  // vertices, or indices

// What grows gets room for a long stroke at once, until it is dry: else it would ask for memory in every frame.
template <class T>
void CopyTail(std::span<const T> from, std::vector<T>& to, size_t first) {
    // An empty copy gets no spare room. One that outgrows its capacity at 5000 elements reserves
    // 20000.
    if (!to.empty() && to.capacity() < from.size()) to.reserve(std::max(4 * from.size(), kRoomToGrow));
    // The first elements stay as they are, so first may exceed neither size.
    to.resize(first);
    to.insert(to.end(), from.begin() + static_cast<ptrdiff_t>(first), from.end());
}

}  // namespace

// The box is in the mesh's own coordinates. A new toWorld alone leaves it empty, though all
// sections are made anew.
Bounds WetMesh::Follow(const Mesh& mesh, bool isTextured, const Mat4& toWorld, const View& view) {
    const bool isSameMesh = std::exchange(_mesh, &mesh) == &mesh;
    const bool isSamePlace = view == _view && toWorld == _toWorld;
    const std::span<const Vertex> vertices = mesh.Vertices();
    const size_t sameVertices = isSameMesh ? std::min(Gpu::SentVertices(mesh), _vertices.size()) : 0;
    _submeshes.resize(static_cast<size_t>(mesh.SubmeshCount()));
    Bounds changed;
    for (size_t i = 0; i < _submeshes.size(); ++i) {
        auto& [indices, sections] = _submeshes[i];
        // Sections hold pixels, so another view or place makes all of them stale.
        const size_t sent = isSameMesh && isSamePlace ? Gpu::SentIndices(mesh, i) : 0;
        // Only full sections can be kept: 100 indices give 2, and the other 28 are compared again.
        const size_t sameSections = std::min(sent, indices.size()) / kSection;
        size_t kept = 0;
        while (kept < sameSections && sections[kept].lastVertex < sameVertices) ++kept;

        // Has to come before CopyTail, which overwrites the old indices. After Clear there is
        // nothing to compare with.
        if (!IsEmpty()) changed.Add(Difference(mesh, i, sameVertices, kept * kSection, isTextured));
        CopyTail(mesh.Indices(static_cast<int>(i)), indices, kept * kSection);

        sections.resize(kept);
        sections.reserve(indices.capacity() / kSection + 1);
        for (size_t first = kept * kSection; first < indices.size(); first += kSection) {
            Bounds box;
            uint32_t lastVertex = 0;
            for (size_t k = first; k < std::min(first + kSection, indices.size()); ++k) {
                box.Add(vertices[indices[k]].position);
                lastVertex = std::max(lastVertex, indices[k]);
            }
            sections.push_back({view.ToPixels(box.IsEmpty() ? box : box.Transformed(toWorld)), lastVertex});
        }
    }
    // Only after the loop, as Difference needs the old vertices for each submesh.
    CopyTail(vertices, _vertices, sameVertices);
    _view = view;
    _toWorld = toWorld;
    return changed;
}

bool WetMesh::FindWithin(size_t submesh, const View& view, const Rect& part, std::vector<IndexRange>& found) const {
    found.clear();
    if (IsEmpty() || view != _view) return false;
    const auto& [indices, sections] = _submeshes[submesh];
    found.reserve(sections.capacity());
    // Neighbouring sections join into one range: if 1, 2 and 4 of five full ones overlap, the
    // ranges start at 36 and 144, with 72 and 36 indices.
    for (size_t end = 0; end < sections.size(); ++end) {
        const size_t first = end;
        while (end < sections.size() && sections[end].pixels.Overlaps(part)) ++end;
        if (end > first)
            found.push_back({first * kSection, std::min(end * kSection, indices.size()) - first * kSection});
    }
    return true;
}

// Where there is no texture, its coordinates don't count: along a line that grows they may all change.
Bounds WetMesh::Difference(const Mesh& mesh, size_t submesh, size_t fromVertex, size_t fromIndex,
                           bool isTextured) const {
    const std::span<const Vertex> oldVertices = _vertices, newVertices = mesh.Vertices();
    const std::span<const uint32_t> oldIndices = _submeshes[submesh].indices,
                                    newIndices = mesh.Indices(static_cast<int>(submesh));
    auto isEqual = [&](const Vertex& a, const Vertex& b) {
        return a.position == b.position && a.color == b.color && a.rim == b.rim && (!isTextured || a.uv == b.uv);
    };
    // Below this index the vertices are alike in both meshes. From it on each is compared by
    // itself, since one after the first change may still be the same.
    const auto firstChanged = static_cast<uint32_t>(
        std::ranges::mismatch(oldVertices.subspan(fromVertex), newVertices.subspan(fromVertex), isEqual).in1 -
        oldVertices.begin());
    const size_t common = std::min(oldIndices.size(), newIndices.size());
    Bounds changed;
    for (size_t i = fromIndex; i < std::max(oldIndices.size(), newIndices.size()); i += 3) {
        // Triangles that only one of the two has count as changed.
        bool isSame = i < common;
        for (size_t k = i; isSame && k < i + 3; ++k) {
            const uint32_t before = oldIndices[k], now = newIndices[k];
            isSame = before == now && (now < firstChanged || isEqual(oldVertices[before], newVertices[now]));
        }
        if (isSame) continue;
        for (size_t k = i; k < i + 3; ++k) {
            // Both places count: the old one has to be painted over, the new one drawn.
            if (k < oldIndices.size()) changed.Add(oldVertices[oldIndices[k]].position);
            if (k < newIndices.size()) changed.Add(newVertices[newIndices[k]].position);
        }
    }
    return changed;
}

}  // namespace quenrel
