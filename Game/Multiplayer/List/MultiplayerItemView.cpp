/*
 * Shows one drawing on a tile that is bound many times over. Each binding first restores the
 * colours remembered from the template, then writes the new texts, and last puts the neon look on
 * top. Taps are passed on with the drawing bound at that time.
 */
#include "Game/Multiplayer/List/MultiplayerItemView.h"

namespace quenrel {

void MultiplayerItemView::OnCreated() {
    ApplyBaseLook();
    const auto raise = [this](const Event<const MultiplayerDrawingConfig*>& event) {
        // An unbound tile stays silent, so listeners never get a null drawing from a tap.
        if (_itemConfig) event.Raise(_itemConfig);
    };
    if (_button) _button->Clicked.Subscribe(this, [this, raise] { raise(Click); });
    if (_infoButton) _infoButton->Clicked.Subscribe(this, [this, raise] { raise(InfoClick); });
}

void MultiplayerItemView::BindVirtualized(const MultiplayerDrawingConfig* itemConfig,
                                          const std::string& localizedTitle) {
    _itemConfig = itemConfig;
    ApplyBaseLook();
    // Takes away the former drawing's picture, which would otherwise stay under the new title.
    Render(nullptr);
    if (_title) _title->SetText(!itemConfig ? "" : localizedTitle.empty() ? itemConfig->title : localizedTitle);
    if (_partCount) _partCount->SetText(itemConfig ? std::to_string(itemConfig->totalParts) : "");
    if (_infoButton) _infoButton->GetNode().SetActive(itemConfig && !itemConfig->authorName.empty());
    if (!itemConfig || !itemConfig->neon) return;
    if (_background) _background->paint = kBlack, _background->crescent = 0;
    if (_title) _title->SetColor({0, 1, 0});
}

void MultiplayerItemView::ApplyBaseLook() {
    // Read only once, before neon can overwrite anything; a later reading could take black and
    // green for the template's colours.
    if (!_baseLook) {
        _baseLook = BaseLook();
        if (_background) _baseLook->background = _background->paint, _baseLook->crescent = _background->crescent;
        if (_title) _baseLook->title = _title->GetColor();
        if (_partCount) _baseLook->partCount = _partCount->GetColor();
    }
    if (_background) _background->paint = _baseLook->background, _background->crescent = _baseLook->crescent;
    if (_title) _title->SetColor(_baseLook->title);
    if (_partCount) _partCount->SetColor(_baseLook->partCount);
}

void MultiplayerItemView::Render(std::shared_ptr<Sprite> sprite) {
    if (!_icon) return;
    _icon->SetEnabled(sprite != nullptr);
    _icon->SetSprite(std::move(sprite));
}

void MultiplayerItemView::SetPlaceInList(int index) {
    if (!_window || _windowPaints.empty()) return;
    const bool neon = _itemConfig && _itemConfig->neon;
    // Call this after binding, since neon wins over the place. With three paints, index 4 gets
    // paint 1.
    _window->paint = neon ? kBlack : _windowPaints[static_cast<size_t>(index) % _windowPaints.size()];
}

}  // namespace quenrel
