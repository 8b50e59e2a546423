// The page of somebody who watches others draw.
#pragma once

#include "Engine/Graphics/Camera.h"
#include "Engine/Scene/Template.h"
#include "Game/App/GameApp.h"
#include "Game/DrawScripts/Brushes/LineTypeSettingsService.h"
#include "Game/GuidedDrawing/Templates/ContentCatalog.h"
#include "Game/Infrastructure/Assets/AssetProvider.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lines/RemoteLineVisualizer.h"
#include "Game/Services/Device/DevicePerformanceManager.h"

namespace quenrel {

// With the game's own brushes and template.
struct RemotePage {
    // Has to run before Watch, which loads a template and instantiates its components.
    RemotePage() {
        GameApp::OpenResources();
        GameApp::AddComponentTypes();
        DevicePerformanceManager::ForceLevelForTesting(PerformanceLevel::High);
        camera.isMain = true;
        camera.GetNode().SetLocalPosition({0, 0, -10});
    }
    // Adds a visualizer for one player's lines. Actor numbers count from 1 and the last argument
    // from 0, so actor 3 is passed on with 2.
    RemoteLineVisualizer& Watch(IRealtimeMultiplayerService& net, int actor) {
        auto* viz = Template::Load("Tools/RemoteLineVisualizer")->Instantiate<RemoteLineVisualizer>();
        viz->Construct(nullptr, &lineTypes);
        viz->Initialize(&net, actor, actor - 1);
        return *viz;
    }

    // Each service points to the one above it, so this order must stay.
    ContentCatalog catalog;
    AssetProvider assets{&catalog};
    LineTypeSettingsService lineTypes{&assets};
    // A reference to a component of a scene node; the page doesn't hold the camera itself.
    Camera& camera = Node::Create("Camera").Add<Camera>();
};

}  // namespace quenrel
