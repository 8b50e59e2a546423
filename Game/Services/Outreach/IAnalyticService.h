/*
 * The events that the game reports about drawings, multiplayer games, groups and the player's
 * choices. Each call returns nothing, so a caller cannot learn whether an event was recorded. Solo
 * and multiplayer drawings have separate calls, and the caller must choose the right one.
 */
#pragma once

#include <string>

namespace quenrel {

// Declared only, since a pointer is all that is needed here; code that reads its fields must
// include the definition.
struct DrawingMetadata;

// Counts what is used, never who uses it.
class IAnalyticService {
public:
    virtual ~IAnalyticService() = default;
    virtual void Initialize() = 0;
    virtual void LogDrawingStarted(const std::string& drawingId) = 0;
    virtual void LogStepCompleted(const std::string& drawingId, int stepNumber) = 0;
    virtual void LogDrawingCompleted(const std::string& drawingId, double seconds, float accuracy) = 0;
    virtual void ClickToUnlockGroup(const std::string& groupId) = 0;
    virtual void ClickToLockGroup(const std::string& groupId) = 0;
    virtual void LogUndo(const std::string& drawingId, int stepNumber) = 0;
    virtual void LogSavedDrawingDisplay(const DrawingMetadata* metadata) = 0;
    // Carries no level id, unlike DadiZazeStarted, so an end can be matched to its start only by
    // the order of the calls.
    virtual void DadiZazeComplete(bool isWin) = 0;
    virtual void LogMultiplayerDrawingStarted(const std::string& drawingId) = 0;
    virtual void LogUploadPlayerDrawing(const std::string& drawingId) = 0;
    // Takes the same values as LogDrawingCompleted; only the choice of method tells the two kinds
    // of game apart.
    virtual void LogMultiplayerDrawingCompleted(const std::string& drawingId, double seconds, float accuracy) = 0;
    virtual void LogMultiplayerUndo(const std::string& drawingId, int stepNumber) = 0;
    virtual void LogMultiplayerStepCompleted(const std::string& drawingId, int stepNumber) = 0;
    virtual void SetConsent(bool adPersonalized) = 0;
    virtual void SubmitDrawingReport(const std::string& drawingId) = 0;
    virtual void TryBeginCountdown(const std::string& drawingId) = 0;
    virtual void RealTimeGameStarted(const std::string& drawingId) = 0;
    virtual void RealTimeGameFinished(const std::string& drawingId) = 0;
    virtual void DadiZazeStarted(const std::string& levelId) = 0;
    virtual void ProfileAgeUpdated(int age) = 0;
};

}  // namespace quenrel
