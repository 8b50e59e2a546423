// What the boxes of all result screens have in common, the player's own and the opponents'.
#pragma once

#include "Engine/UI/Graphic.h"

namespace quenrel {

class ILocalizationService;
class ILocalizedTextApplier;

// Writes a box's heading and its value. A missing label is skipped.
struct StatTexts {
    ILocalizationService* localization = nullptr;
    ILocalizedTextApplier* applier = nullptr;

    void SetTime(Label* text, int seconds) const;
    void SetLines(Label* text, int count) const;
    void SetAccuracy(Label* text, float accuracy) const;  // 0..1
    void SetExperience(Label* text, int total) const;
};

// Whether a box or panel of this width shows icons. A narrow one holds only its texts.
inline bool HasRoomForIcons(const Rectangle& box) { return box.Size().x >= 280; }

// Shows or hides the node "Icon" next to the text, which then begins `besideIcon` from the left or stands in the
// middle.
void ShowStatIcon(Label* text, bool isShown, float besideIcon);

}  // namespace quenrel
