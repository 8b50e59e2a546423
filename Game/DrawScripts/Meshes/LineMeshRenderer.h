// Turns the centre line of a stroke into triangles: a ribbon, or the stamps of a textured brush. Works like a line
// renderer: give it positions, a width and a colour.
#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "Engine/Base/Math.h"
#include "Engine/Scene/Component.h"
#include "Game/DrawScripts/Brushes/LineRuntimeSettings.h"

namespace quenrel {

class MeshStroke;
enum class StampMeshBuildQuality;

class LineMeshRenderer : public Component {
public:
    // Off: changes only mark the stroke, and whoever made them calls Rebuild.
    bool autoRebuild = true;

    // --- the line --------------------------------------------------------------------------------------------------
    int PositionCount() const { return static_cast<int>(_positions.size()); }
    void SetPositionCount(int count);
    Vec3 GetPosition(int index) const;  // zero where there is none
    void SetPosition(int index, Vec3 position);
    std::span<const Vec3> Positions() const { return _positions; }
    void SetPositions(std::span<const Vec3> positions);

    // The mesh is as wide and coloured as the start; what the end is set to is only kept. Widths are those of the
    // brush: the visible ink is 1.4 times as wide.
    float StartWidth() const { return _startWidth; }
    float EndWidth() const { return _endWidth; }
    void SetStartWidth(float width);
    void SetEndWidth(float width);
    Color StartColor() const { return _startColor; }
    Color EndColor() const { return _endColor; }
    void SetStartColor(Color color);
    void SetEndColor(Color color);
    // One factor a point; without effect while their number isn't that of the points.
    void SetWidthProfile(std::span<const float> widthMul);

    const std::shared_ptr<Material>& GetMaterial() const { return _material; }
    void SetMaterial(std::shared_ptr<Material> material);
    const std::string& SortingLayerName() const { return _sortingLayerName; }
    void SetSortingLayerName(const std::string& name);
    int SortingOrder() const { return _sortingOrder; }
    void SetSortingOrder(int order);
    float Z() const { return _z; }
    void SetZ(float z);

    Bounds WorldBounds() const;
    MeshStroke* Stroke() const { return _stroke.Get(); }
    bool IsStampMode() const { return _meshMode == StrokeMeshMode::Stamp; }

    // --- its look --------------------------------------------------------------------------------------------------
    void ApplySettings(const LineRuntimeSettings& settings, int sortingOrder);
    // A plain ribbon, for strokes whose line type nobody knows any more.
    void ApplyFallbackRibbon(std::shared_ptr<Material> material, Color color, float width,
                             const std::string& sortingLayerName, int sortingOrder);

    // --- building --------------------------------------------------------------------------------------------------
    void Rebuild();  // now, in final quality
    // In the quality of a stroke that is being drawn, and not more often than the device can.
    void RebuildLivePreview();
    void RebuildFinalAndCompact();
    void SetStampLivePreviewMode(bool enabled);

    // The drawers' way. `center` is always the whole line.
    void SetCenter(std::span<const Vec2> center);
    // The same line with a new end: only what follows its first `unchanged` points costs anything.
    void GrowCenter(std::span<const Vec2> center, size_t unchanged);
    void Reserve(size_t points) { _positions.reserve(points); }
    void SetCenterFinal(std::span<const Vec2> center);
    bool IsDirty() const { return _dirty; }  // what is seen is older than the line
    bool IsReadyForWholeBuild() const;       // or would a changed line have to wait?
    void Clear();

    void OnCreated() override;
    void OnEnabled() override;

private:
    enum class Purpose { Live, Final };
    struct Workbench;
    static Workbench& LiveBench();
    static Workbench& CommonBench();

    void Changed();
    void ShowLook();
    bool CanRender(size_t points) const { return points >= (IsStampMode() ? 1u : 2u); }
    bool MustWait(size_t points);
    void TakeCenter(std::span<const Vec2> center, size_t unchanged, bool isWhole);
    void RebuildFor(Purpose purpose);
    void Build(Workbench& bench, std::span<const Vec2> center, Purpose purpose, size_t unchanged);
    float UvScale() const;

    Ref<MeshStroke> _stroke;
    std::vector<Vec3> _positions;
    std::vector<float> _widthMul;
    float _z = 10;
    float _startWidth = 0.1f, _endWidth = 0.1f;
    Color _startColor, _endColor;
    bool _dirty = false;

    std::shared_ptr<Material> _material;
    std::string _sortingLayerName = "Default";
    int _sortingOrder = 0;
    LineDrawnType _lineType = LineDrawnType::Sketch;
    StrokeMeshMode _meshMode = StrokeMeshMode::Ribbon;
    BrushStampSettings _stampSettings = BrushStampSettings::SafeDefault;
    std::vector<BrushStampLayerSettings> _stampLayers;  // empty unless the brush has layers

    // A whole stroke of stamps takes its time, so one that is being drawn isn't built anew for every point.
    bool _stampLivePreview = false;
    double _nextLiveBuild = 0;
    size_t _stillBuilt = 0;  // points at the start that are built as they are
};

}  // namespace quenrel
