#pragma once

#include <string>

#include "Engine/Async/AsyncLock.h"
#include "Game/DrawingLibrary/Records/DrawingData.h"

namespace quenrel {

class IAppNotificationService;
class IDrawingSaveService;
class ILineTypeSettingsService;
class RealtimeOpponents;
struct RealtimeMultiplayerDrawingResult;

// A picture as it stands, which needs neither the match nor its scene any more.
struct LivePicture {
    std::string DrawingId;
    std::vector<OpponentDrawingData> Others;
    int Seconds = 0;
    float Accuracy = 0;  // 0..1
};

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
    // Of a match that the player will not come back to; also with a banner.
    Task<> SaveUnfinishedAsync(Task<std::optional<DrawingData>> ownPart, LivePicture picture);
    bool IsSaving() const { return _latest && !_latest.IsDone(); }

    static std::vector<OpponentDrawingData> DrawingsOf(const RealtimeOpponents& opponents);

private:
    Task<bool> WriteAsync(Task<std::optional<DrawingData>> part, LivePicture picture, std::string id);
    void TellWhether(bool isSaved);

    IDrawingSaveService* _drawingSaveService;
    IAppNotificationService* _appNotificationService;
    ILineTypeSettingsService* _lineTypeSettingsService;
    AsyncLock _order;  // a later save must not be overtaken by an earlier one
    Task<bool> _latest;
};

}  // namespace quenrel
