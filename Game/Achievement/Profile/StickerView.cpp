/*
 * Shows one sticker in one of three states: earned, locked or in progress. Init stores the
 * coloured sprite and resets the progress display; the setters then choose bar and text and leave
 * card, icon and tilt to LookEarned. Parts that aren't assigned are skipped.
 */
#include "Game/Achievement/Profile/StickerView.h"

#include <fmt/format.h>

#include "Engine/Graphics/SvgSprite.h"

namespace quenrel {

namespace {

// What isn't earned yet hasn't been coloured in yet: pale lines on white, without shadow and cheeks.
constexpr const char* kOutlinesOnly = R"(
    [fill]:not([fill="none"]) { fill: #fff !important }
    [fill]:not([fill="none"])[fill="#232B7A"] { fill: #8FA0D0 !important }
    [stroke]:not([stroke="#fff"]) { stroke: #8FA0D0 !important }
    [opacity], path[fill="#FF8FBF"] { display: none !important })";

}  // namespace

void StickerView::Init(std::shared_ptr<Sprite> sprite, const std::string& title) {
    _sticker = std::move(sprite);
    if (_icon) {
        _icon->SetEnabled(_sticker != nullptr);
        _icon->SetSprite(_sticker);
    }
    if (_title) _title->SetText(title);
    if (_progress) _progress->GetNode().SetActive(false);
    if (_progressText) _progressText->SetText("");
}

void StickerView::SetUnlocked() {
    LookEarned(true);
    if (_progress) _progress->GetNode().SetActive(false);
    if (_progressText) _progressText->SetText("100%");
}

void StickerView::SetLocked() {
    LookEarned(false);
    if (_progress) _progress->GetNode().SetActive(false);
}

void StickerView::SetProgress(int current, int target) {
    if (!_progress || !_progressText) return;
    // Keeps the division below from meeting a zero. With 3 of 10 the bar stands at 0.3 and the
    // text reads "3/10".
    target = std::max(target, 1);
    const float share = Clamp01(static_cast<float>(current) / static_cast<float>(target));
    const bool complete = share >= 0.999f;
    _progress->GetNode().SetActive(true);
    _progress->SetValue(share);
    if (_fill) _fill->SetColor(complete ? _completeTint : _inProgressTint);
    _progressText->SetText(complete ? "100%" : fmt::format("{}/{}", current, target));
    LookEarned(complete);
}

void StickerView::LookEarned(bool earned) {
    // Colour and tilt follow from the place among the siblings, so a sticker looks the same each
    // time as long as the order stays. At index 5 the tilt is kTilts[1], which is -4.
    const auto place = static_cast<size_t>(GetNode().SiblingIndex());
    // Without slot colours an earned sticker keeps the empty slot's paint, and the modulo is never
    // taken by zero.
    if (_card) _card->paint = earned && !_slotColors.empty() ? _slotColors[place % _slotColors.size()] : _emptySlot;
    if (!_icon) return;
    _icon->SetSprite(earned ? _sticker : Restyled(_sticker, kOutlinesOnly));
    _icon->SetColor(earned ? _unlockedTint : _lockedTint);
    constexpr float kTilts[] = {5, -4, 7, -6};  // stuck in by hand
    _icon->GetNode().SetLocalRotation(Quat::AboutZ(earned ? kTilts[place % std::size(kTilts)] : 0));
}

}  // namespace quenrel
