#include "Game/Infrastructure/Banners/NotificationPresenter.h"

#include "Engine/Base/Time.h"
#include "Engine/Tween/Tween.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/FreeSpace.h"
#include "Game/Infrastructure/Banners/NotificationView.h"
#include "Game/Infrastructure/Widgets/IUIFactory.h"

namespace quenrel {

namespace {

// Canvas units.
constexpr float kHome = 48;             // from the bottom of the screen
constexpr float kGap = 12, kPool = 12;  // around it; below it
// On one line, on two or three: how wide it gets, and how far it would rather fly to be on fewer.
constexpr struct {
    float widest, way;
} kShapes[] = {{1360, 0}, {860, 120}, {600, 240}};

constexpr double kBetweenLooks = 0.1;

}  // namespace

void NotificationPresenter::Construct(IAppNotificationService* service, IUIFactory* factory, int warmUp) {
    _service = service;
    _factory = factory;
    WarmUp(warmUp);
    _service->OnShowRequested.Subscribe(this, &NotificationPresenter::Play);
    _service->NotifyShown();  // what waited for a presenter comes now
}

void NotificationPresenter::Play(const AppNotification& notification) {
    Node& view = *TakeView();
    _shown = view.Get<NotificationView>();
    view.SetActive(true);  // what is hidden has no layout
    _shown->Setup(notification);
    const Vec2 way = FindRoom();
    KillTweens(_poolRoot.Get());
    _poolRoot->SetLocalPosition(way);
    _screen = Screen::Size();
    const bool isHigh = _place.Center().y > Screen::Size().y / 2;
    Fly(view, isHigh ? 1.0f : -1.0f, notification.ShowTimeOverride.value_or(_showTime), [this] {
        _shown = nullptr;
        _service->NotifyShown();
    });
}

// The screen below may change while it is there.
void NotificationPresenter::OnUpdate() {
    if (!_shown || Time::Now() < _nextLook) return;
    _nextLook = Time::Now() + kBetweenLooks;
    const bool isResized = std::exchange(_screen, Screen::Size()) != Screen::Size();
    const auto isCovered = [this](const Rect& rect) { return rect.Overlaps(_place); };
    if (!isResized && std::ranges::none_of(FreeSpace::Taken(), isCovered)) return;
    const Vec2 way = FindRoom();
    KillTweens(_poolRoot.Get());
    MoveTo(*_poolRoot, way, 0.25f);
}

Vec2 NotificationPresenter::FindRoom() {
    _place = {};
    const std::optional<Vec2> way = FindRoomBeside(FreeSpace::Taken(), 0);
    // On a full screen it lies at the top, over a title, but over no button.
    return way ? *way : FindRoomBeside(FreeSpace::Taken(FreeSpace::Kind::Widgets), 1).value_or(Vec2{});
}

std::optional<Vec2> NotificationPresenter::FindRoomBeside(const std::vector<Rect>& taken, float height) {
    const float unit = Canvas::PixelsPerUnit();
    std::optional<Vec2> way;
    float widest = kShapes[0].widest, shortest = std::numeric_limits<float>::infinity();
    for (const auto& shape : kShapes) {
        const Vec2 size = (_shown->Fit(shape.widest) + Vec2{2 * kGap, 2 * kGap + kPool}) * unit;
        const Rect home{(Screen::Size().x - size.x) / 2, (kHome - kGap - kPool) * unit, size.x, size.y};
        const Rect wished{home.x, Lerp(home.y, Screen::Size().y - size.y, height), size.x, size.y};
        const std::optional<Rect> place = FreeSpace::Nearest(wished, Screen::SafeArea(), taken);
        if (!place) continue;
        const float length = shape.way + Distance(place->Min(), wished.Min()) / unit;
        if (length >= shortest) continue;
        shortest = length;
        widest = shape.widest;
        way = (place->Min() - home.Min()) / unit;
        _place = *place;
    }
    _shown->Fit(widest);
    return way;
}

Node* NotificationPresenter::CreateView() { return &_factory->CreateNotificationView(_poolRoot.Get())->GetNode(); }

void NotificationPresenter::OnDestroyed() {
    if (_service) _service->OnShowRequested.UnsubscribeAll(this);
}

}  // namespace quenrel
