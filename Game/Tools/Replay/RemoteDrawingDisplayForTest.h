// Replays an upload for a reviewer, much faster than it was drawn: a millisecond a recorded point, and no pauses.
// What the game took off the player's page is begun slowly, held, and dissolves; scrubbing shows it whole.
#pragma once

#include "Engine/Base/Event.h"
#include "Game/Multiplayer/Storage/RemoteDrawingData.h"
#include "Game/Tools/Replay/TestReplayLineFactory.h"

namespace quenrel {

struct TestReplaySettings {
    float speedMultiplier = 1;
    TestReplayRendererType rendererType = TestReplayRendererType::LineMeshRenderer;
    float moderationSlowdown = 3;
    float moderationDeleteAt = 0.35f;  // the share of a removed stroke that is drawn before it goes
};

class RemoteDrawingDisplayForTest : public Component {
public:
    using Record = std::shared_ptr<const RemoteDrawingData>;

    TestReplaySettings settings;

    Event<> Started;
    Event<float> OnProgressChanged;  // 0..1
    Event<const Record&> OnDrawingComplete;

    void Construct(ILineTypeSettingsService* lineTypeSettingsService);
    void OnDestroyed() override { StopDisplay(); }

    void StartDisplay(Record drawingData);
    void StopDisplay();                             // and the lines are gone
    void SetProgress(float t, bool pausePlayback);  // the picture up to there, at once
    void SetSpeedMultiplier(float multiplier);

    float Progress() const;
    bool IsCompleted() const { return _isCompleted; }
    const Record& DrawingData() const { return _drawingData; }

    static std::vector<Vec3> GetReplayPoints(const LineDataForSave& saved);

private:
    // Only the drawable ones.
    struct Stroke {
        std::shared_ptr<const LineDataForSave> saved;
        std::vector<Vec3> points;
        bool isRemoved;
        int playedPoints;  // fewer than all for a removed one
    };
    using Line = std::shared_ptr<ITestReplayLine>;

    void Prepare();
    Routine DisplayLinesAsync(std::vector<Stroke> strokes);
    Routine DrawLine(ITestReplayLine& line, const Stroke& stroke);
    float SecondsFor(const Stroke& stroke) const;
    void RebuildVisualToPoint(int target);
    Line CreateLine(const LineDataForSave& saved);
    void DestroyLines();

    ILineTypeSettingsService* _lineTypeSettingsService = nullptr;
    TestReplayLineFactory _lineFactory;
    Record _drawingData;
    std::vector<Stroke> _strokes;
    std::vector<Line> _lines;
    int _playbackTotalPoints = 0, _scrubTotalPoints = 0, _drawnPoints = 0;
    bool _isActive = false, _isCompleted = false;
};

}  // namespace quenrel
