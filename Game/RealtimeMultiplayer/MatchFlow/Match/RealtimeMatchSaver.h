#pragma once

#include "Engine/Async/Cancel.h"

namespace quenrel {

class FinishedDrawingService;
class IAppNotificationService;
class ILineTypeSettingsService;
struct RealtimeMultiplayerDrawingResult;

// Puts the picture of a live match into the sketchbook: the player's part, and all that is seen of the others'.
class RealtimeMatchSaver {
public:
    RealtimeMatchSaver(FinishedDrawingService* finishedDrawingService, IAppNotificationService* appNotificationService,
                       ILineTypeSettingsService* lineTypeSettingsService)
        : _finishedDrawingService(finishedDrawingService),
          _appNotificationService(appNotificationService),
          _lineTypeSettingsService(lineTypeSettingsService) {}

    // Takes along all that it needs at once, and goes on when the match and its scene are gone. A banner tells how it
    // went; it never fails.
    Task<> SaveAsync(const RealtimeMultiplayerDrawingResult& result);

private:
    FinishedDrawingService* _finishedDrawingService;
    IAppNotificationService* _appNotificationService;
    ILineTypeSettingsService* _lineTypeSettingsService;
};

}  // namespace quenrel
