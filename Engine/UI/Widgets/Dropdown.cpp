/*
 * Shows the selected option and, while open, one row per option made from a template. OnCreated
 * prepares a cover behind the list that catches taps elsewhere; Open fills and shows the list,
 * Close destroys the rows and hides both. The rows' handlers hold plain indices into _options, so
 * the list closes before the options change.
 */
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Widgets.h"

namespace quenrel {

namespace {

constexpr int kOnTop = 10000;
constexpr Vec2 kEverywhere{10000, 10000};

}  // namespace

void Dropdown::OnCreated() {
    Show();
    if (!_list) return;
    // Both lie above everything else, and outside every window.
    Node& cover = MakeUiNode("Cover", GetNode());
    Rectangle::Of(cover)->SetSize(kEverywhere);
    cover.Add<Canvas>().order = kOnTop;
    cover.Add<Button>().Clicked.Subscribe(this, [this] { Close(); });
    cover.SetActive(false);
    _cover = &cover;
    // One above the cover, or the cover would catch the taps meant for the rows.
    _list->GetOrAdd<Canvas>().order = kOnTop + 1;
    _list->SetActive(false);
}

void Dropdown::OnDisabled() {
    Close();
    Selectable::OnDisabled();
}

void Dropdown::SetOptions(std::vector<std::string> options) {
    Close();
    _options = std::move(options);
    SelectSilently(_selected);
}

void Dropdown::Select(int index) {
    const int before = _selected;
    // Compared after clamping: with three options and 2 selected, Select(9) ends at 2 and raises
    // nothing.
    SelectSilently(index);
    if (_selected != before) Changed.Raise(_selected);
}

void Dropdown::SelectSilently(int index) {
    // Without options the upper bound is 0, not -1, so the range stays valid and the index is 0.
    _selected = std::clamp(index, 0, std::max(0, static_cast<int>(_options.size()) - 1));
    Show();
}

void Dropdown::Show() {
    if (_label) _label->SetText(_options.empty() ? "" : _options[static_cast<size_t>(_selected)]);
}

void Dropdown::OnPointerClick(const PointerEvent&) {
    if (IsInteractable() && !_options.empty()) Open();
}

void Dropdown::Open() {
    if (!_list || !_row || _list->IsActive()) return;
    Node& rows = _rows ? *_rows : *_list;
    for (int i = 0; i < static_cast<int>(_options.size()); ++i) {
        Node& row = _row->Instantiate(&rows);
        _made.push_back(&row);
        if (Label* label = row.GetBelow<Label>()) label->SetText(_options[static_cast<size_t>(i)]);
        if (Card* card = row.Get<Card>()) card->chosen = i == _selected;
        if (Button* button = row.GetBelow<Button>()) {
            button->Clicked.Subscribe(this, [this, i] {
                Close();
                Select(i);
            });
        }
    }
    _cover->SetActive(true);
    _list->SetActive(true);
}

void Dropdown::Close() {
    // _made is emptied first, so closing again finds no rows. A row may be gone already, hence the
    // check.
    for (const Ref<Node>& row : std::exchange(_made, {})) {
        if (row) row->Destroy();
    }
    if (_list) _list->SetActive(false);
    if (_cover) _cover->SetActive(false);
}

}  // namespace quenrel
