/*
 * Fills the tile from a config and a title; its picture comes separately, through Render. A click
 * passes on the config held at that moment, so a tile constructed again reports its newest one.
 */
#include "Game/DrawingLibrary/Tiles/PreviewItemView.h"

namespace quenrel {

void PreviewItemView::Construct(const PreviewItemConfig* itemConfig, const std::string& displayTitle,
                                ILocalizedTextApplier* textApplier) {
    _itemConfig = itemConfig;
    if (_window && !_windowPaints.empty()) {
        _window->paint = _windowPaints[static_cast<size_t>(GetNode().SiblingIndex()) % _windowPaints.size()];
    }
    // Stands after the paints, because black replaces the window's colour chosen above.
    if (itemConfig && itemConfig->neon) {
        if (_back) _back->paint = kBlack, _back->crescent = 0;
        if (_window) _window->paint = kBlack;
        if (_text) _text->SetColor({0, 1, 0});
    }
    textApplier->SetRaw(_text.Get(), displayTitle.empty() && itemConfig ? itemConfig->title : displayTitle);
}

void PreviewItemView::Render(std::shared_ptr<Sprite> sprite) {
    if (_icon) _icon->SetSprite(std::move(sprite));
}

void PreviewItemView::OnStarted() {
    if (_button) _button->Clicked.Subscribe(this, [this] { Click.Raise(_itemConfig); });
}

}  // namespace quenrel
