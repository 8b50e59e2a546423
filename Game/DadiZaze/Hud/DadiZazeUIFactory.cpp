/*
 * Creates the battle's screens from templates at fixed asset paths. Each public method names its
 * type and path, and Make does the loading, checking and logging. The screens come back without
 * their services, so the caller still has to call Construct where there is one.
 */
#include "Game/DadiZaze/Hud/DadiZazeUIFactory.h"

#include "Engine/Base/Log.h"
#include "Game/DadiZaze/Hud/DadiZazeCompleteHUD.h"
#include "Game/DadiZaze/Hud/DadiZazeHUD.h"
#include "Game/DadiZaze/Hud/DadiZazeLoadingUI.h"
#include "Game/DadiZaze/Hud/DadiZazeModeListMediator.h"
#include "Game/Infrastructure/Assets/IAssetProvider.h"

namespace quenrel {

template <class T>
T* DadiZazeUIFactory::Make(const std::string& what, const std::string& path) {
    const TemplateRef source = _assets->LoadAsset<Template>(path);
    // A template without the wanted component counts as missing, so callers have to expect null in
    // both cases. The check comes first so that no useless copy is left in the scene.
    if (source && source->Has<T>()) return source->Instantiate<T>();
    LogError("[DadiZazeUIFactory] Can't load " + what + " at " + path);
    return nullptr;
}

DadiZazeHUD* DadiZazeUIFactory::CreateDadiZazeHUD() {
    return Make<DadiZazeHUD>("DadiZazeHUD", "UI/DadiZaze/DadiZazeHUD");
}

DadiZazeCompleteHUD* DadiZazeUIFactory::CreateDadiZazeCompleteHUD() {
    return Make<DadiZazeCompleteHUD>("Complete HUD", "UI/DadiZaze/DadiZazeCompleteHUD");
}

DadiZazeLoadingUI* DadiZazeUIFactory::CreateDadiZazeLoading() {
    return Make<DadiZazeLoadingUI>("DadiZazeLoadingUI", "UI/DadiZaze/DadiZazeLoadingUI");
}

DadiZazeModeListMediator* DadiZazeUIFactory::CreateDadiZazeModeListMediator() {
    return Make<DadiZazeModeListMediator>("DadiZazeModeListMediator", "UI/DadiZaze/DadiZazeModeListMediator");
}

}  // namespace quenrel
