/*
 * Fills one level's card with its title, picture and colours, and passes its button's click on.
 */
#include "Game/DadiZaze/Hud/DadiZazeModeItemView.h"

namespace quenrel {

void DadiZazeModeItemView::Setup(const DadiZazeLevelConfig& cfg, const std::string& displayTitle) {
    if (_title) _title->SetText(displayTitle.empty() ? cfg.displayName : displayTitle);
    if (_image) {
        _image->SetSprite(Sprite::Load(cfg.previewPath));
        // Without a sprite the image is switched off.
        _image->SetEnabled(_image->GetSprite() != nullptr);
    }
    // The level's enum value is the index into both colour lists; a level beyond a list's end
    // keeps the template's colour.
    const auto level = static_cast<size_t>(cfg.levelId);
    if (_window && level < _windowColors.size()) _window->paint = _windowColors[level];
    if (_hill && level < _hillColors.size()) _hill->SetColor(_hillColors[level]);
    if (_playBtn) {
        _playBtn->GetNode().SetName("BattleLevel_" + cfg.Id());
        _playBtn->Clicked.Subscribe(this, [this] { PlayClicked.Raise(); });
    }
}

}  // namespace quenrel
