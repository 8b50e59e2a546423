#pragma once

#include <string>

#include "Engine/Async/Task.h"

namespace quenrel {

class IAppNotificationService;
class IDrawingSaveService;
class ILineTypeSettingsService;
struct RealtimeMultiplayerDrawingResult;

// Puts the picture of a live match into the sketchbook: the player's part, and all that is seen of the others'. Both
// ways take along what they need at once, and go on when the match and its scene are gone.
class RealtimeMatchSaver {
public:
    RealtimeMatchSaver(IDrawingSaveService* drawingSaveService, IAppNotificationService* appNotificationService,
                       ILineTypeSettingsService* lineTypeSettingsService)
        : _drawingSaveService(drawingSaveService),
          _appNotificationService(appNotificationService),
          _lineTypeSettingsService(lineTypeSettingsService) {}

    // All saves of a match have one `id`, so that each takes the place of the last; that one stays if it fails.
    Task<bool> SaveQuietlyAsync(const RealtimeMultiplayerDrawingResult& result, std::string id);
    Task<> SaveAsync(const RealtimeMultiplayerDrawingResult& result, std::string id);  // a banner tells how it went

private:
    IDrawingSaveService* _drawingSaveService;
    IAppNotificationService* _appNotificationService;
    ILineTypeSettingsService* _lineTypeSettingsService;
};

}  // namespace quenrel
