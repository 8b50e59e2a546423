#include "Game/Multiplayer/Results/MultiplayerPlayerStatsUI.h"

#include "Engine/Base/Text.h"
#include "Engine/Tween/Tween.h"
#include "Game/Infrastructure/Localization/ILocalizedTextApplier.h"

namespace quenrel {

namespace {
constexpr float kBesideIcon = 76;
}

void MultiplayerPlayerStatsUI::SetName(const std::string& name, int fallbackIndex) {
    std::string shown(Trim(name));
    if (shown.empty()) shown = fallbackIndex < 0 ? "Player" : "Player " + std::to_string(fallbackIndex);
    _texts.applier->SetRaw(_nameText.Get(), _texts.applier->WrapLtrIfNeeded(shown));
}

void MultiplayerPlayerStatsUI::SetRaw(float accuracy, int seconds) {
    _texts.SetTime(_durationText.Get(), seconds);
    _texts.SetAccuracy(_accuracyText.Get(), accuracy);
}

void MultiplayerPlayerStatsUI::Show() {
    GetNode().SetActive(true);
    if (!_container || !_timeContainer || !_accuracyContainer || std::exchange(_isVisible, true)) return;
    const auto grow = [](Rectangle& part, float seconds) {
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

void MultiplayerPlayerStatsUI::OnLateUpdate() {
    if (!_container) return;
    for (const Ref<Label>& text : {_durationText, _accuracyText}) {
        ShowStatIcon(text.Get(), HasRoomForIcons(*_container), kBesideIcon);
    }
}

}  // namespace quenrel
