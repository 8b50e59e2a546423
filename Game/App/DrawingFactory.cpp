#include "Game/App/DrawingFactory.h"

#include "Engine/Base/Log.h"
#include "Engine/Base/Text.h"
#include "Game/DrawScripts/Drawers/LineMeshDrawer.h"
#include "Game/DrawScripts/Drawers/PixelLineDrawer.h"
#include "Game/DrawScripts/Input/InputRouter.h"
#include "Game/GuidedDrawing/Session/DrawnStepsContainer.h"
#include "Game/GuidedDrawing/Session/GuidedDrawingSession.h"
#include "Game/GuidedDrawing/Templates/DrawingTemplate.h"
#include "Game/Infrastructure/Widgets/IUIFactory.h"
#include "Game/Multiplayer/Ghosts/RemoteDrawingDisplay.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lines/RealtimeLineMeshDrawer.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lines/RemoteLineVisualizer.h"

namespace quenrel {

template <class T>
T* DrawingFactory::Create(const std::string& path) {
    const TemplateRef source = _assetProvider->LoadAsset<Template>(path);
    if (source && source->Has<T>()) return source->Instantiate<T>();
    throw MissingTemplate("There is no template " + path + ", or its root has not the right component");
}

InputRouter* DrawingFactory::CreateInputRouter() { return Create<InputRouter>("Tools/InputRouter"); }
LineMeshDrawer* DrawingFactory::CreateMeshLineDrawer() { return Create<LineMeshDrawer>("Tools/LineMeshDrawer"); }
PixelLineDrawer* DrawingFactory::CreatePixelLineDrawer() { return Create<PixelLineDrawer>("Tools/PixelLineDrawer"); }
RealtimeLineMeshDrawer* DrawingFactory::CreateRealtimeLineMeshDrawer() {
    return Create<RealtimeLineMeshDrawer>("Tools/RealtimeLineMeshDrawer");
}
RemoteDrawingDisplay* DrawingFactory::CreateRemoteDrawingDisplay() {
    return Create<RemoteDrawingDisplay>("Tools/RemoteDisplay");
}
RemoteLineVisualizer* DrawingFactory::CreateRemoteLineVisualizer() {
    return Create<RemoteLineVisualizer>("Tools/RemoteLineVisualizer");
}

DrawnStepsContainer* DrawingFactory::CreateDrawnStepsContainer(const std::string& name) {
    return &Node::Create(name).Add<DrawnStepsContainer>();
}

Task<Ref<GuidedDrawingSession>> DrawingFactory::CreateGuidedDrawingSessionAsync(DrawingContentRef contentRef,
                                                                                CancelToken ct) {
    if (IsBlank(contentRef.Address) && IsBlank(contentRef.ResourcePath)) {
        LogError("[DrawingFactory] Invalid DrawingContentRef for drawingId='" + contentRef.DrawingId + "', groupId='" +
                 contentRef.GroupId + "'. Both Address and ResourcePath are empty.");
        return FromResult(Ref<GuidedDrawingSession>());
    }
    return _assetProvider->InstantiateCatalogOrResourceAsync<GuidedDrawingSession>(contentRef.Address,
                                                                                   contentRef.ResourcePath, ct);
}

GuidedDrawingSession* DrawingFactory::CreateMultiplayerGuidedDrawingSession(const std::string& drawingId,
                                                                            int partIndex) {
    const std::shared_ptr<const DrawingTemplate> part = DrawingTemplate::LoadPart(drawingId, partIndex);
    return part ? &part->Instantiate() : nullptr;
}

void DrawingFactory::ReleaseGuidedDrawingSession(GuidedDrawingSession* session) {
    if (session) _assetProvider->ReleaseInstance(&session->GetNode());
}

}  // namespace quenrel
