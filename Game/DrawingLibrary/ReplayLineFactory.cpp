/*
 * Builds the renderer for a saved stroke, styled but still without its points. CreateEmpty turns
 * away tiles and implausible data, then ShouldUseMeshRenderer decides between CreateMesh and
 * CreateLineRenderer. Both take the sorting layer from NormalizeSortingLayer, so a stroke lands in
 * the same layer either way. The mesh path asks the settings service for the brush and falls back
 * to a plain ribbon, while the other path does without the service. ReplayLineAnimationBinder
 * comes afterwards, for a line that already exists.
 */
#include "Game/DrawingLibrary/ReplayLineFactory.h"

#include <fmt/format.h>

#include "Engine/Base/Log.h"
#include "Engine/Base/Text.h"
#include "Game/DrawScripts/ILineTypeSettingsService.h"
#include "Game/DrawScripts/MeshLineAnimatorFactory.h"
#include "Game/DrawScripts/MeshStroke.h"
#include "Game/DrawScripts/MeshStrokeAppearanceApplier.h"
#include "Game/DrawScripts/RealtimeBrushNetworkUtility.h"
#include "Game/DrawingLibrary/LineMeshRendererReplayAdapter.h"
#include "Game/DrawingLibrary/LineRendererReplayAdapter.h"
#include "Game/GuidedDrawing/HintRenderLayer.h"

namespace quenrel {

namespace {

constexpr float kFarthest = 1000;      // world units; the page ends long before
constexpr size_t kMostPoints = 50000;  // of one stroke; drawers split theirs long before

bool IsRuntimeSettingsRenderable(const LineRuntimeSettings& settings) {
    // Layered stamps are judged by their layers alone, and one enabled layer is enough. With the
    // flag set but no layers, the line material decides as it does for a ribbon.
    if (!settings.useLayeredStamp || settings.stampLayers.empty()) return settings.lineMaterial != nullptr;
    return std::any_of(settings.stampLayers.begin(), settings.stampLayers.end(),
                       [](const BrushStampLayerSettings& layer) { return layer.enabled; });
}

// For strokes whose line type nobody knows any more.
std::shared_ptr<Material> FallbackMaterial(const std::string& sortingLayer) {
    std::shared_ptr<Material> material;
    if (sortingLayer == "Sketch" || sortingLayer == "Contour" || sortingLayer == "Fill") {
        material = Material::Load("Materials/" + sortingLayer);
    } else if (sortingLayer == "NeonLine") {
        material = Material::Load("Materials/NeonGlow");
    }
    // A layer without a material of its own, and a material that fails to load, both end here, so
    // callers get one in either case. CreateLineRenderer relies on this for its lines too,
    // whatever their type.
    return material ? material : Material::Make(Shader::Ink);
}

void ShineIfNeon(Renderer& renderer, Color color) {
    // The renderer's sorting layer decides, so it has to be set before this is called.
    const bool neon = renderer.SortingLayer() == "NeonLine";
    MeshStrokeAppearanceApplier::SetColor(renderer, color, neon);
    if (neon) renderer.GetNode().SetRenderLayer(kNeonLayer);
}

}  // namespace

// --- what a stroke was ----------------------------------------------------------------------------------------------

bool ReplayLineFactory::IsPlausible(const LineDataForSave& saved) {
    const auto isNear = [](Vec3 p) {
        return IsFinite(p) && std::max({std::abs(p.x), std::abs(p.y), std::abs(p.z)}) <= kFarthest;
    };
    const Color& c = saved.LineColor;
    // An empty stroke passes, and so does one with exactly kMostPoints. Width and colour are
    // packed into a vector to go through the same test: a NaN or an infinity in one channel leaves
    // its sum non-finite, so two sums cover four channels.
    return saved.Points.size() <= kMostPoints && std::all_of(saved.Points.begin(), saved.Points.end(), isNear) &&
           isNear({saved.LineWidth, c.r + c.g, c.b + c.a});
}

LineDrawnType ReplayLineFactory::ResolveSavedLineType(const LineDataForSave& saved) {
    const LineDrawnType type = saved.LineType;
    const bool isKnown = LineDrawnTypeUtility::IsStamp(type) || LineDrawnTypeUtility::IsRibbon(type) ||
                         LineDrawnTypeUtility::IsPixel(type);
    // The raw layer name is used on purpose. NormalizeSortingLayer calls this method when the name
    // is blank, so asking it here would recurse without end for an unknown type.
    return isKnown ? type : RealtimeBrushNetworkUtility::ResolveFromSortingLayer(saved.SortingLayerName);
}

std::string ReplayLineFactory::NormalizeSortingLayer(const LineDataForSave& saved) {
    if (!IsBlank(saved.SortingLayerName)) return saved.SortingLayerName;
    return HintRenderLayerUtility::GetLegacySortingLayerName(ResolveSavedLineType(saved));
}

float ReplayLineFactory::GetBrushWidthFromSavedWidth(const LineDataForSave& saved) {
    // Turns the drawn width back into the brush width that the settings work with. The lower bound
    // keeps a saved width of 0 from giving a brush of no width.
    return std::max(saved.LineWidth / kInkWidthMul, 0.001f);
}

std::shared_ptr<LineRuntimeSettings> ReplayLineFactory::CreateReplayRuntimeSettings(
    const LineDataForSave& saved) const {
    if (!_lineTypeSettingsService) return nullptr;
    std::shared_ptr<LineRuntimeSettings> settings = _lineTypeSettingsService->CreateRuntime(
        ResolveSavedLineType(saved), saved.LineColor, GetBrushWidthFromSavedWidth(saved), saved.AnimationType);
    // Set after CreateRuntime, so that the layer of the saved stroke wins over whatever the
    // service has put there.
    settings->sortingLayerName = NormalizeSortingLayer(saved);
    return settings;
}

// --- the line -------------------------------------------------------------------------------------------------------

bool ReplayLineFactory::ShouldUseMeshRenderer(const LineDataForSave& saved, ReplayRendererType requestedType) const {
    // For stamps the requested type isn't looked at: they get a mesh, or a plain line when the
    // factory is told to force ribbons. The request counts for the other types.
    if (LineDrawnTypeUtility::IsStamp(saved.LineType)) return !_forceStampBrushesToRibbon;
    return requestedType == ReplayRendererType::LineMeshRenderer;
}

std::unique_ptr<IReplayLineRenderer> ReplayLineFactory::CreateEmpty(const LineDataForSave& saved,
                                                                    ReplayRendererType type, Node* parent) const {
    // Checked before a node is created, so a refused stroke leaves nothing behind in the scene.
    // Callers have to expect null.
    if (saved.Kind == SavedLineKind::Tile || !IsPlausible(saved)) return nullptr;
    return ShouldUseMeshRenderer(saved, type) ? CreateMesh(saved, parent) : CreateLineRenderer(saved, parent);
}

std::unique_ptr<IReplayLineRenderer> ReplayLineFactory::CreateMesh(const LineDataForSave& saved, Node* parent) const {
    Node& node = Node::Create("RestoredLineMeshRenderer", parent);
    MeshStroke& stroke = node.Add<MeshStroke>();
    LineMeshRenderer& line = node.Add<LineMeshRenderer>();
    line.autoRebuild = false;

    const std::shared_ptr<LineRuntimeSettings> settings = CreateReplayRuntimeSettings(saved);
    // Both a missing service and a brush with nothing to draw lead to the fallback, so the stroke
    // still shows up, if only as a ribbon in its saved colour.
    if (settings && IsRuntimeSettingsRenderable(*settings)) {
        line.ApplySettings(*settings, saved.SortingOrder);
        MeshStrokeAppearanceApplier::Apply(&stroke, *settings, saved.SortingOrder);
    } else {
        const std::string layer = NormalizeSortingLayer(saved);
        LogWarning(
            fmt::format("[ReplayLineFactory] Runtime brush material invalid. SavedType={}, ResolvedType={}, "
                        "Layer={}. Fallback to ribbon.",
                        ToString(saved.LineType), ToString(ResolveSavedLineType(saved)), layer));
        line.ApplyFallbackRibbon(FallbackMaterial(layer), saved.LineColor, GetBrushWidthFromSavedWidth(saved), layer,
                                 saved.SortingOrder);
        ShineIfNeon(*stroke.Renderer(), saved.LineColor);
    }
    // The adapter is told the resolved type, not the saved one, which may be unknown.
    return std::make_unique<LineMeshRendererReplayAdapter>(line, ResolveSavedLineType(saved));
}

std::unique_ptr<IReplayLineRenderer> ReplayLineFactory::CreateLineRenderer(const LineDataForSave& saved,
                                                                           Node* parent) const {
    LineRenderer& line = Node::Create("RestoredLineRenderer", parent).Add<LineRenderer>();
    line.SetColor(saved.LineColor, saved.LineColor);
    line.SetWidth(saved.LineWidth, saved.LineWidth);
    // The layer goes in first, because the material, the texture mode and the neon look below are
    // all chosen by reading it back from the line.
    line.SetSortingLayer(NormalizeSortingLayer(saved));
    line.SetSortingOrder(saved.SortingOrder);
    line.SetMaterial(FallbackMaterial(line.SortingLayer()));
    if (line.SortingLayer() == "Sketch") line.SetTextureMode(LineRenderer::TextureMode::Tile);
    ShineIfNeon(line, saved.LineColor);
    return std::make_unique<LineRendererReplayAdapter>(line);
}

void ReplayLineAnimationBinder::Attach(LineAnimationType animationType, const IReplayLineRenderer& line) {
    LineRuntimeSettings settings;
    settings.animationType = animationType;
    // A line that has no mesh renderer is left as it is. The settings carry nothing but the
    // animation type; the rest stays at its defaults.
    if (LineMeshRenderer* renderer = line.TryGetLineMeshRenderer()) {
        MeshLineAnimatorFactory::Attach(renderer->Stroke(), settings);
    }
}

}  // namespace quenrel
