// From the last step to the sketchbook, in two moves: a snapshot of the steps, and saving it. A match may wait between
// the two, and add what the others drew.
#pragma once

#include <memory>

#include "Engine/Async/Cancel.h"
#include "Game/DrawingLibrary/Records/DrawingData.h"
#include "Game/Infrastructure/Banners/AppNotification.h"

namespace quenrel {

class DrawnLine;
class IAppNotificationService;
class IDrawingSaveService;
class IDrawingSnapshotService;
class Step;

struct FinishedDrawing {
    std::string Title;
    std::optional<DrawingData> Snapshot;            // none when it could not be taken
    std::vector<std::shared_ptr<DrawnLine>> Lines;  // in the scene: the sketchbook's picture is taken of them
    double Seconds = 0;
    float Accuracy = 0;  // 0..1
};

// Both moves end cancelled with their token. Whatever else goes wrong is logged.
class FinishedDrawingService {
public:
    FinishedDrawingService(IDrawingSnapshotService* drawingSnapshotService, IDrawingSaveService* drawingSaveService,
                           IAppNotificationService* appNotificationService)
        : _drawingSnapshotService(drawingSnapshotService),
          _drawingSaveService(drawingSaveService),
          _appNotificationService(appNotificationService) {}

    Task<std::optional<DrawingData>> TakeSnapshotAsync(std::vector<Step*> steps,
                                                       std::optional<FinalDrawingAnimationPlan> plan, bool neon,
                                                       TouchType touchType, CancelToken ct);
    // Whether it is in the sketchbook now. The banner tells of a drawing that is lost; an empty one is no loss.
    Task<bool> SaveAsync(FinishedDrawing drawing, AppNotification failureBanner, CancelToken ct);

private:
    IDrawingSnapshotService* _drawingSnapshotService;
    IDrawingSaveService* _drawingSaveService;
    IAppNotificationService* _appNotificationService;
};

}  // namespace quenrel
