#include "Game/Infrastructure/Banners/NotificationView.h"

#include "Engine/Scene/Node.h"
#include "Engine/UI/Layout.h"
#include "Game/Infrastructure/Localization/TextFormatter.h"

namespace quenrel {

void NotificationView::Setup(const AppNotification& notification) {
    if (_title) _title->SetText(TitleOf(notification));
    if (_background) _background->paint = ColorOf(notification.Type);
}

Vec2 NotificationView::Fit(float widest) {
    GetNode().Get<FitContent>()->widest = widest;
    Rectangle& place = *Rectangle::Of(GetNode());
    place.RebuildLayout();
    return place.Size();
}

// A title without a key is shown as it is: whoever sent it may have put it in order for the screen already.
std::string NotificationView::TitleOf(const AppNotification& notification) const {
    if (notification.TitleKey.empty()) return notification.TitleFallback;
    TextArgs args = notification.Args;  // names of other players get here
    for (auto& [name, value] : args) value = TextFormatter::EscapeTags(value);
    return _loc->Format(notification.TitleKey, notification.TitleFallback, args);
}

Color NotificationView::ColorOf(AppNotificationType type) const {
    switch (type) {
        case AppNotificationType::Warning:
            return _warningColor;
        case AppNotificationType::Error:
            return _errorColor;
        case AppNotificationType::ConnectionLost:
            return _connectionLostColor;
        default:
            return _infoColor;
    }
}

}  // namespace quenrel
