#include "Game/RealtimeMultiplayer/MatchFlow/Lines/RealtimeLineMeshDrawer.h"

#include "Engine/Base/Log.h"
#include "Engine/Base/Time.h"
#include "Game/DrawScripts/Brushes/RealtimeBrushNetworkUtility.h"
#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"
#include "Game/DrawScripts/Meshes/MeshStroke.h"
#include "Game/DrawScripts/Strokes/DrawnLine.h"
#include "Game/DrawScripts/Strokes/ReplayLineFactory.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/IRealtimeMultiplayerService.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeFinalStrokeTrafficOptimizer.h"
#include "Game/Services/Device/DevicePerformanceManager.h"

namespace quenrel {

namespace {

using Optimizer = RealtimeFinalStrokeTrafficOptimizer;

constexpr size_t kBatch = 4;            // points
constexpr double kBatchSeconds = 0.02;  // that a point waits at most for others
// How far a stroke's record is off its way: units in the usual view. The others round it off again.
constexpr float kUsuallyOff = 0.0125f, kFarthestOff = 0.02f;
constexpr float kSmallestStep = 0.0025f, kWidestStampStep = 0.12f;

}  // namespace

// What a stroke may cost. Weak devices get less of it for stamps, and least for the brushes with the most of them.
struct RealtimeLineMeshDrawer::Budget {
    float delay;       // seconds between two builds of a whole stroke
    int everyNPoints;  // added to the device's own
    int maxSubdiv;
    float stepMul;
    int splitLength;  // points after which the stroke is cut
};

const RealtimeLineMeshDrawer::Budget& RealtimeLineMeshDrawer::CurrentBudget() const {
    static constexpr Budget kRibbon{0, 0, 16, 1, 3000};  // the others' pages take no endless stroke
    static constexpr Budget kStamps[] = {
        {0.045f, 2, 6, 1.25f, 420}, {0.032f, 1, 8, 1.15f, 640}, {0.022f, 0, 10, 1, 900}, {0.016f, 0, 12, 1, 1100}};
    static constexpr Budget kHeavyStamps[] = {
        {0.055f, 4, 5, 1.6f, 320}, {0.04f, 3, 6, 1.35f, 480}, {0.028f, 1, 8, 1.15f, 700}, {0.02f, 0, 10, 1, 900}};
    const LineRuntimeSettings& settings = _life.StrokeSettings();
    if (settings.meshMode != StrokeMeshMode::Stamp) return kRibbon;
    const auto level = static_cast<size_t>(DevicePerformanceManager::ActiveLevel());
    return (LineDrawnTypeUtility::IsHeavyStampLineType(settings.lineType) ? kHeavyStamps : kStamps)[level];
}

// --- life --------------------------------------------------------------------------------------------------------

void RealtimeLineMeshDrawer::Initialize(InputRouter* input, Camera* camera,
                                        IRealtimeMultiplayerService* realtimeService) {
    if (!camera) camera = Camera::Main();
    if (!_life.MayInitialize(input, camera, "Need orthographic camera.")) return;
    if (!realtimeService) return LogError("RealtimeLineMeshDrawer: realtime service was not provided.");
    Bind(*input, *camera);
    _net = realtimeService;
}

void RealtimeLineMeshDrawer::Shutdown() {
    MeshDrawer::Shutdown();
    _net = nullptr;
}

// --- the pointer -------------------------------------------------------------------------------------------------

void RealtimeLineMeshDrawer::OnDown(Vec2 p) {
    Interrupt();
    BeginStroke(p);
    _beginSent = false;
    AddPoint(p);
}

void RealtimeLineMeshDrawer::OnMove(Vec2 p) {
    if (_pacing.IsFarEnough(p, _stroke.Control().back())) {
        AddPoint(p);
    } else if (_stroke.MoveTip(p)) {
        ShowStroke();
    }
}

void RealtimeLineMeshDrawer::OnUp(Vec2 p) {
    // The end is always a visible step farther, so that the others get a line of a tap too.
    if (const Vec2 last = _stroke.Control().back(); !_pacing.IsFarEnough(p, last)) {
        const Vec2 way = Distance(p, last) > 1e-4f ? (p - last).Normalized() : Vec2{1, 0};
        p = last + way * std::max(_pacing.MinDistance(), _pacing.Pixel() * 0.75f);
    }
    AddPoint(p);
    FinishPart();
}

// The others have seen the stroke, so it ends where it is. Of one that has hardly begun nobody has heard.
void RealtimeLineMeshDrawer::OnInterrupted() {
    if (!_stroke.IsUnderWay()) return;
    if (_beginSent) return FinishPart();
    _stroke.Abandon();
    _xs.clear();
    _ys.clear();
}

// --- the stroke --------------------------------------------------------------------------------------------------

void RealtimeLineMeshDrawer::AddPoint(Vec2 point) {
    _stroke.Add(point);
    _pacing.Follow(point);
    ShowStroke();
    TellPoint(point);
    if (_drawing && IsFull()) GoOnInNewPart();
}

// The room keeps only so many points of a stroke, and of a scribble it needs every turn. With finer records, circles
// and shaky lines would be cut sooner than in drawing alone.
bool RealtimeLineMeshDrawer::IsFull() const {
    constexpr size_t kPointsBetweenLooks = 16, kMostToldBetweenLooks = 40;
    if (static_cast<int>(_stroke.Length()) >= CurrentBudget().splitLength) return true;
    return _stroke.Control().size() % kPointsBetweenLooks == 0 &&
           PointsToTell(kFarthestOff).size() + kMostToldBetweenLooks > Optimizer::kMostPoints;
}

StrokeCenterLine::Steps RealtimeLineMeshDrawer::LineSteps() const {
    const Budget& budget = CurrentBudget();
    const bool isStamp = _life.StrokeSettings().meshMode == StrokeMeshMode::Stamp;
    float step = std::max(_pacing.Step(), kSmallestStep) * budget.stepMul;
    if (isStamp) step = std::min(step, kWidestStampStep);
    const bool isHeavy = LineDrawnTypeUtility::IsHeavyStampLineType(_life.StrokeSettings().lineType);
    const float closeness = !isStamp ? 0.75f : isHeavy ? 0.9f : 0.82f;
    return {
        .curveStep = step,
        .maxSubdiv = std::min(DevicePerformanceManager::MaxSubdiv(), budget.maxSubdiv),
        .minSampleDistance = std::max({step * closeness, _pacing.Pixel() * (2.4f - 0.7f * _pacing.Speed01()), 5e-4f})};
}

void RealtimeLineMeshDrawer::ShowStroke() {
    const Budget& budget = CurrentBudget();
    _stroke.Show(LineSteps(),
                 {DevicePerformanceManager::UpdateEveryNPoints() + budget.everyNPoints,
                  std::max(DevicePerformanceManager::MaxUpdateDelay(), budget.delay)},
                 _pacing.Pixel());
}

void RealtimeLineMeshDrawer::FinishPart() {
    SendPoints();
    _net->SendEndLine();
    const auto line = _stroke.Finish(LineSteps(), _life.StrokeSettings(), _pacing.Pixel());
    // First the room: whoever takes the line may reject it, and the room would take back the stroke before it.
    if (!_net->SendFinalStroke(MakeFinalStroke())) MakePlain(*line);
    LineDrawn.Raise(line);
}

// As all the others see it.
void RealtimeLineMeshDrawer::MakePlain(const DrawnLine& line) {
    LineMeshRenderer& ink = *line.TryGetSceneComponent<LineMeshRenderer>();
    if (!ink.IsStampMode() && line.Color().a >= 1) return;
    const std::string layer = ink.SortingLayerName();
    const Color color = line.Color().WithAlpha(1);
    ink.ApplyFallbackRibbon(ReplayLineFactory::ApplyFallbackMaterialByLayer(layer, color, *ink.Stroke()->Renderer()),
                            color, ink.StartWidth(), layer, ink.SortingOrder());
    ink.Rebuild();
}

void RealtimeLineMeshDrawer::GoOnInNewPart() {
    const Vec2 last = _stroke.Control().back();
    if (!CutStroke()) return;
    SendBegin();
    TellPoint(last);
    SendPoints();
    ShowStroke();
}

// --- the others --------------------------------------------------------------------------------------------------

void RealtimeLineMeshDrawer::TellPoint(Vec2 point) {
    _xs.push_back(point.x);
    _ys.push_back(point.y);
    if (!_beginSent && _stroke.Control().size() > 1) SendBegin();
    if (_beginSent && (_xs.size() >= kBatch || Time::Now() - _lastSent >= kBatchSeconds)) SendPoints();
}

// A pen that rests sends no further point for the last ones to leave with.
void RealtimeLineMeshDrawer::OnLateUpdate() {
    MeshDrawer::OnLateUpdate();
    if (_drawing && _beginSent && Time::Now() - _lastSent >= kBatchSeconds) SendPoints();
}

void RealtimeLineMeshDrawer::SendBegin() {
    const LineRuntimeSettings& s = _life.StrokeSettings();
    _net->SendBeginLine(_stroke.Control().front(), s.lineWidth, s.lineColor,
                        s.sortingLayerName.empty() ? "Default" : s.sortingLayerName, _sortingOrder, _stepIndex,
                        s.lineType);
    _beginSent = true;
}

void RealtimeLineMeshDrawer::SendPoints() {
    if (_xs.empty()) return;
    _net->SendAppendLine(_xs, _ys);
    _xs.clear();
    _ys.clear();
    _lastSent = Time::Now();
}

std::vector<Vec2> RealtimeLineMeshDrawer::PointsToTell(float tolerance) const {
    return Optimizer::DropStraightStretches(_stroke.Points(), tolerance * std::min(_pacing.Zoom(), 1.0f));
}

FinalStrokeData RealtimeLineMeshDrawer::MakeFinalStroke() const {
    float tolerance = kUsuallyOff;
    std::vector<Vec2> points = PointsToTell(tolerance);
    while (points.size() > Optimizer::kMostPoints) points = PointsToTell(tolerance *= 1.2f);
    const LineRuntimeSettings& s = _life.StrokeSettings();
    FinalStrokeData stroke{.stepIndex = _stepIndex,
                           .lineWidth = s.lineWidth,
                           .r = s.lineColor.r,
                           .g = s.lineColor.g,
                           .b = s.lineColor.b,
                           .a = s.lineColor.a,
                           .sortingLayer = s.sortingLayerName.empty() ? "Default" : s.sortingLayerName,
                           .sortingOrder = _sortingOrder,
                           .lineType = RealtimeBrushNetworkUtility::ToNetworkLineType(s.lineType)};
    for (const Vec2 point : points) {
        stroke.xs.push_back(point.x);
        stroke.ys.push_back(point.y);
    }
    return stroke;
}

}  // namespace quenrel
