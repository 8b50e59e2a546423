#pragma once

#include "Game/Infrastructure/Banners/NotificationPresenter.h"

namespace quenrel {

// The layer that banners fly over, above every scene. There is one: a second destroys itself.
class NotificationOverlay : public Component {
public:
    void Construct(IAppNotificationService* service, IUIFactory* factory);
    FIELDS(_presenter)

private:
    static Ref<NotificationOverlay> _instance;
    Ref<NotificationPresenter> _presenter;
};

}  // namespace quenrel
