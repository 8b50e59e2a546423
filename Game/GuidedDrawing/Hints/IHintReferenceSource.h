// What the player's strokes of a step are compared with: curves to trace, or shapes to colour in.
#pragma once

#include <memory>
#include <vector>

#include "Engine/Base/Event.h"
#include "Engine/Base/Math.h"
#include "Engine/Graphics/Mesh.h"

namespace quenrel {

class SplineContainer;

enum class HintReferenceKind { Unknown = 0, Line = 1, Mesh = 2 };

class IHintReferenceSource {
public:
    virtual ~IHintReferenceSource() = default;
    virtual int ReferenceId() const = 0;  // never 0, and the same in every run
    virtual HintReferenceKind ReferenceKind() const = 0;
    virtual bool IsReferenceReady() const = 0;  // without waiting
    virtual Mat4 LocalToWorldMatrix() const = 0;
    Event<> ReferenceChanged;
};

class ILineReferenceSource : public IHintReferenceSource {
public:
    virtual const SplineContainer* GetReferenceSplines() const = 0;
};

// Triangles in the host's space. They never change once they are handed out, so any thread may read them.
struct HintMesh {
    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;
};
using ReferenceMeshes = std::vector<std::shared_ptr<const HintMesh>>;

class IMeshReferenceSource : public IHintReferenceSource {
public:
    virtual ReferenceMeshes GetReferenceMeshes() = 0;  // waits for them
};

}  // namespace quenrel
