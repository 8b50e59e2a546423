#include "Game/Infrastructure/Banners/NotificationPresenter.h"

#include "Game/Infrastructure/Banners/NotificationView.h"
#include "Game/Infrastructure/Widgets/IUIFactory.h"

namespace quenrel {

void NotificationPresenter::Construct(IAppNotificationService* service, IUIFactory* factory, int warmUp) {
    _service = service;
    _factory = factory;
    WarmUp(warmUp);
    _service->OnShowRequested.Subscribe(this, &NotificationPresenter::Play);
    _service->NotifyShown();  // what waited for a presenter comes now
}

void NotificationPresenter::Play(const AppNotification& notification) {
    Node* view = TakeView();
    view->Get<NotificationView>()->Setup(notification);
    Fly(*view, -1, notification.ShowTimeOverride.value_or(_showTime), [this] { _service->NotifyShown(); });
}

Node* NotificationPresenter::CreateView() { return &_factory->CreateNotificationView(_poolRoot.Get())->GetNode(); }

void NotificationPresenter::OnDestroyed() {
    if (_service) _service->OnShowRequested.UnsubscribeAll(this);
}

}  // namespace quenrel
