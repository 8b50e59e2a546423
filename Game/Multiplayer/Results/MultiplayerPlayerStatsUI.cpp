/*
 * Fills an opponent's panel, grows it into view and refits it when its width changes. Construct
 * has to come before SetName and SetRaw, which write through `_texts`. Show and OnLateUpdate each
 * keep a flag, so that the growing and the refitting happen once per change and not on each call.
 */
#include "Game/Multiplayer/Results/MultiplayerPlayerStatsUI.h"

#include "Engine/Base/Text.h"
#include "Engine/Tween/Tween.h"
#include "Game/Infrastructure/Localization/ILocalizedTextApplier.h"

namespace quenrel {

namespace {
constexpr float kBesideIcon = 76;
constexpr Vec2 kFigureAside{4, 18}, kFigureSmaller{22, 22}, kNameWider{48, 0};
}  // namespace

void MultiplayerPlayerStatsUI::SetName(const std::string& name, int fallbackIndex) {
    std::string shown(Trim(name));
    // With index 2 a name of spaces becomes "Player 2", with -1 just "Player".
    if (shown.empty()) shown = fallbackIndex < 0 ? "Player" : "Player " + std::to_string(fallbackIndex);
    _texts.applier->SetRaw(_nameText.Get(), _texts.applier->WrapLtrIfNeeded(shown));
}

void MultiplayerPlayerStatsUI::SetRaw(float accuracy, int seconds) {
    _texts.SetTime(_durationText.Get(), seconds);
    _texts.SetAccuracy(_accuracyText.Get(), accuracy);
}

void MultiplayerPlayerStatsUI::Show() {
    GetNode().SetActive(true);
    // The exchange stands last, so the flag is set only when all three boxes exist. OnDisabled
    // clears it, and the next Show grows them again.
    if (!_container || !_timeContainer || !_accuracyContainer || std::exchange(_isVisible, true)) return;
    const auto grow = [](Rectangle& part, float seconds) {
        // Runs while the sequence is being built, so all three are at zero from the start. The
        // accuracy box follows at 0.7 seconds and the time box at 1.3.
        part.GetNode().SetLocalScale({0, 0, 0});
        return ScaleTo(part.GetNode(), 1, seconds).Ease(Easing::OutBack);
    };
    MakeSequence()
        .Append(grow(*_container, 0.6f))
        .AppendInterval(0.1f)
        .Append(grow(*_accuracyContainer, 0.5f))
        .AppendInterval(0.1f)
        .Append(grow(*_timeContainer, 0.5f))
        .BoundTo(GetNode());
}

// On a narrow panel the name needs the whole width, and the figure gets out of its way.
void MultiplayerPlayerStatsUI::OnLateUpdate() {
    if (!_container || !_figure || !_nameText || HasRoomForIcons(*_container) == _isWide) return;
    _isWide = !_isWide;
    for (const Ref<Label>& text : {_durationText, _accuracyText}) ShowStatIcon(text.Get(), _isWide, kBesideIcon);
    // The shifts below are relative, so each flip must undo the last one exactly. Going narrow
    // moves the figure by (4, 18), shrinks it by 22 each way and widens the name by 48; going wide
    // takes the same amounts back.
    const float toNarrow = _isWide ? -1 : 1;
    _figure->SetAnchoredPosition(_figure->AnchoredPosition() + kFigureAside * toNarrow);
    _figure->SetSizeDelta(_figure->SizeDelta() - kFigureSmaller * toNarrow);
    Rectangle& name = *Rectangle::Of(_nameText->GetNode());
    name.SetOffsets(name.OffsetMin(), name.OffsetMax() + kNameWider * toNarrow);
}

}  // namespace quenrel
