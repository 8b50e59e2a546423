// Widgets that are touched. Each catches the pointer in its node's rectangle, whatever is drawn there, and in a border
// around it when it is smaller than a finger.
#pragma once

#include <string>
#include <vector>

#include "Engine/Base/Event.h"
#include "Engine/Scene/Template.h"
#include "Engine/UI/Graphic.h"
#include "Engine/UI/Pointer.h"

namespace quenrel {

// Not interactable: it stays where it is, looks disabled and swallows taps. Values set from code raise Changed too,
// on a real change; the ...Silently ones don't.
class Selectable : public Component, public IPointerTarget {
public:
    bool IsInteractable() const;  // its own switch and every Group above it
    void SetInteractable(bool interactable);
    bool IsSwitchedOff() const { return !_interactable; }  // what it looks like: its own switch alone
    virtual bool CatchesPointer() const { return true; }
    FIELDS(_interactable)

    void OnPointerDown(const PointerEvent&) override;
    void OnPointerUp(const PointerEvent&) override;
    void OnPointerExit(const PointerEvent&) override;
    void OnPointerCancelled() override;
    void OnDisabled() override;

protected:
    // Its card sinks while it is pressed, and comes back with a spring.
    virtual void LookPressed(bool pressed);
    bool _interactable = true;
    bool _pressed = false;

private:
    void SetPressed(bool pressed);
};

class Button : public Selectable {
public:
    Event<> Clicked;
    void OnPointerClick(const PointerEvent&) override;
};

class Toggle : public Selectable {
public:
    Event<bool> Changed;
    bool IsOn() const { return _isOn; }
    void Set(bool on);
    void SetSilently(bool on);
    FIELDS_OF_BASE(Selectable, _isOn, _mark)
    void OnCreated() override;
    void OnPointerClick(const PointerEvent&) override;

private:
    bool _isOn = false;
    Ref<Node> _mark;  // shown while on
};

// Without a handle it only shows a value: a progress bar, which no touch reaches.
class Slider : public Selectable, public IDragTarget {
public:
    Event<float> Changed;
    float Value() const { return _value; }
    float Min() const { return _min; }
    float Max() const { return _max; }
    void SetRange(float min, float max);  // the value is clamped, without a word
    void SetWholeNumbers(bool wholeNumbers);
    void SetValue(float value);  // clamped; whole numbers: halves to even
    void SetSilently(float value);
    enum class Direction { LeftToRight, RightToLeft, BottomToTop, TopToBottom };
    FIELDS_OF_BASE(Selectable, _min, _max, _value, _wholeNumbers, _direction, _fill, _handle)
    bool CatchesPointer() const override { return static_cast<bool>(_handle); }

    void OnCreated() override;
    void OnPointerDown(const PointerEvent&) override;
    void OnDrag(const PointerEvent&) override;

private:
    float Rounded(float value) const;
    float Share() const;  // 0..1
    float ShareAt(Vec2 pixel) const;
    void Show();
    void FollowPointer(Vec2 pixel);

    float _min = 0, _max = 1, _value = 0;
    bool _wholeNumbers = false;
    Direction _direction = Direction::LeftToRight;
    Ref<Rectangle> _fill, _handle;  // stretched and moved along their parents
    float _grip = 0;                // how far from the handle's middle the finger holds it, as a share
};

// Plain text on one line, with a caret and a selection.
class InputField : public Selectable, public IDragTarget {
public:
    Event<const std::string&> Changed;
    Event<const std::string&> Submitted;
    const std::string& GetText() const { return _text; }
    void SetText(std::string text);
    void SetSilently(std::string text);
    void Focus();  // selects everything
    void Unfocus();
    bool IsFocused() const;
    FIELDS_OF_BASE(Selectable, _text, latin, characterLimit, _label, _placeholder)
    bool latin = false;  // what is typed on any keyboard comes in Latin letters
    // 0: none. What is longer is cut only after Changed, whose handlers may have made it shorter.
    int characterLimit = 0;
    Ref<Label> Placeholder() const { return _placeholder; }

    void OnCreated() override;
    void OnUpdate() override;
    void OnDisabled() override;
    void OnPointerDown(const PointerEvent&) override;
    void OnDrag(const PointerEvent&) override;

private:
    class Cursor;
    void Replace(size_t from, size_t to, const std::string& with);
    void OnKey(int code, bool control, bool shift);
    size_t IndexAt(Vec2 pixel) const;
    void Show();
    void Blink();

    std::string _text;
    Ref<Label> _label, _placeholder;
    Ref<Cursor> _cursor;
    size_t _caret = 0, _anchor = 0;  // bytes; what lies between them is selected
    float _caretX = 0, _anchorX = 0;
    double _shownAt = 0;
};

// Shows one of several options; a tap opens the list of them.
class Dropdown : public Selectable {
public:
    Event<int> Changed;
    void SetOptions(std::vector<std::string> options);  // the selection stays where it can, without a word
    int Selected() const { return _selected; }
    void Select(int index);
    void SelectSilently(int index);
    // The list is hidden until it opens. Its rows are made from the template, each a button with a label, in `rows` or
    // in the list itself.
    FIELDS_OF_BASE(Selectable, _label, _list, _rows, _row)

    void OnCreated() override;
    void OnDisabled() override;
    void OnPointerClick(const PointerEvent&) override;

private:
    void Open();
    void Close();
    void Show();

    std::vector<std::string> _options;
    int _selected = 0;
    Ref<Label> _label;
    Ref<Node> _list, _rows;
    TemplateRef _row;
    Ref<Node> _cover;  // lies over everything while the list is open; a tap on it closes the list
    std::vector<Ref<Node>> _made;
};

// A window on content that is larger. The content's anchored position is 0 at the top and grows as one scrolls down;
// sideways it is 0 at the left and falls. Ends give way a little and spring back.
class ScrollView : public Component, public IDragTarget {
public:
    Event<Vec2> Scrolled;  // by drag, glide, wheel or code: 0..1 from the lower left
    bool vertical = true, horizontal = false;
    bool centred = false;  // content that is shorter than the window stands in its middle
    Color edge = kClear;   // a line over where the content goes out of sight at its beginning, like the edge of a shelf
    Ref<Rectangle> Content() const { return _content; }
    Ref<Rectangle> Viewport() const { return _viewport; }
    float VerticalPosition() const;  // 1 at the top, 0 at the bottom
    void SetVerticalPosition(float position);
    void StopGliding() { _velocity = {}; }
    void Reveal(Rectangle& part);  // with the next layout; what can be seen already moves nothing
    FIELDS(vertical, horizontal, centred, edge, _content, _viewport)

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    bool OnDragPressed(const PointerEvent&) override;
    bool TakesDrag(Vec2 way) const override;
    void OnDragBegin(const PointerEvent&) override;
    void OnDrag(const PointerEvent&) override;
    void OnDragEnd(const PointerEvent&) override;
    bool OnScroll(const PointerEvent&) override;

    // Once a frame after the layout: all lists glide, spring back and tell of it. True when one has moved.
    static bool MoveAll();

private:
    bool Move(float seconds);
    Vec2 Room() const;  // how far the content can go
    Vec2 Offset() const;
    void SetOffset(Vec2 offset);
    Vec2 WayTo(const Rectangle& part) const;
    void ShowEdge();

    Ref<Rectangle> _content, _viewport;  // the viewport clips
    Ref<Rectangle> _wanted;              // to be revealed
    Ref<Image> _edge;
    float _start = 0;             // how far below the window's upper edge the content begins
    Vec2 _velocity;               // canvas units a second
    Vec2 _told, _room;            // what Scrolled last spoke of
    Vec2 _dragged, _lastDragged;  // where the finger wants it
    bool _isDragged = false;
};

}  // namespace quenrel
