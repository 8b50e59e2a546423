#pragma once

#include "Game/Infrastructure/Banners/IAppNotificationService.h"
#include "Game/Infrastructure/Banners/PopupPresenter.h"

namespace quenrel {

class IUIFactory;

// For the place of a button that stands where banners come: they stop above it.
class BannersStayAbove : public Component {};

// Shows the banners of IAppNotificationService one after the other, at the bottom of the screen.
class NotificationPresenter : public PopupPresenter {
public:
    void Construct(IAppNotificationService* service, IUIFactory* factory, int warmUp);
    void Play(const AppNotification& notification);

    void OnDestroyed() override;

protected:
    Node* CreateView() override;

private:
    IAppNotificationService* _service = nullptr;
    IUIFactory* _factory = nullptr;
};

}  // namespace quenrel
