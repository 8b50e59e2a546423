// Taps and drags on widgets.
#pragma once

#include <vector>

#include "Engine/Base/Math.h"
#include "Engine/Base/Ref.h"
#include "Engine/Scene/Node.h"

namespace quenrel {

enum class PointerKind { Touch, Mouse, Pen };

struct PointerEvent {
    int id = 0;  // a finger's own; the mouse and the pen have negative ones
    PointerKind kind = PointerKind::Touch;
    Vec2 position;  // pixels of the screen
    Vec2 delta;     // since the last event
    Vec2 pressPosition;
    Vec2 scroll;  // notches of the wheel, y up
};

// A component that takes the pointer. The topmost graphic that catches it decides: events go to the nearest node at or
// above it that has such components, and to all that it has. On a release over it, up and click come before exit.
class IPointerTarget {
public:
    virtual void OnPointerDown(const PointerEvent&) {}
    virtual void OnPointerUp(const PointerEvent&) {}     // wherever it is let go
    virtual void OnPointerClick(const PointerEvent&) {}  // let go over the same widget, not dragged away by a list
    virtual void OnPointerExit(const PointerEvent&) {}   // left it while pressed, or after the release
    virtual void OnPointerCancelled() {}                 // focus lost, widget hidden, or a list took the drag over

protected:
    ~IPointerTarget() = default;
};

// Takes drags, also those that start on a widget above it that has no use for them (a button in a list).
class IDragTarget {
public:
    // The pointer went down on it, or on something in it. True: it had a use for that (a gliding list stops), and
    // no widget is pressed.
    virtual bool OnDragPressed(const PointerEvent&) { return false; }
    // Whether a drag that went this way so far is for it; else the next one above is asked.
    virtual bool TakesDrag(Vec2 /*way*/) const { return true; }
    virtual void OnDragBegin(const PointerEvent&) {}
    virtual void OnDrag(const PointerEvent&) {}
    virtual void OnDragEnd(const PointerEvent&) {}                // also when the drag is cancelled
    virtual bool OnScroll(const PointerEvent&) { return false; }  // true: it had a use for it

protected:
    ~IDragTarget() = default;
};

// Further taps at one place, unless they come calmly, only count for the widget that took the first (TappedPlaces.h).
struct Pointer {
    // All UI under a point that catches the pointer, topmost first. Any hit means no stroke starts there.
    // With covers, only what lies on lists below them is left out.
    static void HitTest(Vec2 pixel, std::vector<Node*>& hits, bool withCovers = true);
    static bool IsOverUi(Vec2 pixel);
    // A widget was clicked here a moment ago. It may have gone since, but a press now is still meant for it.
    static bool IsSecondClick(Vec2 pixel);
    // It came down on the UI, which has had it since, wherever it has gone and whatever has become of the widget.
    static bool IsForUi(int touch);
    // Would a tap here reach this node or something below it? What the robot waits for.
    static bool Reaches(Vec2 pixel, const Node& node);

    // A stroke begins, moves or ends on the paper. Who has pressed a widget since before, for longer than a tap lasts,
    // was a thumb at rest, and clicks nothing when it lifts.
    static void NoteStroke();

    static void Update();     // once a frame, from the devices
    static void CancelAll();  // focus lost
    static void Reset();      // a new world begins
};

}  // namespace quenrel
