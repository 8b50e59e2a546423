#include "Game/Infrastructure/Banners/NotificationPresenter.h"

#include "Engine/Scene/World.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Rectangle.h"
#include "Game/Infrastructure/Banners/NotificationView.h"
#include "Game/Infrastructure/Widgets/IUIFactory.h"

namespace quenrel {

namespace {

// What counts as the screen's lower edge, in canvas units.
float Floor() {
    constexpr float kSpareMargin = 24;  // a banner keeps more from the edge than it needs from a button
    const BannersStayAbove* button = World::Current().Find<BannersStayAbove>(false);
    if (!button) return 0;
    return Rectangle::Of(button->GetNode())->WorldRect().Max().y / Canvas::PixelsPerUnit() - kSpareMargin;
}

}  // namespace

void NotificationPresenter::Construct(IAppNotificationService* service, IUIFactory* factory, int warmUp) {
    _service = service;
    _factory = factory;
    WarmUp(warmUp);
    _service->OnShowRequested.Subscribe(this, &NotificationPresenter::Play);
    _service->NotifyShown();  // what waited for a presenter comes now
}

void NotificationPresenter::Play(const AppNotification& notification) {
    Rectangle::Of(*_poolRoot)->SetAnchoredPosition({0, Floor()});
    Node* view = TakeView();
    view->Get<NotificationView>()->Setup(notification);
    Fly(*view, -1, notification.ShowTimeOverride.value_or(_showTime), [this] { _service->NotifyShown(); });
}

Node* NotificationPresenter::CreateView() { return &_factory->CreateNotificationView(_poolRoot.Get())->GetNode(); }

void NotificationPresenter::OnDestroyed() {
    if (_service) _service->OnShowRequested.UnsubscribeAll(this);
}

}  // namespace quenrel
