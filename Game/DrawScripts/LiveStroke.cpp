/*
 * Sets up the scene object for a stroke and later makes its record. Between the two calls the
 * caller feeds in the line, and has to rebuild the mesh itself because automatic rebuilding is
 * off.
 */
#include "Game/DrawScripts/LiveStroke.h"

#include "Engine/Base/Time.h"
#include "Engine/Scene/Node.h"
#include "Game/DrawScripts/DrawnLine.h"
#include "Game/DrawScripts/LineMeshRenderer.h"
#include "Game/DrawScripts/MeshLineAnimatorFactory.h"
#include "Game/DrawScripts/MeshStroke.h"
#include "Game/DrawScripts/MeshStrokeAppearanceApplier.h"

namespace quenrel {

LineMeshRenderer& MakeLiveStroke(Node& parent, const LineRuntimeSettings& settings, int sortingOrder) {
    auto& stroke = Node::Create("Stroke", &parent).Add<LineMeshRenderer>();
    stroke.autoRebuild = false;
    stroke.ApplySettings(settings, sortingOrder);
    MeshStrokeAppearanceApplier::Apply(stroke.Stroke(), settings, sortingOrder);
    // These two are so even that it would show if they had fewer stamps while they are drawn.
    const bool isEven =
        settings.lineType == LineDrawnType::StampSoft || settings.lineType == LineDrawnType::StampHighlighter;
    // A stamp stroke gets the live preview unless it is one of the even types; other strokes never
    // do.
    stroke.SetStampLivePreviewMode(stroke.IsStampMode() && !isEven);
    return stroke;
}

std::shared_ptr<DrawnLine> RecordStroke(LineMeshRenderer& stroke, const LineRuntimeSettings& settings,
                                        double startTime) {
    const auto line = DrawnLine::FromMeshStroke(stroke.Stroke());
    // Width and color come from the stroke, not from `settings`, which serve only the effect here.
    line->SetSnapshotFromPoints(stroke.Positions(), stroke.StartWidth() * kInkWidthMul, stroke.StartColor(),
                                stroke.WorldBounds());
    // Never negative. A stroke that began 0.25 s ago gets 250.
    line->DurationMs = std::max(RoundHalfEven((Time::UnscaledNow() - startTime) * 1000), 0);
    MeshLineAnimatorFactory::Attach(stroke.Stroke(), settings);
    return line;
}

}  // namespace quenrel
