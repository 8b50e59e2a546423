/*
 * Shows one notification: Setup fills the title and colours the background by type. Either widget
 * may be missing, and without a localization service the fallback template is filled directly.
 */
#include "Game/Infrastructure/NotificationView.h"

#include "Game/Infrastructure/TextFormatter.h"

namespace quenrel {

void NotificationView::Setup(const AppNotification& notification) {
    TextArgs args = notification.Args;  // names of other players get here
    // Changes only the copy, and only the values, so tags in the template itself still work.
    for (auto& [name, value] : args) value = TextFormatter::EscapeTags(value);
    if (_title) {
        _title->SetText(_loc ? _loc->Format(notification.TitleKey, notification.TitleFallback, args)
                             : TextFormatter::FormatTemplate(notification.TitleFallback, args));
    }
    if (_background) _background->paint = ColorOf(notification.Type);
}

Color NotificationView::ColorOf(AppNotificationType type) const {
    switch (type) {
        case AppNotificationType::Warning:
            return _warningColor;
        case AppNotificationType::Error:
            return _errorColor;
        case AppNotificationType::ConnectionLost:
            return _connectionLostColor;
        // Types without a colour of their own look like plain information.
        default:
            return _infoColor;
    }
}

}  // namespace quenrel
