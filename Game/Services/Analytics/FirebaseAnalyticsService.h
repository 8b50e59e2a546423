// Gives each thing that happens its event's name and parameters, and thins out the noisy ones. Whatever happens
// before Initialize, or while the player is away, is dropped.
#pragma once

#include "Engine/Services/AnalyticsSink.h"
#include "Game/Services/Outreach/IAnalyticService.h"

namespace quenrel {

class IAppLifecycleState;

class FirebaseAnalyticsService : public IAnalyticService {
public:
    // Those beyond it are dropped in the order given, so the important ones belong first.
    static constexpr size_t MaxParamsPerEvent = 20;
    static constexpr size_t MaxStringLen = 96;  // in 16-bit units
    // An undo that follows the last counted one sooner than this is not counted at all.
    static constexpr double MinIntervalUndoSec = 3;
    // Measured from the last undo event sent. Being longer than the interval above, it can hold
    // back an undo that was counted.
    static constexpr double UndoAggFlushSec = 4;
    static constexpr double MinIntervalStepCompletedSec = 5;

    // Owns neither of the two, so both must outlive the service.
    FirebaseAnalyticsService(IAnalyticsSink* sink, IAppLifecycleState* lifecycle)
        : _sink(sink), _lifecycle(lifecycle) {}

    bool IsInitialized() const { return _isInitialized; }
    void Initialize() override;
    // Has no effect until the service is ready, so it must be called after Initialize and while
    // the player is there.
    void SetConsent(bool adPersonalized) override;  // once a run

    void LogDrawingStarted(const std::string& drawingId) override;
    void LogStepCompleted(const std::string& drawingId, int stepNumber) override;
    void LogDrawingCompleted(const std::string& drawingId, double seconds, float accuracy) override;
    void ClickToUnlockGroup(const std::string& groupId) override;
    void ClickToLockGroup(const std::string& groupId) override;
    // May send nothing, or one event that stands for several undos; undo_count tells how many.
    void LogUndo(const std::string& drawingId, int stepNumber) override;
    void LogSavedDrawingDisplay(const DrawingMetadata* metadata) override;
    void DadiZazeComplete(bool isWin) override;
    void LogMultiplayerDrawingStarted(const std::string& drawingId) override;
    void LogUploadPlayerDrawing(const std::string& drawingId) override;
    void LogMultiplayerDrawingCompleted(const std::string& drawingId, double seconds, float accuracy) override;
    void LogMultiplayerUndo(const std::string& drawingId, int stepNumber) override;
    void LogMultiplayerStepCompleted(const std::string& drawingId, int stepNumber) override;
    void SubmitDrawingReport(const std::string& drawingId) override;
    void TryBeginCountdown(const std::string& drawingId) override;
    void RealTimeGameStarted(const std::string& drawingId) override;
    void RealTimeGameFinished(const std::string& drawingId) override;
    void DadiZazeStarted(const std::string& levelId) override;
    // Sends the age group and whether it is an adult.
    void ProfileAgeUpdated(int age) override;

private:
    bool IsFirebaseReady() const;
    // The one way to the sink for events; a new event that goes around it would miss the checks
    // and the cleaning.
    void LogEventSafe(const std::string& name, std::vector<AnalyticsParam> parameters);

    IAnalyticsSink* _sink;
    IAppLifecycleState* _lifecycle;
    bool _isInitialized = false, _isConsentSet = false;
    // In seconds of the unscaled clock. Undos need two stamps, as one can be counted without being
    // sent.
    double _lastUndoLogTime = 0, _lastUndoAggFlushTime = 0, _lastStepCompletedTime = 0;
    // Undos counted since the last undo event; sending takes the count and sets it back to 0.
    int _undoAggCount = 0;
};

}  // namespace quenrel
