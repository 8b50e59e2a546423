/*
 * Builds a visible mesh stroke from the numbers of a saved one. The points are rounded and
 * respaced first, then go with colour, width and layer into one record that serves both the empty
 * replay renderer and the runtime settings. What the stroke doesn't settle itself comes from the
 * step's hint, and an empty result means that no line could be made.
 */
#include "Game/GuidedDrawing/Session/RestoredLine.h"

#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"
#include "Game/DrawScripts/Strokes/DrawnLine.h"
#include "Game/DrawScripts/Strokes/FinalStrokeData.h"
#include "Game/DrawScripts/Strokes/ReplayLineFactory.h"
#include "Game/GuidedDrawing/Hints/HintSettings.h"
#include "Game/GuidedDrawing/Polylines/GeometryUtils.h"

namespace quenrel {

std::optional<LineData> RestoreLine(const FinalStrokeData& stroke, int stepIndex, const HintSettings& hint,
                                    Node* stepRoot, ILineTypeSettingsService* lineTypes) {
    const auto brush = static_cast<LineDrawnType>(stroke.lineType);
    LineDataForSave saved;
    // The shorter list decides: 5 xs and 4 ys give 4 points.
    for (size_t i = 0; i < std::min(stroke.xs.size(), stroke.ys.size()); ++i) {
        saved.Points.emplace_back(stroke.xs[i], stroke.ys[i]);
    }
    if (saved.Points.size() < 2) return {};
    // As close together as a drawer has them, or the sketchbook would round turns off beyond their tips. No drawer has
    // more: a stroke that goes far and wide is somebody's prank.
    constexpr size_t kMostPoints = 3000;
    saved.Points = GeometryUtils::AdjustPoints(GeometryUtils::RoundBends(saved.Points), 0.1f, kMostPoints);
    // A stamp keeps its own type unless it is plain; other strokes take the type of the hint.
    saved.LineType = LineDrawnTypeUtility::IsStamp(brush) && !stroke.isPlain ? brush : hint.LineType();
    // An alpha of 0.4 stays 0.4, but 0 or a plain stroke becomes fully opaque.
    saved.LineColor = {stroke.r, stroke.g, stroke.b, stroke.a > 0 && !stroke.isPlain ? stroke.a : 1};
    saved.LineWidth = std::max(stroke.lineWidth, 0.001f) * kInkWidthMul;
    saved.SortingLayerName = stroke.sortingLayer.empty() ? hint.SortingLayerName() : stroke.sortingLayer;
    saved.SortingOrder = stroke.sortingOrder;
    saved.StepIndex = stepIndex;
    saved.AnimationType = hint.AnimationType();

    ReplayLineFactory factory(lineTypes, false);
    const std::unique_ptr<IReplayLineRenderer> replay =
        factory.CreateEmpty(saved, ReplayRendererType::LineMeshRenderer, stepRoot);
    if (!replay) return {};
    replay->SetPositions(saved.Points);
    // The mesh has to hold the points before a DrawnLine is made from its renderer.
    replay->RebuildIfNeeded();
    return LineData{DrawnLine::FromLineMeshRenderer(replay->TryGetLineMeshRenderer()),
                    factory.CreateReplayRuntimeSettings(saved), stepIndex};
}

}  // namespace quenrel
