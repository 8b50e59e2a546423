#include "Engine/UI/Pointer.h"

#include "Engine/Base/Log.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Devices.h"

namespace quenrel {

namespace {

constexpr int kMouse = -1, kPen = -2;
constexpr float kNotch = 120;
// How far a finger or a mouse strays during a tap, in canvas units.
constexpr float kFingerSlop = 24, kFineSlop = 10;

// A component as one of its interfaces; none once it is destroyed or switched off.
template <class T>
struct Target {
    Ref<Component> component;
    T* face = nullptr;

    T* Get() const { return component && component->IsActive() ? face : nullptr; }
    bool operator==(const Target& o) const { return component == o.component; }
};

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
template <class T>
Target<T> FindAbove(Node* node) {
    return FindAbove<T>(node, [](T&) { return true; });
}

struct Press {
    PointerEvent event;
    Ref<Node> hit;  // what lay on top where it began
    Target<IPointerTarget> target;
    Target<IDragTarget> drag;
    bool isInside = true;  // still over the target
    bool isDragged = false;
    bool isSeen = true;  // by its device in this frame
    bool isOver = false;
};

std::vector<Press> gPresses;
std::vector<Node*> gHits;

// Handlers may do anything, also throw; the pointer goes on.
template <class T, class... Args>
void Tell(const Target<T>& target, void (T::*callback)(Args...), std::type_identity_t<Args>... args) {
    T* face = target.Get();
    if (!face) return;
    try {
        (face->*callback)(args...);
    } catch (...) {
        LogException("A widget failed with the pointer");
    }
}

Node* TopmostAt(Vec2 pixel) {
    Pointer::HitTest(pixel, gHits);
    return gHits.empty() ? nullptr : gHits.front();
}

bool IsOver(const Press& press) {
    const Node* top = TopmostAt(press.event.position);
    return top && press.target.component && top->IsBelow(press.target.component->GetNode());
}

void Begin(int id, PointerKind kind, Vec2 position) {
    Press press;
    press.event = {id, kind, position, {}, position, {}};
    Node* top = TopmostAt(position);
    if (!top) return;
    press.hit = top;
    const PointerEvent event = press.event;
    const Target<IDragTarget> stopped =
        FindAbove<IDragTarget>(top, [&](IDragTarget& t) { return t.OnDragPressed(event); });
    if (stopped.component) {
        press.drag = stopped;
    } else {
        press.target = FindAbove<IPointerTarget>(top);
        for (const Press& other : gPresses) {  // one finger at a time
            if (press.target.component && other.target == press.target) return;
        }
    }
    gPresses.push_back(press);
    Tell(press.target, &IPointerTarget::OnPointerDown, event);
}

void Cancel(Press& press) {
    if (std::exchange(press.isOver, true)) return;
    const Press now = press;
    if (now.isDragged) Tell(now.drag, &IDragTarget::OnDragEnd, now.event);
    Tell(now.target, &IPointerTarget::OnPointerCancelled);
}

// A widget that was hidden or switched off under the finger has lost it for good.
void LetGoOfHidden(Press& press) {
    const Target<IPointerTarget> target = press.target;
    if (!target.component || target.component->IsActive()) return;
    press.target = {};
    target.face->OnPointerCancelled();
}

// The first real movement decides who is dragged: the pressed widget itself, or a list around it.
bool TryDrag(Press& press) {
    const Vec2 way = press.event.position - press.event.pressPosition;
    const float slop = press.event.kind == PointerKind::Touch ? kFingerSlop : kFineSlop;
    const bool isOwn = press.drag.component || (press.target.component && press.target.Get() &&
                                                dynamic_cast<IDragTarget*>(press.target.component.Get()));
    if (!isOwn && way.Length() < slop * Canvas::PixelsPerUnit()) return false;
    if (!press.drag.component) {
        press.drag = FindAbove<IDragTarget>(press.hit.Get(), [&](IDragTarget& t) { return t.TakesDrag(way); });
    }
    return press.drag.component != nullptr;
}

void Move(size_t index, Vec2 position) {
    Press* press = &gPresses[index];
    press->event.delta = position - press->event.position;
    press->event.position = position;
    if (press->event.delta == Vec2{}) return;

    if (!press->isDragged && TryDrag(*press)) {
        press->isDragged = true;
        const Press now = *press;
        if (now.target.component && now.target.component != now.drag.component) {
            press->target = {};
            Tell(now.target, &IPointerTarget::OnPointerCancelled);
        }
        Tell(now.drag, &IDragTarget::OnDragBegin, now.event);
        press = &gPresses[index];
    }
    if (press->isDragged) return Tell(Target(press->drag), &IDragTarget::OnDrag, PointerEvent(press->event));
    if (press->isInside && !IsOver(*press)) {
        press->isInside = false;
        Tell(Target(press->target), &IPointerTarget::OnPointerExit, PointerEvent(press->event));
    }
}

void End(size_t index, Vec2 position) {
    Move(index, position);
    gPresses[index].isOver = true;
    const Press press = gPresses[index];
    if (press.isDragged) Tell(press.drag, &IDragTarget::OnDragEnd, press.event);
    const bool isOver = IsOver(press);
    Tell(press.target, &IPointerTarget::OnPointerUp, press.event);
    if (isOver) Tell(press.target, &IPointerTarget::OnPointerClick, press.event);
    if (press.isInside) Tell(press.target, &IPointerTarget::OnPointerExit, press.event);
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
        if (const auto lost = find(); lost != gPresses.end()) Cancel(*lost);
        Begin(state.id, state.kind, state.position);
    }
    const auto found = find();
    if (found == gPresses.end()) return;
    found->isSeen = true;
    const auto index = static_cast<size_t>(found - gPresses.begin());
    if (state.cancelled) {
        Cancel(*found);
    } else if (state.ended) {
        End(index, state.position);
    } else {
        Move(index, state.position);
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
    for (Press& press : gPresses) {
        press.isSeen = false;
        LetGoOfHidden(press);
    }
    const Devices& devices = Devices::Current();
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
        if (!gPresses[i].isSeen) Cancel(gPresses[i]);  // its device has gone
    }
    std::erase_if(gPresses, [](const Press& press) { return press.isOver; });
}

void Pointer::CancelAll() {
    for (size_t i = 0; i < gPresses.size(); ++i) Cancel(gPresses[i]);
}

bool Pointer::IsOverUi(Vec2 pixel) { return TopmostAt(pixel) != nullptr; }

bool Pointer::Reaches(Vec2 pixel, const Node& node) {
    const Node* top = TopmostAt(pixel);
    return top && top->IsBelow(node) && Group::Above(top).interactable;
}

}  // namespace quenrel
