#pragma once

#include "Engine/UI/Graphic.h"
#include "Game/Infrastructure/Banners/AppNotification.h"

namespace quenrel {

// One banner: a text on the colour of its kind.
class NotificationView : public Component {
public:
    void Construct(ILocalizationService* loc) { _loc = loc; }
    void Setup(const AppNotification& notification);
    Vec2 Fit(float widest);  // around its text, on as many lines as that takes; its size

    FIELDS(_title, _background, _infoColor, _warningColor, _errorColor, _connectionLostColor)

private:
    std::string TitleOf(const AppNotification& notification) const;
    Color ColorOf(AppNotificationType type) const;

    Ref<Label> _title;
    Ref<Card> _background;
    Color _infoColor{0.78f, 0.95f, 0.95f};
    Color _warningColor{1, 0.93f, 0.65f};
    Color _errorColor{1, 0.75f, 0.75f};
    Color _connectionLostColor{0.8f, 0.85f, 1};
    ILocalizationService* _loc = nullptr;
};

}  // namespace quenrel
