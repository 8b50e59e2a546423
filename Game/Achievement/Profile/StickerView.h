#pragma once

#include "Engine/UI/Widgets.h"

namespace quenrel {

// One place in the album: a sticker that was earned, or how far away it still is.
class StickerView : public Component {
public:
    void Init(std::shared_ptr<Sprite> sprite, const std::string& title);
    void SetUnlocked();
    void SetLocked();
    void SetProgress(int current, int target);

    FIELDS(_icon, _title, _progress, _fill, _progressText, _card, _lockedTint, _unlockedTint, _inProgressTint,
           _completeTint, _emptySlot, _slotColors)

private:
    void LookEarned(bool earned);

    std::shared_ptr<Sprite> _sticker;
    Ref<Image> _icon;
    Ref<Label> _title;
    Ref<Slider> _progress;
    Ref<Graphic> _fill;
    Ref<Label> _progressText;
    Ref<Card> _card;
    Color _lockedTint{0.35f, 0.35f, 0.35f, 1};
    Color _unlockedTint = kWhite;
    Color _inProgressTint{1, 0.83f, 0.3f, 1};
    Color _completeTint{0.24f, 0.78f, 0.38f, 1};
    Color _emptySlot = kWhite;
    std::vector<Color> _slotColors;  // behind earned stickers, in turn
};

}  // namespace quenrel
