/*
 * Keeps the easel and its builder apart from how routers, drawers, sessions and displays are made.
 * The builder gets its router and its container for strokes here, and Easel::Release gives the
 * session back.
 */
#pragma once

#include <string>

#include "Engine/Async/Cancel.h"
#include "Engine/Base/Ref.h"
#include "Game/DrawingLibrary/Packs/DrawingContentRef.h"

namespace quenrel {

// Declarations are enough for the pointers below, so users of the factory don't pull in every
// drawer.
class DrawnStepsContainer;
class GuidedDrawingSession;
class InputRouter;
class LineMeshDrawer;
class PixelLineDrawer;
class RealtimeLineMeshDrawer;
class RemoteDrawingDisplay;
class RemoteLineVisualizer;

// Makes what a drawing screen is put together from.
class IDrawingFactory {
public:
    virtual ~IDrawingFactory() = default;
    virtual InputRouter* CreateInputRouter() = 0;
    virtual LineMeshDrawer* CreateMeshLineDrawer() = 0;
    virtual PixelLineDrawer* CreatePixelLineDrawer() = 0;
    // The reference to the content is taken by value, so the task doesn't depend on the caller's
    // own copy while it runs.
    virtual Task<Ref<GuidedDrawingSession>> CreateGuidedDrawingSessionAsync(DrawingContentRef contentRef,
                                                                            CancelToken ct) = 0;
    virtual GuidedDrawingSession* CreateMultiplayerGuidedDrawingSession(const std::string& drawingId,
                                                                        int partIndex) = 0;
    // Has to accept null: Easel::Release passes on whatever it holds, also when no session was set
    // yet.
    virtual void ReleaseGuidedDrawingSession(GuidedDrawingSession* session) = 0;
    virtual DrawnStepsContainer* CreateDrawnStepsContainer(const std::string& name) = 0;
    virtual RealtimeLineMeshDrawer* CreateRealtimeLineMeshDrawer() = 0;
    virtual RemoteDrawingDisplay* CreateRemoteDrawingDisplay() = 0;
    virtual RemoteLineVisualizer* CreateRemoteLineVisualizer() = 0;
};

}  // namespace quenrel
