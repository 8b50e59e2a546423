/*
 * Keeps the first overlay alive across scene loads and gives it its presenter.
 */
#include "Game/Infrastructure/Banners/NotificationOverlay.h"

namespace quenrel {

Ref<NotificationOverlay> NotificationOverlay::_instance;

void NotificationOverlay::Construct(IAppNotificationService* service, IUIFactory* factory) {
    if (_instance && _instance != this) {
        // Leaves before the presenter is constructed, so the second never subscribes.
        GetNode().Destroy();
        return;
    }
    _instance = this;
    GetNode().SurviveSceneLoads();
    _presenter->Construct(service, factory, 2);
}

}  // namespace quenrel
