/*
 * Edits one line of UTF-8 text through a caret and an anchor, both byte offsets; when they are
 * equal nothing is selected. OnUpdate of the focused field takes typed text, then keys, then
 * presses elsewhere. What the user edits goes through Replace, which raises Changed and enforces
 * the limit, and Show then brings label, placeholder and cursor in line. All fields share
 * gFocused, so one at most has the focus, and it asks the devices for text while it does.
 */
#include "Engine/Base/Text.h"
#include "Engine/Base/Time.h"
#include "Engine/UI/Devices.h"
#include "Engine/UI/Placing.h"
#include "Engine/UI/Widgets.h"

namespace quenrel {

namespace {

// As the window's devices name them.
enum class Key {
    Backspace = 8,
    Enter = 13,
    Escape = 27,
    A = 'a',
    C = 'c',
    X = 'x',
    Delete = 127,
    Insert = 0x40000049,
    Home = 0x4000004A,
    End = 0x4000004D,
    Right = 0x4000004F,
    Left = 0x40000050,
    PadEnter = 0x40000058,
};

constexpr float kCaretWidth = 5, kCaretHeight = 1.2f;  // the height is a share of the text's size
constexpr double kBlink = 0.5, kDoubleClick = 0.4;

size_t Before(const std::string& text, size_t index) {
    // Continuation bytes of UTF-8 look like 10xxxxxx and are stepped over, so that no code point
    // is split: in "aé", three bytes long, 3 goes to 1. At 0 it stays.
    while (index > 0 && (static_cast<unsigned char>(text[--index]) & 0xC0) == 0x80) {
    }
    return index;
}
size_t After(const std::string& text, size_t index) {
    // The index must not lie past the end, or substr throws; the end itself is returned unchanged.
    std::string_view rest = std::string_view(text).substr(index);
    if (!rest.empty()) NextCodePoint(rest);
    return text.size() - rest.size();
}

// One letter or one word further, whichever way `step` goes.
size_t Next(const std::string& text, size_t index, size_t (*step)(const std::string&, size_t), bool word) {
    if (!word) return step(text, index);
    bool isInWord = false;
    // Ends when a step no longer moves, or at the edge of a word once one was entered. In "ab,
    // cd", going right, 0 stops at 2 and 2 at 6; going left, 6 stops at 4.
    for (size_t next; (next = step(text, index)) != index; index = next) {
        std::string_view passed = std::string_view(text).substr(std::min(index, next));
        const bool isLetter = IsLetterOrNumber(NextCodePoint(passed));
        if (isInWord && !isLetter) break;
        isInWord = isLetter;
    }
    return index;
}

// The window's shortcuts for the clipboard have two spellings each. Pasting arrives as typed text.
bool IsCut(Key key, bool control, bool shift) { return (control && key == Key::X) || (shift && key == Key::Delete); }
bool IsCopy(Key key, bool control) { return control && (key == Key::C || key == Key::Insert); }

Ref<InputField> gFocused;
double gLastPress = 0;  // in that field

}  // namespace

// The caret, or what lies behind the letters that are selected.
class InputField::Cursor : public Graphic {
public:
    float from = 0, to = 0, height = 0;
    void Show(float newFrom, float newTo, float newHeight) {
        // While the field is focused this is called once a frame or more, so only a real
        // difference counts as a change.
        if (from == newFrom && to == newTo && height == newHeight) return;
        from = newFrom, to = newTo, height = newHeight;
        Changed();
    }

protected:
    void Fill(UiMesh& mesh, float) override {
        if (height <= 0) return;
        const Rect area = Area();
        const bool isCaret = from == to;
        const float left = std::min(from, to) - (isCaret ? kCaretWidth / 2 : 0);
        const Rect bar{area.x + left, area.Center().y - height / 2, isCaret ? kCaretWidth : std::abs(to - from),
                       height};
        mesh.AddRounded(bar, {isCaret ? kCaretWidth / 2 : 8}, isCaret ? kInk : kChosenPaint);
    }
};

void InputField::OnCreated() {
    if (_label) {
        // Text is shown just as typed, so that byte offsets in _text also fit the label.
        _label->markup = false;
        _label->wraps = false;
        // Behind the letters, in the same place.
        const Node& text = _label->GetNode();
        const Rectangle& place = *Rectangle::Of(text);
        Node& node = Node::Create("Cursor", text.Parent());
        node.Add<Rectangle>().SetPlace(
            Placing{place.AnchorMin(), place.AnchorMax(), place.OffsetMin(), place.OffsetMax()});
        node.SetSiblingIndex(text.SiblingIndex());
        _cursor = &node.Add<Cursor>();
    }
    Show();
}

bool InputField::IsFocused() const { return gFocused == this; }

void InputField::Focus() {
    if (!IsInteractable()) return;
    // The other field lets go first: its Unfocus works only while gFocused still points to it, and
    // it clears wantsText, which is set below.
    if (gFocused && gFocused != this) gFocused->Unfocus();
    gFocused = this;
    Devices::Current().wantsText = true;
    Devices::Current().wantsLatin = latin;
    _anchor = 0;
    _caret = _text.size();
    Show();
}

void InputField::Unfocus() {
    if (!IsFocused()) return;
    gFocused = nullptr;
    Devices::Current().wantsText = false;
    Show();
}

void InputField::OnDisabled() {
    Unfocus();
    Selectable::OnDisabled();
}

void InputField::SetSilently(std::string text) {
    _text = std::move(text);
    _caret = _anchor = _text.size();
    Show();
}

void InputField::SetText(std::string text) {
    if (text == _text) return;
    SetSilently(std::move(text));
    Changed.Raise(_text);
}

void InputField::Replace(size_t from, size_t to, const std::string& with) {
    if (from == to && with.empty()) return;
    _text.replace(from, to - from, with);
    _caret = _anchor = from + with.size();
    // Handlers get a copy, since they may set the text while they run; it also tells afterwards
    // whether they did.
    const std::string edited = _text;
    Changed.Raise(edited);
    // A handler that only put capitals for small letters hasn't meant to move the caret.
    if (_text != edited && ToUpperInvariant(edited) == _text && _text.size() == edited.size()) {
        // SetText has put the caret at the end. With x typed after the a of "abc" and a handler
        // that makes "AXBC" of it, the caret returns from 4 to 2.
        _caret = _anchor = from + with.size();
    }
    std::string_view rest = _text;
    for (int i = 0; i < characterLimit && !rest.empty(); ++i) NextCodePoint(rest);
    if (characterLimit > 0 && !rest.empty()) {
        // The limit counts code points, not bytes: 3 makes "abc" of "abcde". This raises Changed a
        // second time.
        SetText(_text.substr(0, _text.size() - rest.size()));
    }
    Show();
}

void InputField::OnPointerDown(const PointerEvent& event) {
    Selectable::OnPointerDown(event);
    if (!IsInteractable()) return;
    // Taken before Focus, which selects everything and so moves the caret that a double press is
    // compared with. A double press then keeps that selection.
    const size_t index = IndexAt(event.position);
    const double sinceLast = Time::UnscaledNow() - std::exchange(gLastPress, Time::UnscaledNow());
    const bool isDouble = IsFocused() && sinceLast < kDoubleClick && index == _caret;
    Focus();
    if (!isDouble) _anchor = _caret = index;
    Show();
}

void InputField::OnDrag(const PointerEvent& event) {
    if (!IsFocused()) return;
    _caret = IndexAt(event.position);
    Show();
}

size_t InputField::IndexAt(Vec2 pixel) const {
    if (!_label || _text.empty()) return 0;
    const Rectangle& area = *Rectangle::Of(_label->GetNode());
    return _label->IndexAt(area.ScreenToLocal(pixel).x - area.LocalRect().x);
}

void InputField::OnUpdate() {
    if (!IsFocused()) return;
    if (!IsInteractable()) return Unfocus();
    const Devices& devices = Devices::Current();
    if (!devices.typed.empty()) Replace(std::min(_caret, _anchor), std::max(_caret, _anchor), devices.typed);
    for (const Devices::Key& key : devices.keys) {
        OnKey(key.code, key.control, key.shift);
        // Escape, Enter or a handler may have ended the focus; the keys that are left are dropped
        // then.
        if (!IsFocused()) return;
    }
    // Who taps elsewhere has finished.
    const auto isElsewhere = [this](bool pressed, Vec2 pixel) {
        return pressed && !Rectangle::Of(GetNode())->ContainsScreenPoint(pixel);
    };
    bool leaves = isElsewhere(devices.mouse.leftPressed, devices.mouse.position) ||
                  isElsewhere(devices.pen.pressed, devices.pen.position);
    for (const Touch& touch : devices.touches) leaves |= isElsewhere(touch.phase == TouchPhase::Began, touch.position);
    if (leaves) return Unfocus();
    Blink();
}

void InputField::OnKey(int code, bool control, bool shift) {
    const size_t from = std::min(_caret, _anchor), to = std::max(_caret, _anchor);
    const auto key = static_cast<Key>(code);
    // Comes before the switch, where Shift+Delete would delete the selection without copying it.
    if (const bool cuts = IsCut(key, control, shift); from != to && (cuts || IsCopy(key, control))) {
        if (const auto& copy = Devices::Current().copy) copy(_text.substr(from, to - from));
        if (cuts) Replace(from, to, "");
        return;
    }
    const size_t before = Next(_text, _caret, Before, control), after = Next(_text, _caret, After, control);
    switch (key) {
        case Key::Backspace:
            return Replace(from == to ? before : from, to, "");
        case Key::Delete:
            return Replace(from, from == to ? after : to, "");
        case Key::Left:
            // Without shift a selection collapses to the side of the arrow: from 2 to 5, Left
            // gives 2 and Right gives 5.
            _caret = from == to || shift ? before : from;
            break;
        case Key::Right:
            _caret = from == to || shift ? after : to;
            break;
        case Key::Home:
            _caret = 0;
            break;
        case Key::End:
            _caret = _text.size();
            break;
        case Key::Escape:
            return Unfocus();
        case Key::Enter:
        case Key::PadEnter: {
            // The text is copied and the focus given up first, so a handler can change the text or
            // focus a field again without that being undone.
            const std::string text = _text;
            Unfocus();
            Submitted.Raise(text);
            return;
        }
        case Key::A:
            if (!control) return;
            _anchor = 0;
            _caret = _text.size();
            return Show();
        default:
            return;
    }
    // With shift the anchor stays, and the selection stretches to the new caret.
    if (!shift) _anchor = _caret;
    Show();
}

void InputField::Show() {
    if (_label) _label->SetText(_text);
    if (_placeholder) _placeholder->GetNode().SetActive(_text.empty());
    if (Card* card = GetNode().Get<Card>()) card->focused = IsFocused();
    if (!IsFocused() || !_label) return Blink();
    _caretX = _label->CaretAt(_caret);
    _anchorX = _anchor == _caret ? _caretX : _label->CaretAt(_anchor);
    // Blinking starts over, so the caret is visible right after an edit or a move.
    _shownAt = Time::UnscaledNow();
    Blink();
}

void InputField::Blink() {
    if (!_cursor) return;
    // Half a second on, half a second off: 0.3 s after the last change the caret shows, at 0.7 s
    // it doesn't, at 1.2 s it does again. A selection doesn't blink.
    const bool isOff = _caret == _anchor && std::fmod(Time::UnscaledNow() - _shownAt, 2 * kBlink) > kBlink;
    _cursor->Show(_anchorX, _caretX, IsFocused() && !isOff ? _label->size * kCaretHeight : 0);
}

}  // namespace quenrel
