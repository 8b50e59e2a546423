/*
 * Holds the points and look of one stroke and has a shared workbench turn them into the stroke's
 * mesh. Setters store a value and go through Changed, which rebuilds at once or leaves the line
 * marked dirty; drawers hand over the whole centre line through TakeCenter instead. Both ways end
 * in Build, which chooses ribbon or stamps. _stillBuilt links them: each edit lowers it to the
 * first changed point, and each build raises it to the full count. ApplySettings builds nothing,
 * so a rebuild or new points must follow.
 */
#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"

#include "Engine/Base/Time.h"
#include "Engine/Scene/Node.h"
#include "Game/DrawScripts/Meshes/MeshGeometryBuffer.h"
#include "Game/DrawScripts/Meshes/MeshStampGeometryBuffer.h"
#include "Game/DrawScripts/Meshes/MeshStroke.h"
#include "Game/DrawScripts/Meshes/StampMaterialQualityResolver.h"

namespace quenrel {

// Building takes large arrays, and a drawing holds hundreds of strokes: they all share a few workbenches. One stays set
// up for the stroke that is being drawn, so that it can go on where it was, and so does one for each of the strokes
// that other players draw meanwhile. Everything else is built on the common one.
struct LineMeshRenderer::Workbench {
    MeshGeometryBuffer ribbons;
    MeshStampGeometryBuffer stamps;
    std::vector<Vec2> center;
    const LineMeshRenderer* user = nullptr;  // only ever compared
    uint64_t lastUse = 0;

    // The one that it had last time, or else the one that has stood idle longest.
    static Workbench& OfGrowing(const LineMeshRenderer* line) {
        static std::array<Workbench, 4> benches;
        static uint64_t uses = 0;
        auto bench = std::ranges::find(benches, line, &Workbench::user);
        // A bench that was never used has lastUse 0 and goes first. With all four taken, a fifth
        // line gets the one used longest ago, whose former user must then build from its first
        // point again.
        if (bench == benches.end()) bench = std::ranges::min_element(benches, {}, &Workbench::lastUse);
        bench->user = line;
        bench->lastUse = ++uses;
        return *bench;
    }
};
LineMeshRenderer::Workbench& LineMeshRenderer::LiveBench() {
    static Workbench bench;
    return bench;
}
LineMeshRenderer::Workbench& LineMeshRenderer::CommonBench() {
    static Workbench bench;
    return bench;
}

namespace {

// Seconds between two whole builds of a live stroke: about 71 ms on the low tier, 50 ms on the
// middle one, 36 ms otherwise.
double LiveBuildInterval() {
    switch (MeshStampGeometryBuffer::GetCurrentDeviceTier()) {
        case StampDeviceTier::Low:
            return 1.0 / 14;
        case StampDeviceTier::Mid:
            return 1.0 / 20;
        default:
            return 1.0 / 28;
    }
}

}  // namespace

void LineMeshRenderer::OnCreated() {
    _stroke = GetNode().GetOrAdd<MeshStroke>();
    _stroke->EnsureMesh();
    ShowLook();
}

void LineMeshRenderer::OnEnabled() {
    // Catches up on a change that was only marked, provided autoRebuild is on.
    if (_dirty) Changed();
}

// --- the line ----------------------------------------------------------------------------------------------------

void LineMeshRenderer::SetPositionCount(int count) {
    _positions.resize(static_cast<size_t>(std::max(count, 0)));
    // Cutting a line of 10 built points to 6 leaves 6 that count as built. The ribbon builder
    // still redoes the last of them, as it is now an end.
    _stillBuilt = std::min(_stillBuilt, _positions.size());
    Changed();
}

Vec3 LineMeshRenderer::GetPosition(int index) const {
    return index >= 0 && index < PositionCount() ? _positions[static_cast<size_t>(index)] : Vec3{};
}

void LineMeshRenderer::SetPosition(int index, Vec3 position) {
    if (index < 0) return;
    if (index >= PositionCount()) _positions.resize(static_cast<size_t>(index) + 1);
    _positions[static_cast<size_t>(index)] = position;
    // Only the points before this one are still as built: moving point 3 of 10 leaves 3.
    _stillBuilt = std::min(_stillBuilt, static_cast<size_t>(index));
    Changed();
}

void LineMeshRenderer::SetPositions(std::span<const Vec3> positions) {
    if (positions.empty()) return Clear();
    // Compared before the old points are overwritten. Appending 3 points to the same 5 gives 5, so
    // the build can go on from there.
    const auto firstNew = std::ranges::mismatch(positions, _positions).in1;
    _stillBuilt = std::min(_stillBuilt, static_cast<size_t>(firstNew - positions.begin()));
    _positions.assign(positions.begin(), positions.end());
    Changed();
}

// _stillBuilt needn't drop for a new width, colour or z: the ribbon builder compares them with its
// last upload and starts over when they differ.
void LineMeshRenderer::SetStartWidth(float width) {
    _startWidth = std::max(width, 0.0f);
    Changed();
}
void LineMeshRenderer::SetEndWidth(float width) { _endWidth = std::max(width, 0.0f); }
void LineMeshRenderer::SetStartColor(Color color) {
    _startColor = color;
    Changed();
}
void LineMeshRenderer::SetEndColor(Color color) { _endColor = color; }

void LineMeshRenderer::SetWidthProfile(std::span<const float> widthMul) {
    _widthMul.assign(widthMul.begin(), widthMul.end());
    Changed();
}

// This alone sets the depth of the mesh, as building takes only x and y from the positions. Points
// already stored keep their own z.
void LineMeshRenderer::SetZ(float z) {
    _z = z;
    Changed();
}

// Width, colour, material and mesh mode stay, and so does the room reserved for points. Live
// preview ends here too.
void LineMeshRenderer::Clear() {
    _dirty = false;
    _stampLivePreview = false;
    _nextLiveBuild = 0;
    _stillBuilt = 0;
    _positions.clear();
    _widthMul.clear();
    if (_stroke) _stroke->Clear();
}

// --- its look ----------------------------------------------------------------------------------------------------

void LineMeshRenderer::SetMaterial(std::shared_ptr<Material> material) {
    _material = std::move(material);
    ShowLook();
    // The mesh depends on the material as well: its tiling sets the texture coordinates along the
    // ribbon.
    Changed();
}

void LineMeshRenderer::SetSortingLayerName(const std::string& name) {
    _sortingLayerName = name.empty() ? "Default" : name;
    ShowLook();
}

void LineMeshRenderer::SetSortingOrder(int order) {
    _sortingOrder = order;
    ShowLook();
}

void LineMeshRenderer::ApplySettings(const LineRuntimeSettings& settings, int sortingOrder) {
    _lineType = settings.lineType;
    _meshMode = settings.meshMode;
    _stampSettings = settings.stampSettings;
    // Build tells a layered brush by this list not being empty, so layers that aren't in use must
    // not be kept.
    _stampLayers = settings.useLayeredStamp ? settings.stampLayers : std::vector<BrushStampLayerSettings>{};
    _stampLivePreview = false;
    _nextLiveBuild = 0;
    _material = StampMaterialQualityResolver::Resolve(settings.lineMaterial, settings.lineType);
    _sortingLayerName = settings.sortingLayerName.empty() ? "Default" : settings.sortingLayerName;
    _sortingOrder = sortingOrder;
    _startColor = _endColor = settings.lineColor;
    _startWidth = _endWidth = std::max(settings.lineWidth, 0.0f);
    _dirty = true;
    ShowLook();
}

void LineMeshRenderer::ApplyFallbackRibbon(std::shared_ptr<Material> material, Color color, float width,
                                           const std::string& sortingLayerName, int sortingOrder) {
    LineRuntimeSettings plain;
    plain.lineType = _lineType;
    plain.lineColor = color;
    // A width of 0 becomes 0.001 here, while ApplySettings by itself would let 0 through.
    plain.lineWidth = std::max(width, 0.001f);
    plain.sortingLayerName = sortingLayerName;
    plain.stampSettings = BrushStampSettings::SafeDefault;
    plain.lineMaterial = std::move(material);
    ApplySettings(plain, sortingOrder);
}

void LineMeshRenderer::ShowLook() {
    if (!_stroke) return;
    // Comes before Renderer() is dereferenced, because it is what adds a missing MeshRenderer to
    // the node.
    _stroke->EnsureMesh();
    MeshRenderer& renderer = *_stroke->Renderer();
    std::vector<std::shared_ptr<Material>> materials;
    for (const BrushStampLayerSettings& layer : _stampLayers) {
        // Disabled layers get no slot: of three layers with the second one off, two materials
        // remain, in layer order.
        if (!layer.enabled) continue;
        const auto own = layer.material.empty() ? nullptr : Material::Load(layer.material);
        materials.push_back(own ? StampMaterialQualityResolver::Resolve(own, _lineType) : _material);
    }
    if (materials.empty() && _material) materials.push_back(_material);
    if (!materials.empty()) renderer.SetMaterials(std::move(materials));
    renderer.SetSortingLayer(_sortingLayerName);
    renderer.SetSortingOrder(_sortingOrder);
}

Bounds LineMeshRenderer::WorldBounds() const {
    return _stroke && _stroke->Renderer() ? _stroke->Renderer()->WorldBounds() : Bounds{};
}

float LineMeshRenderer::UvScale() const {
    // 0 means "no texture" to the ribbon builder, which also shapes sharp corners by it. A
    // textured line therefore stays just above 0 even if its tiling is 0.
    const bool isTextured = _material && !MainTextureProperty(*_material).empty();
    return isTextured ? std::max(_material->Tiling().x, 1e-6f) : 0;
}

// --- building ----------------------------------------------------------------------------------------------------

void LineMeshRenderer::Changed() {
    _dirty = true;
    if (autoRebuild && CanRender(_positions.size())) Rebuild();
}

void LineMeshRenderer::Rebuild() { RebuildFor(Purpose::Final); }

void LineMeshRenderer::RebuildFinalAndCompact() {
    _stampLivePreview = false;
    Rebuild();
}

void LineMeshRenderer::RebuildLivePreview() {
    // The order matters: MustWait books the next build time when it lets a build through, so it is
    // asked in live mode only. After a wait the line stays dirty until someone asks again.
    if (_stampLivePreview && MustWait(_positions.size())) {
        _dirty = true;
    } else {
        RebuildFor(_stampLivePreview ? Purpose::Live : Purpose::Final);
    }
}

void LineMeshRenderer::RebuildFor(Purpose purpose) {
    // A line with nothing built yet would gain nothing from a bench of its own. Built at 3 points,
    // it uses the common one; at 4 it takes a growing bench and is built whole there; at 5 the
    // ribbon goes on from the fourth point.
    Workbench& bench = _stillBuilt > 0 ? Workbench::OfGrowing(this) : CommonBench();
    bench.center.resize(_positions.size());
    std::ranges::transform(_positions, bench.center.begin(), &Vec3::XY);
    Build(bench, bench.center, purpose, _stillBuilt);  // a line that grows costs only its new end
    _stillBuilt = _positions.size();
}

void LineMeshRenderer::SetStampLivePreviewMode(bool enabled) {
    if (enabled == _stampLivePreview) return;
    _stampLivePreview = enabled;
    // The first build after a switch is not held back by an earlier one.
    _nextLiveBuild = 0;
}

bool LineMeshRenderer::IsReadyForWholeBuild() const {
    // Asking this books nothing, unlike MustWait.
    return !_stampLivePreview || Time::UnscaledNow() >= _nextLiveBuild;
}

// The first points are built at once, and so is everything when the last whole build is long enough ago.
bool LineMeshRenderer::MustWait(size_t points) {
    if (!IsStampMode()) return false;
    const double now = Time::UnscaledNow();
    // On the middle tier, a build at 2.00 s sets the next time to 2.05: a change at 2.03 waits,
    // one at 2.06 is built and moves the time to 2.11.
    if (points >= 3 && now < _nextLiveBuild) return true;
    _nextLiveBuild = now + LiveBuildInterval();
    return false;
}

void LineMeshRenderer::SetCenter(std::span<const Vec2> center) { TakeCenter(center, 0, true); }

void LineMeshRenderer::GrowCenter(std::span<const Vec2> center, size_t unchanged) {
    // If the stamps can be continued, only the new end is built and there is no wait. Otherwise it
    // counts as a whole build and may be put off.
    if (_stroke) TakeCenter(center, unchanged, !LiveBench().stamps.CanGoOn(*_stroke));
}

void LineMeshRenderer::TakeCenter(std::span<const Vec2> center, size_t unchanged, bool isWhole) {
    if (!_stroke) return;
    if (center.empty()) return Clear();
    // The caller's count can't exceed what is stored or handed in: 12 claimed with 10 stored
    // becomes 10, so the last points are still copied.
    unchanged = std::min({unchanged, center.size(), _positions.size()});
    _positions.resize(center.size());
    for (size_t i = unchanged; i < center.size(); ++i) _positions[i] = Vec3(center[i], _z);

    // Points that arrived during a wait aren't lost. With 20 built and the 21st put off, a call
    // with 22 points and 21 unchanged still builds from 20.
    _stillBuilt = std::min(_stillBuilt, unchanged);
    if (_stampLivePreview && isWhole && MustWait(center.size())) {
        _dirty = true;
        return;
    }
    Build(LiveBench(), center, _stampLivePreview ? Purpose::Live : Purpose::Final, _stillBuilt);
    _stillBuilt = center.size();
}

void LineMeshRenderer::SetCenterFinal(std::span<const Vec2> center) {
    // Must come before SetCenter, which could otherwise put the build off or make it in live
    // quality.
    _stampLivePreview = false;
    SetCenter(center);
    _positions.shrink_to_fit();
}

void LineMeshRenderer::Build(Workbench& bench, std::span<const Vec2> center, Purpose purpose, size_t unchanged) {
    _dirty = false;
    if (!_stroke) return;
    // A ribbon needs two points, stamps only one; a shorter line empties the mesh.
    if (!CanRender(center.size())) return _stroke->Clear();
    // A profile that doesn't fit is ignored rather than stretched: 9 factors for 10 points give an
    // even width.
    const std::span<const float> widths =
        _widthMul.size() == center.size() && _widthMul.size() > 1 ? _widthMul : std::span<const float>{};
    const float width = _startWidth * kInkWidthMul;
    if (!IsStampMode()) {
        // The ribbon reaches this half width to either side of the centre line; the stamps below
        // take the full width, scaled by their quality profile.
        return bench.ribbons.Upload(_stroke.Get(), center, {_z, width / 2, _startColor, UvScale()}, widths, unchanged);
    }
    const auto quality = purpose == Purpose::Live ? MeshStampGeometryBuffer::ResolveLiveQualityForCurrentDevice()
                                                  : MeshStampGeometryBuffer::ResolveFinalQualityForCurrentDevice();
    const auto& profile = StampAdaptiveQualityProfile::Resolve(_lineType, quality);
    const MeshStampGeometryBuffer::Look look{_z, width * profile.baseWidthMul, _startColor, _lineType, quality};
    if (_stampLayers.empty()) {
        bench.stamps.Upload(_stroke.Get(), center, look, _stampSettings, widths, unchanged);
    } else {
        bench.stamps.UploadLayers(_stroke.Get(), center, look, _stampLayers, widths, unchanged);
    }
}

}  // namespace quenrel
