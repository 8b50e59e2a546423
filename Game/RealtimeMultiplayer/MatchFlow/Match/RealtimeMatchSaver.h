#pragma once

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

    // The id under which the sketchbook has this match; empty when it has nothing of it. It never fails.
    using Entry = Task<std::string>;

    // Without a word, before a wait of unknown length: the game may be closed meanwhile.
    Entry SaveDraftAsync(const RealtimeMultiplayerDrawingResult& result);
    // In place of the earlier entry, which stays if this one can't be made. A banner tells how it went.
    Entry SaveAsync(const RealtimeMultiplayerDrawingResult& result, Entry earlier);

private:
    std::string NewestId() const;

    FinishedDrawingService* _finishedDrawingService;
    IDrawingSaveService* _drawingSaveService;
    IAppNotificationService* _appNotificationService;
    ILineTypeSettingsService* _lineTypeSettingsService;
};

}  // namespace quenrel
