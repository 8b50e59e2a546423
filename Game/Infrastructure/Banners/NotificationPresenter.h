#pragma once

#include "Engine/Base/Math.h"
#include "Game/Infrastructure/Banners/IAppNotificationService.h"
#include "Game/Infrastructure/Banners/PopupPresenter.h"

namespace quenrel {

class IUIFactory;
class NotificationView;

// Shows the banners of IAppNotificationService one after the other: at the bottom of the screen, or where else they
// cover nothing that one has to read or to reach.
class NotificationPresenter : public PopupPresenter {
public:
    void Construct(IAppNotificationService* service, IUIFactory* factory, int warmUp);
    void Play(const AppNotification& notification);

    void OnUpdate() override;
    void OnDestroyed() override;

protected:
    Node* CreateView() override;

private:
    // For the present banner, as the way there from its home.
    Vec2 FindRoom();
    std::optional<Vec2> FindRoomBeside(const std::vector<Rect>& taken, float height);  // 0..1: where it wants to be

    IAppNotificationService* _service = nullptr;
    IUIFactory* _factory = nullptr;
    Ref<NotificationView> _shown;
    Rect _place;   // pixels
    Vec2 _screen;  // that it was found on
    double _nextLook = 0;
};

}  // namespace quenrel
