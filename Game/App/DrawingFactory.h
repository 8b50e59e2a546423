#pragma once

#include "Game/Infrastructure/Assets/IAssetProvider.h"
#include "Game/SoloDrawing/Easel/IDrawingFactory.h"

namespace quenrel {

// The one place that knows where the tools' templates are. A missing one throws MissingTemplate.
class DrawingFactory : public IDrawingFactory {
public:
    explicit DrawingFactory(IAssetProvider* assetProvider) : _assetProvider(assetProvider) {}

    InputRouter* CreateInputRouter() override;
    LineMeshDrawer* CreateMeshLineDrawer() override;
    PixelLineDrawer* CreatePixelLineDrawer() override;
    Task<Ref<GuidedDrawingSession>> CreateGuidedDrawingSessionAsync(DrawingContentRef contentRef,
                                                                    CancelToken ct) override;
    GuidedDrawingSession* CreateMultiplayerGuidedDrawingSession(const std::string& drawingId, int partIndex) override;
    void ReleaseGuidedDrawingSession(GuidedDrawingSession* session) override;
    DrawnStepsContainer* CreateDrawnStepsContainer(const std::string& name) override;
    RealtimeLineMeshDrawer* CreateRealtimeLineMeshDrawer() override;
    RemoteDrawingDisplay* CreateRemoteDrawingDisplay() override;
    RemoteLineVisualizer* CreateRemoteLineVisualizer() override;

private:
    template <class T>
    T* Create(const std::string& path);

    IAssetProvider* _assetProvider;
};

}  // namespace quenrel
