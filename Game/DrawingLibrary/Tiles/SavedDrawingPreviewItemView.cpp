/*
 * Keeps one card in step with the drawing it is bound to. BindVirtualized changes the id, blanks
 * the picture and counts up the bind version, by which a late preview can be told before it goes
 * to RenderOwned. Clicks carry the current id, and a card without one stays silent.
 */
#include "Game/DrawingLibrary/Tiles/SavedDrawingPreviewItemView.h"

namespace quenrel {

void SavedDrawingPreviewItemView::OnCreated() {
    // Read before a neon binding can paint the card black; SetNeon(false) goes back to it.
    if (_back) _initialBackColor = _back->paint;
    const auto raise = [this](const Event<const std::string&>& event) {
        if (!_drawingId.empty()) event.Raise(std::string(_drawingId));  // a copy: a handler may bind the card anew
    };
    if (_button) _button->Clicked.Subscribe(this, [this, raise] { raise(Click); });
    if (_optionsButton) _optionsButton->Clicked.Subscribe(this, [this, raise] { raise(DetailsRequested); });
}

int SavedDrawingPreviewItemView::BindVirtualized(const std::string& drawingId, bool neon) {
    _drawingId = drawingId;
    SetNeon(neon);
    RenderOwned(nullptr);
    // Unbinding counts too, so a preview still on its way to an emptied card is out of date.
    return ++_bindVersion;
}

void SavedDrawingPreviewItemView::SetNeon(bool neon) {
    if (_back) _back->paint = neon ? kBlack : _initialBackColor;
}

void SavedDrawingPreviewItemView::RenderOwned(std::shared_ptr<Sprite> sprite) {
    if (!_icon) return;
    // Comes before the next line, whose move leaves the pointer null.
    _icon->SetEnabled(sprite != nullptr);
    _icon->SetSprite(std::move(sprite));
}

void SavedDrawingPreviewItemView::SetPlace(int index) {
    const auto place = static_cast<size_t>(index);
    GetNode().SetName("SavedDrawing_" + std::to_string(index));
    if (_optionsButton) _optionsButton->GetNode().SetName("OptionsButton_" + std::to_string(index));
    if (_back && !_tilts.empty()) _back->GetNode().SetLocalRotation(Quat::AboutZ(_tilts[place % _tilts.size()]));
    if (!_tape || _tapePaints.empty()) return;
    _tape->paint = _tapePaints[place % _tapePaints.size()];
    if (Card* options = _optionsButton ? _optionsButton->GetNode().Get<Card>() : nullptr) options->paint = _tape->paint;
}

}  // namespace quenrel
