#include "Game/App/GameApp.h"

#include "Engine/Data/Preferences.h"
#include "Engine/Data/Resources.h"
#include "Engine/Graphics/GraphicsTypes.h"
#include "Engine/UI/UiTypes.h"
#include "Game/Achievement/AchievementTypes.h"
#include "Game/App/BootstrapInstaller.h"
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

namespace {

// Beside the program, above the build folder that it is in, or where it was started.
Path FindResources() {
    const Path program = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    for (const Path& folder : {program, program.parent_path(), std::filesystem::current_path()}) {
        if (std::filesystem::is_directory(folder / "Resources")) return folder / "Resources";
    }
    throw std::runtime_error("The folder Resources is missing beside " + program.string());
}

}  // namespace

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

void GameApp::OpenResources() { Resources::Open(FindResources()); }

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
    Node::Create("GameBootstrapper").Add<GameBootstrapper>().Construct(&services.Get<StateMachine>());
}

}  // namespace quenrel
