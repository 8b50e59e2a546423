// Makes lines in the scene that look like recorded strokes: from saved drawings, from other players, from one's own
// past.
//
//   line = factory.CreateEmpty(saved, ReplayRendererType::LineMeshRenderer, parent);
//   line->BeginBatch();  ...  line->SetPositions(points);  line->EndBatch();
//   ReplayLineAnimationBinder::Attach(saved.AnimationType, *line);
#pragma once

#include <memory>

#include "Engine/Scene/Node.h"
#include "Game/DrawScripts/Brushes/LineRuntimeSettings.h"
#include "Game/DrawScripts/Strokes/IReplayLineRenderer.h"
#include "Game/DrawScripts/Strokes/LineDataForSave.h"

namespace quenrel {

class ILineTypeSettingsService;

// Which kind of line the caller would like. Stamp brushes know better.
enum class ReplayRendererType { LineRenderer = 0, LineMeshRenderer = 1 };

class ReplayLineFactory {
public:
    ReplayLineFactory(ILineTypeSettingsService* lineTypeSettingsService, bool forceStampBrushesToRibbon)
        : _lineTypeSettingsService(lineTypeSettingsService), _forceStampBrushesToRibbon(forceStampBrushesToRibbon) {}

    // A line without points at the parent's own place. None for pixel strokes, which are painted into tile maps, and
    // for strokes that make no sense.
    std::unique_ptr<IReplayLineRenderer> CreateEmpty(const LineDataForSave& saved, ReplayRendererType type,
                                                     Node* parent) const;
    bool ShouldUseMeshRenderer(const LineDataForSave& saved, ReplayRendererType requestedType) const;
    std::shared_ptr<LineRuntimeSettings> CreateReplayRuntimeSettings(const LineDataForSave& saved) const;

    // Old drawings know only the sorting layer.
    static LineDrawnType ResolveSavedLineType(const LineDataForSave& saved);
    static std::string NormalizeSortingLayer(const LineDataForSave& saved);
    static float GetBrushWidthFromSavedWidth(const LineDataForSave& saved);
    // What a line looks like when all that is known of it is its layer: one of the plain line types has its own
    // material, anything else is plain ink on the layer "Default".
    static std::shared_ptr<Material> ApplyFallbackMaterialByLayer(const std::string& sortingLayer, Color lineColor,
                                                                  Renderer& renderer);
    // Strokes come from files and other players: finite numbers, places within reach, not too many, not too long a way.
    static bool IsPlausible(const LineDataForSave& saved);

private:
    std::unique_ptr<IReplayLineRenderer> CreateMesh(const LineDataForSave& saved, Node* parent) const;
    std::unique_ptr<IReplayLineRenderer> CreateLineRenderer(const LineDataForSave& saved, Node* parent) const;

    ILineTypeSettingsService* _lineTypeSettingsService;
    bool _forceStampBrushesToRibbon;
};

struct ReplayLineAnimationBinder {
    // Lets the finished line move as the stroke did. Lines of the plain kind don't.
    static void Attach(LineAnimationType animationType, const IReplayLineRenderer& line);
};

}  // namespace quenrel
