/*
 * Puts a heading, a separator and a value into one label, and moves such a label beside an icon or
 * into the middle. The setters only format the value; Write joins the parts and needs both service
 * pointers to be set, even when the label is missing.
 */
#include "Game/SoloDrawing/Result/StatBoxes.h"

#include <fmt/format.h>

#include "Engine/Scene/Node.h"
#include "Game/Infrastructure/Localization/ILocalizedTextApplier.h"
#include "Game/Infrastructure/Localization/LocKeys.h"

namespace quenrel {

namespace {

void Write(const StatTexts& texts, Label* text, const char* key, const char* fallback, const char* separator,
           const std::string& value) {
    const std::string whole =
        texts.localization->GetRaw(key, fallback) + separator + texts.applier->WrapLtrIfNeeded(value);
    texts.applier->SetRaw(text, texts.localization->PostProcessPublic(key, whole));
}

}  // namespace

void StatTexts::SetTime(Label* text, int seconds) const {
    Write(*this, text, LocKeys::Multiplayer::StatsTime, "Time", ":\n",
          fmt::format("{:02}:{:02}", seconds / 60 % 60, seconds % 60));
}

void StatTexts::SetLines(Label* text, int count) const {
    Write(*this, text, LocKeys::Multiplayer::StatsLines, "Lines", ":\n", std::to_string(count));
}

void StatTexts::SetAccuracy(Label* text, float accuracy) const {
    Write(*this, text, LocKeys::Multiplayer::StatsAccuracy, "Accuracy", ":\n", fmt::format("{:.1f}%", accuracy * 100));
}

void StatTexts::SetExperience(Label* text, int total) const {
    Write(*this, text, LocKeys::MainMenu::XpShort, "XP", ": ", std::to_string(total));
}

void ShowStatIcon(Label* text, bool isShown, float besideIcon) {
    const TextAlign align = isShown ? TextAlign::Left : TextAlign::Center;
    // The alignment also serves as memory of the last state, so a call in every frame ends at this
    // comparison until the choice changes.
    if (!text || std::exchange(text->align, align) == align) return;
    if (Node* icon = text->GetNode().Parent()->FindChild("Icon")) icon->SetActive(isShown);
    Rectangle& place = *Rectangle::Of(text->GetNode());
    // Without an icon the left offset mirrors the right one, which centres the text: a right
    // offset of -12 gives 12.
    place.SetOffsets({isShown ? besideIcon : -place.OffsetMax().x, place.OffsetMin().y}, place.OffsetMax());
}

}  // namespace quenrel
