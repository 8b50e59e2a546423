/*
 * Turns saved stroke data into a line behind IReplayLineRenderer. CreateEmpty refuses tile strokes
 * and implausible data, then picks the mesh or the plain line; the caller sets the points
 * afterwards. The mesh path asks the settings service for the brush and falls back to a ribbon
 * when that has nothing to draw with. The plain path picks its material by the sorting layer
 * alone.
 */
#include "Game/DrawScripts/Strokes/ReplayLineFactory.h"

#include <fmt/format.h>

#include "Engine/Base/Log.h"
#include "Engine/Base/Text.h"
#include "Game/DrawScripts/Brushes/HintRenderLayer.h"
#include "Game/DrawScripts/Brushes/ILineTypeSettingsService.h"
#include "Game/DrawScripts/Brushes/RealtimeBrushNetworkUtility.h"
#include "Game/DrawScripts/Effects/MeshLineAnimatorFactory.h"
#include "Game/DrawScripts/Meshes/MeshStroke.h"
#include "Game/DrawScripts/Meshes/MeshStrokeAppearanceApplier.h"
#include "Game/DrawScripts/Strokes/LineMeshRendererReplayAdapter.h"
#include "Game/DrawScripts/Strokes/LineRendererReplayAdapter.h"

namespace quenrel {

namespace {

constexpr float kFarthest = 1000;      // world units; the page ends long before
constexpr size_t kMostPoints = 50000;  // of one stroke; drawers split theirs long before
constexpr float kLongest = 10000;      // world units of one stroke, each of which has to be drawn and scored
constexpr float kMostInk = 100000;     // square units of one stroke: the whole page, some hundred times over

// Whether there is something to draw with; of a layered brush, for every layer that is switched on.
bool IsRuntimeSettingsRenderable(const LineRuntimeSettings& settings) {
    // Stamp layers count only when layering is on and the list isn't empty; otherwise the stroke's
    // own material decides.
    if (!settings.useLayeredStamp || settings.stampLayers.empty()) return settings.lineMaterial != nullptr;
    bool isAnyOn = false;
    for (const BrushStampLayerSettings& layer : settings.stampLayers) {
        if (!layer.enabled) continue;
        // The stroke's own material is enough for all layers. Without it each enabled layer must
        // name one that loads, and a single failure rejects the whole brush.
        if (!settings.lineMaterial && (layer.material.empty() || !Material::Load(layer.material))) return false;
        isAnyOn = true;
    }
    // False when all layers are off, even if the stroke has a material.
    return isAnyOn;
}

}  // namespace

// --- what a stroke was ----------------------------------------------------------------------------------------------

bool ReplayLineFactory::IsPlausible(const LineDataForSave& saved) {
    const auto isNear = [](Vec3 p) {
        // Finiteness is tested first because std::max gives no dependable answer with NaN among
        // its arguments.
        return IsFinite(p) && std::max({std::abs(p.x), std::abs(p.y), std::abs(p.z)}) <= kFarthest;
    };
    float length = 0;
    for (size_t i = 1; i < saved.Points.size(); ++i) length += Distance(saved.Points[i - 1], saved.Points[i]);
    const float width = std::abs(saved.LineWidth);
    // Estimates the painted area as the way plus one width per point, times the width. Two points
    // 10 apart at width 2 give (10 + 2 * 2) * 2 = 28.
    const float ink = (length + static_cast<float>(saved.Points.size()) * width) * width;  // if each point is a corner
    const Color& color = saved.LineColor;
    // A NaN width fails its comparison and is refused like one that is too large. A stroke with no
    // points has length 0 and can pass.
    return saved.Points.size() <= kMostPoints && std::ranges::all_of(saved.Points, isNear) && length <= kLongest &&
           width <= kFarthest && ink <= kMostInk && IsFinite(Vec3(color.r, color.g, color.b)) && std::isfinite(color.a);
}

// A stored type of a known family wins over the layer. The enum can hold any number read from a
// save, and an unknown one is resolved by the layer's name.
LineDrawnType ReplayLineFactory::ResolveSavedLineType(const LineDataForSave& saved) {
    const LineDrawnType type = saved.LineType;
    const bool isKnown = LineDrawnTypeUtility::IsStamp(type) || LineDrawnTypeUtility::IsRibbon(type) ||
                         LineDrawnTypeUtility::IsPixel(type);
    return isKnown ? type : RealtimeBrushNetworkUtility::ResolveFromSortingLayer(saved.SortingLayerName);
}

std::string ReplayLineFactory::NormalizeSortingLayer(const LineDataForSave& saved) {
    if (!IsBlank(saved.SortingLayerName)) return saved.SortingLayerName;
    // The reverse way of ResolveSavedLineType: a blank layer is filled in from the type.
    return HintRenderLayerUtility::GetLegacySortingLayerName(ResolveSavedLineType(saved));
}

float ReplayLineFactory::GetBrushWidthFromSavedWidth(const LineDataForSave& saved) {
    // Undoes the factor between brush and ink width: a saved 0.14 gives 0.1. The floor keeps zero
    // and negative widths from reaching the brush.
    return std::max(saved.LineWidth / kInkWidthMul, 0.001f);
}

std::shared_ptr<LineRuntimeSettings> ReplayLineFactory::CreateReplayRuntimeSettings(
    const LineDataForSave& saved) const {
    // CreateMesh treats null like a brush without a material.
    if (!_lineTypeSettingsService) return nullptr;
    std::shared_ptr<LineRuntimeSettings> settings = _lineTypeSettingsService->CreateRuntime(
        ResolveSavedLineType(saved), saved.LineColor, GetBrushWidthFromSavedWidth(saved), saved.AnimationType);
    settings->sortingLayerName = NormalizeSortingLayer(saved);
    return settings;
}

// Neon also moves the node to its own render layer. A name that isn't compared here puts the
// renderer on "Default", so a caller that wants to keep such a layer must set it again afterwards.
std::shared_ptr<Material> ReplayLineFactory::ApplyFallbackMaterialByLayer(const std::string& sortingLayer,
                                                                          Color lineColor, Renderer& renderer) {
    const bool isNeon = sortingLayer == "NeonLine";
    std::shared_ptr<Material> material;
    if (isNeon) {
        material = Material::Load("Materials/NeonGlow");
        renderer.GetNode().SetRenderLayer(kNeonLayer);
    } else if (sortingLayer == "Sketch" || sortingLayer == "Contour" || sortingLayer == "Fill") {
        material = Material::Load("Materials/" + sortingLayer);
    } else {
        renderer.SetSortingLayer("Default");
    }
    // Reached for unknown layers and also when a named material doesn't load, so the renderer gets
    // a material either way.
    if (!material) material = Material::Make(Shader::Ink);
    renderer.SetMaterial(material);
    // The cast gives null for any other kind of renderer, which then keeps its texture mode.
    if (auto* line = dynamic_cast<LineRenderer*>(&renderer); line && sortingLayer == "Sketch") {
        line->SetTextureMode(LineRenderer::TextureMode::Tile);
    }
    MeshStrokeAppearanceApplier::SetColor(renderer, lineColor, isNeon);
    return material;
}

// --- the line -------------------------------------------------------------------------------------------------------

bool ReplayLineFactory::ShouldUseMeshRenderer(const LineDataForSave& saved, ReplayRendererType requestedType) const {
    // For stamps the flag alone decides: StampCrayon requested as a plain line still becomes a
    // mesh, and with the flag on it becomes a plain line even if a mesh was requested.
    if (LineDrawnTypeUtility::IsStamp(saved.LineType)) return !_forceStampBrushesToRibbon;
    return requestedType == ReplayRendererType::LineMeshRenderer;
}

std::unique_ptr<IReplayLineRenderer> ReplayLineFactory::CreateEmpty(const LineDataForSave& saved,
                                                                    ReplayRendererType type, Node* parent) const {
    // Tested before a node is created, so a refused stroke leaves nothing in the scene. Callers
    // have to expect null.
    if (saved.Kind == SavedLineKind::Tile || !IsPlausible(saved)) return nullptr;
    return ShouldUseMeshRenderer(saved, type) ? CreateMesh(saved, parent) : CreateLineRenderer(saved, parent);
}

std::unique_ptr<IReplayLineRenderer> ReplayLineFactory::CreateMesh(const LineDataForSave& saved, Node* parent) const {
    Node& node = Node::Create("RestoredLineMeshRenderer", parent);
    MeshStroke& stroke = node.Add<MeshStroke>();
    LineMeshRenderer& line = node.Add<LineMeshRenderer>();
    // Triangles are built on request, so many points can be set before the work is done once.
    line.autoRebuild = false;

    const std::shared_ptr<LineRuntimeSettings> settings = CreateReplayRuntimeSettings(saved);
    if (settings && IsRuntimeSettingsRenderable(*settings)) {
        line.ApplySettings(*settings, saved.SortingOrder);
        MeshStrokeAppearanceApplier::Apply(&stroke, *settings, saved.SortingOrder);
    } else {
        const std::string layer = NormalizeSortingLayer(saved);
        LogWarning(
            fmt::format("[ReplayLineFactory] Runtime brush material invalid. SavedType={}, ResolvedType={}, "
                        "Layer={}. Fallback to ribbon.",
                        ToString(saved.LineType), ToString(ResolveSavedLineType(saved)), saved.SortingLayerName));
        // The argument is evaluated first, so the renderer has its material and color before the
        // ribbon is set up.
        line.ApplyFallbackRibbon(ApplyFallbackMaterialByLayer(layer, saved.LineColor, *stroke.Renderer()),
                                 saved.LineColor, GetBrushWidthFromSavedWidth(saved), layer, saved.SortingOrder);
    }
    return std::make_unique<LineMeshRendererReplayAdapter>(line, ResolveSavedLineType(saved));
}

std::unique_ptr<IReplayLineRenderer> ReplayLineFactory::CreateLineRenderer(const LineDataForSave& saved,
                                                                           Node* parent) const {
    LineRenderer& line = Node::Create("RestoredLineRenderer", parent).Add<LineRenderer>();
    line.SetWorldSpace(false);  // it moves when the picture comes alive
    auto replay = std::make_unique<LineRendererReplayAdapter>(line);
    replay->ApplyFromSave(saved);
    const std::string layer = NormalizeSortingLayer(saved);
    ApplyFallbackMaterialByLayer(layer, saved.LineColor, line);
    // Has to come after the fallback material, which may have moved the line to "Default".
    line.SetSortingLayer(layer);  // colours stay below the lines that they were drawn under
    return replay;
}

void ReplayLineAnimationBinder::Attach(LineAnimationType animationType, const IReplayLineRenderer& line) {
    // Only the animation type matters here; the other settings keep their defaults.
    LineRuntimeSettings settings;
    settings.animationType = animationType;
    if (LineMeshRenderer* renderer = line.TryGetLineMeshRenderer()) {
        MeshLineAnimatorFactory::Attach(renderer->Stroke(), settings);
    }
}

}  // namespace quenrel
