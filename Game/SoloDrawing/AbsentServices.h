// Stand-ins for what is not built yet: they answer as if there were nothing, at once and without a word.
#pragma once

#include "Game/SoloDrawing/IDrawingFactory.h"
#include "Game/SoloDrawing/IFinalDrawingAnimation.h"
#include "Game/SoloDrawing/IImageGenerator.h"

namespace quenrel {

class AbsentDrawingFactory : public IDrawingFactory {
public:
    InputRouter* CreateInputRouter() override { return nullptr; }
    LineMeshDrawer* CreateMeshLineDrawer() override { return nullptr; }
    PixelLineDrawer* CreatePixelLineDrawer() override { return nullptr; }
    Task<Ref<GuidedDrawingSession>> CreateGuidedDrawingSessionAsync(DrawingContentRef, CancelToken) override {
        return FromResult(Ref<GuidedDrawingSession>());
    }
    GuidedDrawingSession* CreateMultiplayerGuidedDrawingSession(const std::string&, int) override { return nullptr; }
    void ReleaseGuidedDrawingSession(GuidedDrawingSession*) override {}
    DrawnStepsContainer* CreateDrawnStepsContainer(const std::string&) override { return nullptr; }
    RemoteDrawingDisplay* CreateRemoteDrawingDisplay() override { return nullptr; }
    RealtimeLineMeshDrawer* CreateRealtimeLineMeshDrawer() override { return nullptr; }
    RemoteLineVisualizer* CreateRemoteLineVisualizer() override { return nullptr; }
};

class AbsentImageGenerator : public IImageGenerator {
public:
    Task<std::string> GenerateImageForShareAsync(std::vector<std::shared_ptr<DrawnLine>>, bool, CancelToken) override {
        return FromResult(std::string());
    }
    Task<std::shared_ptr<Texture>> GeneratePreviewAsync(std::vector<std::shared_ptr<DrawnLine>>, bool,
                                                        CancelToken) override {
        return FromResult(std::shared_ptr<Texture>());
    }
    void Initialize(IPathProvider*) override {}
};

class AbsentFinalDrawingAnimationPlanResolver : public IFinalDrawingAnimationPlanResolver {
public:
    std::optional<FinalDrawingAnimationPlan> Resolve(GuidedDrawingSession*) override { return {}; }
};

class AbsentFinalDrawingAnimationPlaybackService : public IFinalDrawingAnimationPlaybackService {
public:
    std::shared_ptr<IFinalDrawingAnimationPlaybackHandle> TryStart(DrawnStepsContainer*,
                                                                   const FinalDrawingAnimationPlan*) override {
        return nullptr;
    }
};

}  // namespace quenrel
