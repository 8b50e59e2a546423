/*
 * Links the toast service to pooled views: a requested reward fills a view, which is sent flying,
 * and the callback given to Fly tells the service that the next may come.
 */
#include "Game/Achievement/Awards/ToastPresenter.h"

#include "Game/Achievement/Awards/ToastView.h"
#include "Game/Infrastructure/Widgets/IUIFactory.h"

namespace quenrel {

void ToastPresenter::Construct(IAchievementToastService* service, IUIFactory* factory,
                               IAchievementStickerProvider* stickerProvider, int warmUp) {
    _service = service;
    _factory = factory;
    _stickerProvider = stickerProvider;
    WarmUp(warmUp);
    // Must come before NotifyShown, since the service sends nothing without a subscriber. The
    // fields and the pool are ready by then, because a waiting reward is played within that call.
    _service->OnShowRequested.Subscribe(this, &ToastPresenter::Play);
    _service->NotifyShown();  // also when the last layer went away in the middle of a toast
}

void ToastPresenter::Play(const AchievementData& data) {
    Node* view = TakeView();
    if (!view) return;
    view->Get<ToastView>()->Setup(data, _stickerProvider ? _stickerProvider->Load(&data) : nullptr);
    Fly(*view, 1, _showTime, [this] { _service->NotifyShown(); });
}

Node* ToastPresenter::CreateView() {
    ToastView* view = _factory->CreateToastView(_poolRoot.Get());
    return view ? &view->GetNode() : nullptr;
}

void ToastPresenter::OnDestroyed() {
    // The service is still null if the node goes away before Construct.
    if (_service) _service->OnShowRequested.UnsubscribeAll(this);
}

}  // namespace quenrel
