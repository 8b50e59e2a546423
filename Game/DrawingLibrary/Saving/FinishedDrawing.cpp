/*
 * Takes a finished drawing to the save service in two moves: one builds the snapshot and adds the
 * plan, neon and touch type to it, the other saves it. Errors in either are logged and become
 * nullopt or false, while a cancellation goes on to the caller.
 */
#include "Game/DrawingLibrary/Saving/FinishedDrawing.h"

#include "Engine/Base/Log.h"
#include "Game/DrawingLibrary/Saving/IDrawingSaveService.h"
#include "Game/DrawingLibrary/Saving/IDrawingSnapshotService.h"
#include "Game/Infrastructure/Banners/IAppNotificationService.h"

namespace quenrel {

Task<std::optional<DrawingData>> FinishedDrawingService::TakeSnapshotAsync(
    std::vector<Step*> steps, std::optional<FinalDrawingAnimationPlan> plan, bool neon, TouchType touchType,
    CancelToken ct) {
    try {
        DrawingData data = co_await _drawingSnapshotService->BuildSnapshotAsync(std::move(steps), ct);
        // The token may be cancelled while the build is finishing, and a cancelled call must not
        // return a result.
        ct.ThrowIfCancelled();
        data.FinalAnimationPlan = std::move(plan);
        data.Neon = neon;
        data.TouchType = touchType;
        co_return data;
    } catch (const Cancelled&) {
        // Otherwise the catch-all below would log a cancellation as an error.
        throw;
    } catch (...) {
        LogException("[FinishedDrawing] Error building drawing");
    }
    co_return std::nullopt;
}

Task<bool> FinishedDrawingService::SaveAsync(FinishedDrawing drawing, AppNotification failureBanner, CancelToken ct) {
    ct.ThrowIfCancelled();
    if (drawing.Lines.empty()) {
        LogInfo("[FinishedDrawing] No lines drawn, skip save.");
        co_return false;
    }
    // An empty snapshot ends here without a banner. A missing one goes on, stays unsaved and
    // raises it.
    if (drawing.Snapshot && drawing.Snapshot->Lines.empty()) {
        LogWarning("[FinishedDrawing] Snapshot is empty, skip save.");
        co_return false;
    }
    bool isSaved = false;
    try {
        if (drawing.Snapshot) {
            // Read beforehand, since the snapshot is moved in the same call and arguments have no
            // fixed order of evaluation.
            const bool neon = drawing.Snapshot->Neon;
            isSaved = co_await _drawingSaveService->SaveDrawingAsync(
                drawing.Title, std::move(*drawing.Snapshot), drawing.Lines, SavedDuration::OfSeconds(drawing.Seconds),
                drawing.Accuracy, neon, ct);
        }
    } catch (const Cancelled&) {
        throw;
    } catch (...) {
        LogException("[FinishedDrawing] Error saving drawing");
    }
    if (!isSaved) _appNotificationService->Enqueue(std::move(failureBanner));
    co_return isSaved;
}

}  // namespace quenrel
