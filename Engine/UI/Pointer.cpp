#include "Engine/UI/Pointer.h"

#include "Engine/Base/Log.h"
#include "Engine/Base/Time.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Devices.h"
#include "Engine/UI/TappedPlaces.h"

namespace quenrel {

namespace {

constexpr int kMouse = -1, kPen = -2;
constexpr float kNotch = 120;
// How far a finger or a mouse strays during a tap, in canvas units.
constexpr float kFingerSlop = 24, kFineSlop = 10;
constexpr double kDoubleClickSeconds = 0.4;  // how soon its second half comes
constexpr double kTapSeconds = 0.5;          // longer than a child's tap lasts

// A component as one of its interfaces.
template <class T>
struct Target {
    Ref<Component> component;
    T* face = nullptr;

    bool IsActive() const { return component && component->IsActive(); }
};

// The first on this node or the nearest one above it.
template <class T, class Accepts>
Target<T> FindAbove(Node* node, Accepts accepts) {
    for (; node; node = node->Parent()) {
        for (const auto& component : node->Components()) {
            if (!component->IsActive()) continue;
            T* face = dynamic_cast<T*>(component.get());
            if (face && accepts(*face)) return {component.get(), face};
        }
    }
    return {};
}

struct Press {
    PointerEvent event;
    Ref<Node> hit;     // what lay on top where it began
    Ref<Node> widget;  // the node at or above it whose components take the pointer, all of them
    std::vector<Target<IPointerTarget>> targets;
    Target<IDragTarget> drag;
    bool isTaken = false;  // by a widget, which may have gone since
    bool isInside = true;  // still over the widget
    bool isDragged = false;
    bool isSeen = true;  // by its device in this frame
    bool isOver = false;
    double time = Time::UnscaledNow();
};

std::vector<Press> gPresses;
std::vector<int> gTouchesForUi;
std::vector<Node*> gHits;

struct Click {
    Vec2 position;
    double time;
};
std::optional<Click> gLastClick;
TappedPlaces gTappedPlaces;
double gLastStroke = 0;  // when one began, moved or ended

// Handlers may do anything, also throw; the pointer goes on.
template <class T, class... Args>
void Tell(Target<T> target, void (T::*callback)(Args...), std::type_identity_t<Args>... args) {
    if (!target.component) return;
    try {
        (target.face->*callback)(args...);
    } catch (...) {
        LogException("Node '" + target.component->GetNode().Name() + "' failed with the pointer");
    }
}

void TellWidget(const Press& press, void (IPointerTarget::*callback)(const PointerEvent&)) {
    const PointerEvent event = press.event;
    for (const Target<IPointerTarget>& target : std::vector(press.targets)) {
        if (target.IsActive()) Tell(target, callback, event);
    }
}

// The widget has lost the press.
void CancelWidget(Press& press) {
    press.widget = nullptr;
    for (const Target<IPointerTarget>& target : std::exchange(press.targets, {})) {
        Tell(target, &IPointerTarget::OnPointerCancelled);
    }
}

Node* TopmostAt(Vec2 pixel, bool withCovers = true) {
    Pointer::HitTest(pixel, gHits, withCovers);
    return gHits.empty() ? nullptr : gHits.front();
}

bool IsOver(const Press& press) {
    const Node* top = TopmostAt(press.event.position, false);  // what flies in over a pressed tile doesn't take it away
    return top && press.widget && top->IsBelow(*press.widget);
}

Node* WidgetAbove(Node* node) {
    const Target<IPointerTarget> nearest = FindAbove<IPointerTarget>(node, [](IPointerTarget&) { return true; });
    return nearest.component ? &nearest.component->GetNode() : nullptr;
}

void FindWidget(Press& press, Node* node) {
    Node* widget = WidgetAbove(node);
    if (!widget) return;
    if (!gTappedPlaces.IsMeant(press.event.position, *widget)) {
        press.hit = widget->Parent();  // a list around it may still be dragged
        return;
    }
    press.widget = widget;
    press.isTaken = true;
    for (const auto& component : press.widget->Components()) {
        auto* face = dynamic_cast<IPointerTarget*>(component.get());
        if (face && component->IsActive()) press.targets.push_back({component.get(), face});
    }
}

void Cancel(size_t index) {
    if (std::exchange(gPresses[index].isOver, true)) return;
    const Press press = gPresses[index];
    if (press.isDragged) Tell(press.drag, &IDragTarget::OnDragEnd, press.event);
    CancelWidget(gPresses[index]);
}

// A thumb that holds the tablet. It trembles, which already drags a slider.
bool IsResting(const Press& press) {
    const float way = Distance(press.event.position, press.event.pressPosition);
    const bool isDragged = press.isDragged && way >= kFingerSlop * Canvas::PixelsPerUnit();
    return !isDragged && Time::UnscaledNow() - press.time > kTapSeconds;
}

void Begin(int id, PointerKind kind, Vec2 position) {
    Press press;
    press.event = {id, kind, position, {}, position, {}};
    Node* top = TopmostAt(position);
    if (!top) return;
    press.hit = top;
    const PointerEvent event = press.event;
    press.drag = FindAbove<IDragTarget>(top, [&](IDragTarget& target) { return target.OnDragPressed(event); });
    if (!press.drag.component) FindWidget(press, top);
    for (size_t i = 0; press.widget && i < gPresses.size(); ++i) {  // one finger at a time
        if (gPresses[i].widget != press.widget) continue;
        if (!IsResting(gPresses[i])) return;
        Cancel(i);
    }
    gPresses.push_back(press);
    TellWidget(press, &IPointerTarget::OnPointerDown);
}

// Whoever was hidden or switched off under the finger has lost it for good.
void LetGoOfHidden(size_t index) {
    const Press press = gPresses[index];
    for (const Target<IPointerTarget>& target : press.targets) {
        if (target.component && !target.IsActive()) return CancelWidget(gPresses[index]);
    }
    if (press.drag.component && !press.drag.IsActive()) Cancel(index);
}

// The first real movement decides who is dragged: the pressed widget itself, or a list around it.
bool TryDrag(Press& press) {
    const Vec2 way = press.event.position - press.event.pressPosition;
    const float slop = press.event.kind == PointerKind::Touch ? kFingerSlop : kFineSlop;
    const auto isWidget = [&](Component* drag) { return press.widget && drag && &drag->GetNode() == press.widget; };
    if (!press.drag.component) {
        const Target<IDragTarget> drag =
            FindAbove<IDragTarget>(press.hit.Get(), [&](IDragTarget& t) { return t.TakesDrag(way); });
        if (!isWidget(drag.component.Get()) && way.Length() < slop * Canvas::PixelsPerUnit()) return false;
        press.drag = drag;
    }
    return press.drag.component != nullptr;
}

void Move(size_t index, Vec2 position) {
    PointerEvent& event = gPresses[index].event;
    event.delta = position - event.position;
    event.position = position;
    if (event.delta == Vec2{}) return;

    if (!gPresses[index].isDragged && TryDrag(gPresses[index])) {
        gPresses[index].isDragged = true;
        gTappedPlaces.Forget(event.pressPosition);  // who drags there has seen what is there
        const Press press = gPresses[index];
        if (press.widget && press.widget != &press.drag.component->GetNode()) CancelWidget(gPresses[index]);
        Tell(press.drag, &IDragTarget::OnDragBegin, press.event);
    }
    const Press press = gPresses[index];
    if (press.isDragged) {
        Tell(press.drag, &IDragTarget::OnDrag, press.event);
    } else if (press.isInside && !IsOver(press)) {
        gPresses[index].isInside = false;
        TellWidget(press, &IPointerTarget::OnPointerExit);
    }
}

void End(size_t index, Vec2 position) {
    Move(index, position);
    if (IsResting(gPresses[index]) && gPresses[index].time < gLastStroke) return Cancel(index);
    gPresses[index].isOver = true;
    const Press press = gPresses[index];
    if (press.isDragged) Tell(press.drag, &IDragTarget::OnDragEnd, press.event);
    const bool isOver = IsOver(press);
    const bool isTap = press.isTaken && !press.isDragged;
    if (isTap && (isOver || TappedPlaces::IsSame(position, press.event.pressPosition))) {
        gTappedPlaces.Add(position, press.widget);
    }
    TellWidget(press, &IPointerTarget::OnPointerUp);
    if (isOver) {
        gLastClick = {position, Time::UnscaledNow()};
        TellWidget(press, &IPointerTarget::OnPointerClick);
    }
    if (press.isInside) TellWidget(press, &IPointerTarget::OnPointerExit);
}

// What a device says about one pointer in this frame.
struct State {
    int id;
    PointerKind kind;
    Vec2 position;
    bool began, ended, cancelled;
};

void Follow(const State& state) {
    const auto find = [&] {
        return std::find_if(gPresses.begin(), gPresses.end(),
                            [&](const Press& press) { return press.event.id == state.id && !press.isOver; });
    };
    if (state.began) {
        if (const auto lost = find(); lost != gPresses.end()) Cancel(static_cast<size_t>(lost - gPresses.begin()));
        Begin(state.id, state.kind, state.position);
        gTappedPlaces.TappedAgain(state.position);
    }
    const auto found = find();
    if (found == gPresses.end()) return;
    found->isSeen = true;
    const auto index = static_cast<size_t>(found - gPresses.begin());
    if (state.cancelled) {
        Cancel(index);
    } else if (state.ended) {
        End(index, state.position);
    } else {
        Move(index, state.position);
    }
}

// Before the widgets hear of them, which may go at once.
void FindTouchesForUi(const std::vector<Touch>& touches) {
    std::erase_if(gTouchesForUi, [&](int id) { return std::ranges::find(touches, id, &Touch::id) == touches.end(); });
    for (const Touch& touch : touches) {
        if (touch.phase != TouchPhase::Began) continue;
        std::erase(gTouchesForUi, touch.id);
        if (Pointer::IsOverUi(touch.position) || Pointer::IsSecondClick(touch.position)) {
            gTouchesForUi.push_back(touch.id);
        }
    }
}

void Scroll(const MouseState& mouse) {
    const PointerEvent event{kMouse, PointerKind::Mouse, mouse.position,
                             {},     mouse.position,     {0, mouse.scroll / kNotch}};
    if (Node* top = TopmostAt(mouse.position)) {
        FindAbove<IDragTarget>(top, [&](IDragTarget& target) { return target.OnScroll(event); });
    }
}

}  // namespace

void Pointer::Update() {
    for (size_t i = 0; i < gPresses.size(); ++i) {
        gPresses[i].isSeen = false;
        LetGoOfHidden(i);
    }
    const Devices& devices = Devices::Current();
    FindTouchesForUi(devices.touches);
    for (const Touch& touch : devices.touches) {
        Follow({touch.id, PointerKind::Touch, touch.position, touch.phase == TouchPhase::Began,
                touch.phase == TouchPhase::Ended, touch.phase == TouchPhase::Cancelled});
    }
    const MouseState& mouse = devices.mouse;
    if (mouse.left || mouse.leftPressed || mouse.leftReleased) {
        Follow({kMouse, PointerKind::Mouse, mouse.position, mouse.leftPressed, mouse.leftReleased, false});
    }
    const PenState& pen = devices.pen;
    if (pen.tip || pen.pressed || pen.released) {
        Follow({kPen, PointerKind::Pen, pen.position, pen.pressed, pen.released, false});
    }
    if (mouse.scroll != 0) Scroll(mouse);
    for (size_t i = 0; i < gPresses.size(); ++i) {
        if (!gPresses[i].isSeen) Cancel(i);  // its device has gone
    }
    std::erase_if(gPresses, [](const Press& press) { return press.isOver; });
}

bool Pointer::IsSecondClick(Vec2 pixel) {
    return gLastClick && Time::UnscaledNow() - gLastClick->time < kDoubleClickSeconds &&
           TappedPlaces::IsSame(pixel, gLastClick->position);
}

bool Pointer::IsForUi(int touch) { return std::ranges::find(gTouchesForUi, touch) != gTouchesForUi.end(); }

void Pointer::NoteStroke() { gLastStroke = Time::UnscaledNow(); }

void Pointer::CancelAll() {
    for (size_t i = 0; i < gPresses.size(); ++i) Cancel(i);
}

void Pointer::Reset() {
    gPresses.clear();
    gTouchesForUi.clear();
    gLastClick.reset();
    gTappedPlaces.ForgetAll();
    gLastStroke = 0;
}

bool Pointer::IsOverUi(Vec2 pixel) { return TopmostAt(pixel) != nullptr; }

bool Pointer::Reaches(Vec2 pixel, const Node& node) {
    Node* top = TopmostAt(pixel);
    if (!top || !top->IsBelow(node) || !Group::Above(top).interactable) return false;
    const Node* widget = WidgetAbove(top);
    return !widget || gTappedPlaces.IsMeant(pixel, *widget);
}

}  // namespace quenrel
