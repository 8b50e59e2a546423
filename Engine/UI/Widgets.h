// Widgets that are touched.
#pragma once

#include <string>
#include <vector>

#include "Engine/Base/Event.h"
#include "Engine/UI/Graphic.h"
#include "Engine/UI/Pointer.h"

namespace quenrel {

// Not interactable: it stays where it is, looks disabled and swallows taps. Values set from code raise Changed too,
// on a real change; the ...Silently ones don't.
class Selectable : public Component, public IPointerTarget {
public:
    bool IsInteractable() const;  // its own switch and every Group above it
    void SetInteractable(bool interactable);
    FIELDS(_interactable)

    void OnPointerDown(const PointerEvent&) override;
    void OnPointerUp(const PointerEvent&) override;
    void OnPointerExit(const PointerEvent&) override;
    void OnPointerCancelled() override;
    void OnDisabled() override;

protected:
    // Pressed: moved down by the pool of its card; disabled: in the disabled colours.
    virtual void LookChanged();
    bool _interactable = true;
    bool _pressed = false;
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
    void OnPointerClick(const PointerEvent&) override;

private:
    bool _isOn = false;
    Ref<Node> _mark;  // shown while on
};

class Slider : public Selectable, public IDragTarget {
public:
    Event<float> Changed;
    float Value() const { return _value; }
    float Min() const { return _min; }
    float Max() const { return _max; }
    void SetRange(float min, float max);  // the value is clamped, without a word
    void SetValue(float value);           // clamped; whole numbers: halves to even
    void SetSilently(float value);
    enum class Direction { LeftToRight, RightToLeft, BottomToTop, TopToBottom };
    FIELDS_OF_BASE(Selectable, _min, _max, _value, _wholeNumbers, _direction, _fill, _handle)

    void OnPointerDown(const PointerEvent&) override;
    void OnDrag(const PointerEvent&) override;

private:
    float _min = 0, _max = 1, _value = 0;
    bool _wholeNumbers = false;
    Direction _direction = Direction::LeftToRight;
    Ref<Rectangle> _fill, _handle;  // stretched and moved along their parents
};

// Plain text on one line.
class InputField : public Selectable {
public:
    Event<const std::string&> Changed;
    Event<const std::string&> Submitted;
    const std::string& GetText() const { return _text; }
    void SetText(std::string text);
    void SetSilently(std::string text);
    void Focus();  // selects everything
    FIELDS_OF_BASE(Selectable, _text, characterLimit, _label, _placeholder)
    int characterLimit = 0;  // 0: none
    Ref<Label> Placeholder() const { return _placeholder; }

private:
    std::string _text;
    Ref<Label> _label, _placeholder;
};

class Dropdown : public Selectable {
public:
    Event<int> Changed;
    void SetOptions(std::vector<std::string> options);
    int Selected() const { return _selected; }
    void Select(int index);
    void SelectSilently(int index);

private:
    std::vector<std::string> _options;
    int _selected = 0;
};

// A window on content that is larger. The content moves up as one scrolls down.
class ScrollView : public Component, public IDragTarget {
public:
    Event<Vec2> Scrolled;  // by drag, glide, wheel or code
    bool vertical = true, horizontal = false;
    Ref<Rectangle> Content() const { return _content; }
    Ref<Rectangle> Viewport() const { return _viewport; }
    float VerticalPosition() const;  // 1 at the top, 0 at the bottom
    void SetVerticalPosition(float position);
    void StopGliding();
    FIELDS(vertical, horizontal, _content, _viewport)

private:
    Ref<Rectangle> _content, _viewport;  // the viewport clips
    Vec2 _velocity;
};

// Nothing below it is drawn or touched outside its rectangle.
class Clip : public Component {};

}  // namespace quenrel
