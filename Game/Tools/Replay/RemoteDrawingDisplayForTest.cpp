#include "Game/Tools/Replay/RemoteDrawingDisplayForTest.h"

#include "Engine/Base/Time.h"
#include "Game/DrawScripts/Effects/MeshLineRemovalAnimator.h"
#include "Game/Multiplayer/Timeline/ReplayPoints.h"
#include "Game/Tools/Quality/UploadedDrawing.h"

namespace quenrel {

namespace {

constexpr float kWidestGap = 0.1f, kNarrowestGap = 0.01f;  // between a ribbon's points
constexpr float kSecondsPerPoint = 0.001f, kShortestSeconds = 0.01f, kSlowestSpeed = 0.1f;
constexpr float kSecondsBeforeRemoval = 0.5f;

// What the player undid stays.
bool IsModerationRemoval(const LineDataForSave& line) {
    return line.IsDeleted &&
           (line.DeletedBy == DeletionReason::ModerationRejected || line.DeletedBy == DeletionReason::AutoClearByError);
}

int ShareOf(int count, float share) { return static_cast<int>(Clamp01(share) * static_cast<float>(count)); }

void AttachRemovalAnimator(const ITestReplayLine& line) {
    if (line.TryGetLineMeshRenderer()) {
        line.SceneObject()->GetOrAdd<MeshLineRemovalAnimator>();
    } else if (line.IsValid()) {
        line.SceneObject()->GetOrAdd<LineRemovalAnimator>();
    }
}

}  // namespace

void RemoteDrawingDisplayForTest::Construct(ILineTypeSettingsService* lineTypeSettingsService) {
    _lineTypeSettingsService = lineTypeSettingsService;
    _lineFactory = TestReplayLineFactory(lineTypeSettingsService);
}

void RemoteDrawingDisplayForTest::SetSpeedMultiplier(float multiplier) {
    settings.speedMultiplier = std::max(multiplier, kSlowestSpeed);
}

float RemoteDrawingDisplayForTest::Progress() const {
    if (_playbackTotalPoints <= 0) return 0;
    return Clamp01(static_cast<float>(_drawnPoints) / static_cast<float>(_playbackTotalPoints));
}

// --- what there is to draw ------------------------------------------------------------------------------------------

std::vector<Vec3> RemoteDrawingDisplayForTest::GetReplayPoints(const LineDataForSave& saved) {
    std::vector<Vec3> points = saved.Points;
    if (points.size() >= 2 && !LineDrawnTypeUtility::IsStamp(saved.LineType)) {
        points = FilterByMinDistance(AdjustPoints(points, kWidestGap), kNarrowestGap);
    }
    if (points.size() == 1) points.push_back(points.front());  // a dot
    return points;
}

void RemoteDrawingDisplayForTest::Prepare() {
    _strokes.clear();
    _playbackTotalPoints = _scrubTotalPoints = _drawnPoints = 0;
    if (!_drawingData) return;
    for (const LineDataForSave& saved : _drawingData->Lines) {
        if (!IsDrawable(saved)) continue;
        std::vector<Vec3> points = GetReplayPoints(saved);
        const int all = static_cast<int>(points.size());
        const bool isRemoved = IsModerationRemoval(saved);
        const int played = isRemoved ? std::clamp(ShareOf(all, settings.moderationDeleteAt), 1, all - 1) : all;
        _strokes.push_back({{_drawingData, &saved}, std::move(points), isRemoved, played});
        _playbackTotalPoints += played;
        _scrubTotalPoints += all;
    }
}

// --- playing --------------------------------------------------------------------------------------------------------

void RemoteDrawingDisplayForTest::StartDisplay(Record drawingData) {
    if (!_lineTypeSettingsService) {
        LogWarning(
            "[RemoteDrawingDisplayForTest] LineTypeSettingsService is null. Stamp brushes cannot be shown correctly "
            "and will fallback through ReplayLineFactory.");
    }
    StopDisplay();
    _drawingData = std::move(drawingData);
    _isActive = true;
    _isCompleted = false;
    Prepare();
    Started.Raise();
    OnProgressChanged.Raise(0);
    StartRoutine(DisplayLinesAsync(_strokes));
}

void RemoteDrawingDisplayForTest::StopDisplay() {
    _isActive = false;
    StopAllRoutines();
    DestroyLines();
}

// With strokes of its own, since whoever hears of the progress may start another record.
Routine RemoteDrawingDisplayForTest::DisplayLinesAsync(std::vector<Stroke> strokes) {
    if (!_drawingData || _drawingData->Lines.empty()) LogWarning("[RemoteDrawingDisplayForTest] No lines to draw.");
    for (const Stroke& stroke : strokes) {
        if (!_isActive) co_return;
        const Line line = CreateLine(*stroke.saved);
        if (!line) continue;
        co_await DrawLine(*line, stroke);
        if (!stroke.isRemoved) continue;
        co_await Seconds{kSecondsBeforeRemoval};
        AttachRemovalAnimator(*line);
    }
    _isCompleted = true;
    OnProgressChanged.Raise(1);
    OnDrawingComplete.Raise(Record(_drawingData));
}

Routine RemoteDrawingDisplayForTest::DrawLine(ITestReplayLine& line, const Stroke& stroke) {
    line.BeginBatch();
    const float duration = SecondsFor(stroke);
    int shown = 0;
    for (float elapsed = 0; elapsed < duration;) {
        elapsed += Time::Delta();
        const int count = std::max(ShareOf(stroke.playedPoints, elapsed / duration), 1);
        if (count > shown) {
            _drawnPoints += count - shown;
            line.SetPositionCount(count);
            for (; shown < count; ++shown) line.SetPosition(shown, stroke.points[shown]);
            line.RebuildIfNeeded();
            OnProgressChanged.Raise(Progress());
        }
        co_await NextFrame{};
    }
    line.EndBatch();
}

float RemoteDrawingDisplayForTest::SecondsFor(const Stroke& stroke) const {
    float seconds = kSecondsPerPoint * static_cast<float>(stroke.saved->Points.size()) /
                    std::max(settings.speedMultiplier, kSlowestSpeed);
    if (stroke.isRemoved) seconds *= settings.moderationDeleteAt * std::max(settings.moderationSlowdown, 1.0f);
    return std::max(seconds, kShortestSeconds);
}

// --- scrubbing ------------------------------------------------------------------------------------------------------

void RemoteDrawingDisplayForTest::SetProgress(float t, bool pausePlayback) {
    if (!_drawingData) return;
    t = Clamp01(t);
    if (pausePlayback) StopAllRoutines();
    const int target = RoundHalfEven(t * static_cast<float>(_scrubTotalPoints));
    DestroyLines();
    _isActive = true;
    _isCompleted = _scrubTotalPoints > 0 && target >= _scrubTotalPoints;
    RebuildVisualToPoint(target);
    _drawnPoints = RoundHalfEven(t * static_cast<float>(_playbackTotalPoints));
    OnProgressChanged.Raise(t);
    if (_isCompleted) OnDrawingComplete.Raise(Record(_drawingData));
}

void RemoteDrawingDisplayForTest::RebuildVisualToPoint(int target) {
    for (const Stroke& stroke : _strokes) {
        if (target <= 0) return;
        const int take = std::min(static_cast<int>(stroke.points.size()), target);
        target -= take;
        if (const Line line = CreateLine(*stroke.saved)) {
            line->SetPositions(std::span(stroke.points).first(take));
            line->RebuildIfNeeded();
        }
    }
}

RemoteDrawingDisplayForTest::Line RemoteDrawingDisplayForTest::CreateLine(const LineDataForSave& saved) {
    Line line = _lineFactory.CreateEmptyLine(saved, settings.rendererType, &GetNode());
    if (line) _lines.push_back(line);
    return line;
}

void RemoteDrawingDisplayForTest::DestroyLines() {
    for (const Line& line : std::exchange(_lines, {})) {
        if (Node* node = line->SceneObject()) node->Destroy();
    }
}

}  // namespace quenrel
