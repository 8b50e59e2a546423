// Sets the stamps of a textured brush along the centre line of a stroke: small squares at even steps, each a little
// different in size, place, turn and strength. What a stamp looks like depends on its number alone, so a stroke looks
// the same however often it is built.
#pragma once

#include <span>
#include <vector>

#include "Engine/Base/Ref.h"
#include "Engine/Graphics/Mesh.h"
#include "Game/DrawScripts/Brushes/BrushStampSettings.h"
#include "Game/DrawScripts/Meshes/StampAdaptiveQualityProfile.h"

namespace quenrel {

class MeshStroke;

enum class StampDeviceTier { Low = 0, Mid = 1, High = 2 };

class MeshStampGeometryBuffer {
public:
    static StampDeviceTier GetCurrentDeviceTier();
    static StampMeshBuildQuality ResolveLiveQualityForCurrentDevice();
    static StampMeshBuildQuality ResolveFinalQualityForCurrentDevice();

    struct Look {
        float z = 0;
        float width = 0;  // of a stamp
        Color color;
        LineDrawnType lineType = LineDrawnType::StampPencil;
        StampMeshBuildQuality quality = StampMeshBuildQuality::Final;
    };

    // As for ribbons: one width factor a point or nothing, and the first `unchanged` points are as they were last time.
    void Upload(MeshStroke* stroke, std::span<const Vec2> center, const Look& look, const BrushStampSettings& settings,
                std::span<const float> widthMul = {}, size_t unchanged = 0);
    // The first two enabled layers, or one on weak devices; each becomes a submesh.
    void UploadLayers(MeshStroke* stroke, std::span<const Vec2> center, const Look& look,
                      std::span<const BrushStampLayerSettings> layers, std::span<const float> widthMul = {},
                      size_t unchanged = 0);
    // Whether the last upload to this stroke can be gone on from. A stroke with more stamps than its budget spreads
    // them over its whole length, so all of them move with every point.
    bool CanGoOn(const MeshStroke& stroke) const;

private:
    struct Layer {
        BrushStampSettings settings;
        float width = 0;
        Color color;
        int budget = 0;
        bool operator==(const Layer&) const = default;
    };
    static constexpr size_t kMaxLayers = 2;
    // Where the builder stood when it came to a point.
    struct Progress {
        float walked = 0;
        uint32_t vertices = 0;
        struct {
            uint32_t stamps = 0;
            float next = 0;  // the way along the line to the next stamp
            Vec2 last;
        } layers[kMaxLayers];
        Vec2 min, max;  // of the points before this one
    };

    void Build(MeshStroke* stroke, std::span<const Vec2> center, std::span<const Layer> layers, float z,
               float widestStamp, std::span<const float> widthMul, size_t unchanged);
    bool ChooseSteps(float length);
    void AddSegment(std::span<const Vec2> center, size_t index);
    void AddEnd(std::span<const Vec2> center);
    void AddStamp(size_t layer, Vec2 p, Vec2 direction, float widthMul);
    float WidthMulAt(size_t segment, float t) const;

    std::vector<Layer> _layers;
    std::array<float, kMaxLayers> _steps{};  // from stamp to stamp
    float _z = 0;
    std::span<const float> _widthMul;  // during an upload only
    Progress _now;
    std::vector<Progress> _progress;  // one a point
    std::vector<Vertex> _vertices;
    std::array<std::vector<uint32_t>, kMaxLayers> _indices;
    Ref<MeshStroke> _built;      // what the last upload went to, if it can be gone on from
    uint64_t _builtVersion = 0;  // of its mesh
};

}  // namespace quenrel
