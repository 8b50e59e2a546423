// What scoring needs of a shape to colour in: its triangles, and places spread evenly over it. Worked out once for each
// step, in the background.
#pragma once

#include <memory>
#include <unordered_map>

#include "Engine/Async/Prepared.h"
#include "Game/GuidedDrawing/Hints/IHintReferenceSource.h"
#include "Game/GuidedDrawing/Scoring/CellIndex.h"

namespace quenrel {

struct TriMeshEntry {
    std::vector<Vec2> TriVerts;      // three a triangle, world units
    std::vector<Vec2> SamplePoints;  // from the bottom up, each row from the left
    CellIndex<int> Triangles{1};     // by number
    CellIndex<int> Samples{1};
};

class ReferenceCache {
public:
    explicit ReferenceCache(int pointsPerUnit) : _pointsPerUnit(std::max(pointsPerUnit, 1)) {}

    // Begins to build what scoring will need. Costs nothing when that was done before and the shape is still the same.
    // False for a reference that needs nothing, such as lines.
    bool EnsureBuilt(IHintReferenceSource* reference);
    // Waits for it. None for a shape without area.
    std::shared_ptr<const TriMeshEntry> TryGetTriMesh(IMeshReferenceSource* reference);

private:
    struct Entry {
        ReferenceMeshes meshes;  // what it was built from
        Mat4 toWorld;
        std::shared_ptr<Prepared<std::shared_ptr<const TriMeshEntry>>> shape;
    };
    int _pointsPerUnit;
    std::unordered_map<int, Entry> _entries;  // by reference id
};

}  // namespace quenrel
