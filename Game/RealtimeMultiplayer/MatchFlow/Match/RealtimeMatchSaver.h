#pragma once

#include <optional>
#include <string>

#include "Engine/Async/Task.h"

namespace quenrel {

class FinishedDrawingService;
class IAppNotificationService;
class IDrawingSaveService;
class ILineTypeSettingsService;
struct RealtimeMultiplayerDrawingResult;

// Puts the picture of a live match into the sketchbook: the player's part, and all that is seen of the others'. Both
// ways take along what they need at once, and go on when the match and its scene are gone.
class RealtimeMatchSaver {
public:
    RealtimeMatchSaver(FinishedDrawingService* finishedDrawingService, IDrawingSaveService* drawingSaveService,
                       IAppNotificationService* appNotificationService,
                       ILineTypeSettingsService* lineTypeSettingsService)
        : _finishedDrawingService(finishedDrawingService),
          _drawingSaveService(drawingSaveService),
          _appNotificationService(appNotificationService),
          _lineTypeSettingsService(lineTypeSettingsService) {}

    // Without a word, before a wait of unknown length: the game may be closed meanwhile.
    void KeepDraft(const RealtimeMultiplayerDrawingResult& result) { _draft = SaveDraftAsync(result); }
    // In place of the draft, if there is one. A banner tells how it went; it never fails.
    Task<> SaveAsync(const RealtimeMultiplayerDrawingResult& result);

private:
    Task<std::string> SaveDraftAsync(const RealtimeMultiplayerDrawingResult& result);  // its id; empty: not saved

    FinishedDrawingService* _finishedDrawingService;
    IDrawingSaveService* _drawingSaveService;
    IAppNotificationService* _appNotificationService;
    ILineTypeSettingsService* _lineTypeSettingsService;
    std::optional<Task<std::string>> _draft;
};

}  // namespace quenrel
