#include "Game/App/GameApp.h"

#include "Engine/Data/Preferences.h"
#include "Engine/Data/Resources.h"
#include "Engine/Data/Shipped.h"
#include "Engine/Graphics/GraphicsTypes.h"
#include "Engine/UI/UiTypes.h"
#include "Game/Achievement/AchievementTypes.h"
#include "Game/App/BootstrapInstaller.h"
#include "Game/App/DrawingGuard.h"
#include "Game/App/GameBootstrapper.h"
#include "Game/Avatar/AvatarTypes.h"
#include "Game/DadiZaze/DadiZazeTypes.h"
#include "Game/DrawScripts/DrawScriptsTypes.h"
#include "Game/DrawingLibrary/DrawingLibraryTypes.h"
#include "Game/Infrastructure/InfrastructureTypes.h"
#include "Game/Multiplayer/MultiplayerTypes.h"
#include "Game/RealtimeMultiplayer/RealtimeMultiplayerTypes.h"
#include "Game/Services/ServicesTypes.h"
#include "Game/Social/SocialTypes.h"
#include "Game/SoloDrawing/SoloDrawingTypes.h"

namespace quenrel {

void GameApp::AddComponentTypes() {
    AddGraphicsTypes();
    AddUiTypes();
    AddDrawScriptsTypes();
    AddInfrastructureTypes();
    AddServicesTypes();
    AddAvatarTypes();
    AddAchievementTypes();
    AddSocialTypes();
    AddDrawingLibraryTypes();
    AddSoloDrawingTypes();
    AddMultiplayerTypes();
    AddRealtimeMultiplayerTypes();
    AddDadiZazeTypes();
}

void GameApp::OpenResources() {
    const Path folder = ShippedFolder("Resources");
    if (!std::filesystem::is_directory(folder)) throw IoError("The folder " + folder.string() + " is missing");
    Resources::Open(folder);
}

GameApp::GameApp(std::unique_ptr<IWindow> window, const std::function<void(Container&)>& adapt)
    : loop(std::move(window)) {
    OpenResources();
    // A drawing's file is its picture as well.
    Resources::AddAlias("Preview/GuidedPreview/", "Drawings/");
    Resources::AddAlias("Preview/MultiplayerPreview/", "MultiplayerDrawings/*/* 0");
    Preferences::Open();
    AddComponentTypes();
    BootstrapInstaller::InstallBindings(services);
    if (adapt) adapt(services);
    BootstrapInstaller::BuildEagerServices(services);
    loop.whenClosePressed = [this] { RunSafe(services.Get<DrawingGuard>().CloseGame(), "Closing the game"); };
    loop.whenToldToEnd = [this] { RunSafe(services.Get<DrawingGuard>().EndGame(), "Ending the game"); };
    Node::Create("GameBootstrapper").Add<GameBootstrapper>().Construct(&services.Get<StateMachine>());
}

}  // namespace quenrel
