#include "Game/SoloDrawing/Result/MultiplayerMainPlayerStatsUI.h"

#include <fmt/format.h>

#include "Engine/UI/Motion.h"
#include "Game/Infrastructure/Localization/ILocalizedTextApplier.h"
#include "Game/Infrastructure/Localization/LocKeys.h"

namespace quenrel {

namespace {
constexpr float kDropHeight = 220, kDropSeconds = 0.5f;
constexpr float kRoomForIcon = 280, kBesideIcon = 84, kEdge = 20;

// A narrow box holds only its text.
void FitIcon(const Ref<Rectangle>& box, const Ref<Label>& text, const char* iconName = "Icon") {
    Node* icon = box ? box->GetNode().FindBelow(iconName) : nullptr;
    if (!icon || !text) return;
    const bool hasRoom = box->Size().x >= kRoomForIcon;
    const TextAlign align = hasRoom ? TextAlign::Left : TextAlign::Center;
    if (std::exchange(text->align, align) == align) return;
    icon->SetActive(hasRoom);
    Rectangle& place = *Rectangle::Of(text->GetNode());
    place.SetOffsets({hasRoom ? kBesideIcon : kEdge, place.OffsetMin().y}, place.OffsetMax());
}
}  // namespace

void MultiplayerMainPlayerStatsUI::Construct(ILocalizationService* localizationService,
                                             ILocalizedTextApplier* localizedTextApplier) {
    _localizationService = localizationService;
    _localizedTextApplier = localizedTextApplier;
}

void MultiplayerMainPlayerStatsUI::SetBoxText(const Ref<Label>& text, const char* key, const char* fallback,
                                              const std::string& separator, const std::string& value) const {
    const std::string whole =
        _localizationService->GetRaw(key, fallback) + separator + _localizedTextApplier->WrapLtrIfNeeded(value);
    _localizedTextApplier->SetRaw(text.Get(), _localizationService->PostProcessPublic(key, whole));
}

void MultiplayerMainPlayerStatsUI::SetRaw(float accuracy, int durationInSec, int lineCount) {
    namespace Keys = LocKeys::Multiplayer;
    const std::string time = fmt::format("{:02}:{:02}", durationInSec / 60 % 60, durationInSec % 60);
    SetBoxText(_durationText, Keys::StatsTime, "Time", ":\n", time);
    SetBoxText(_linesText, Keys::StatsLines, "Lines", ":\n", std::to_string(lineCount));
    SetBoxText(_accuracyText, Keys::StatsAccuracy, "Accuracy", ":\n", fmt::format("{:.1f}%", accuracy * 100));
}

void MultiplayerMainPlayerStatsUI::SetTotalExperience(int total) {
    SetBoxText(_experienceText, LocKeys::MainMenu::XpShort, "XP", ": ", std::to_string(total));
}

void MultiplayerMainPlayerStatsUI::Show() {
    GetNode().SetActive(true);
    if (std::exchange(_isVisible, true)) return;
    if (!_timeContainer || !_linesContainer || !_accuracyContainer || !_experienceContainer) return;
    _showSeq = MakeSequence();
    for (const Ref<Rectangle>& box : {_linesContainer, _timeContainer, _accuracyContainer, _experienceContainer}) {
        box->GetNode().SetActive(false);
        Tween drop = Animate(kDropSeconds, [box](float y) { box->SetAnchoredPosition({0, y}); }, kDropHeight, 0);
        _showSeq.Append(drop.Ease(Easing::OutBounce).OnStart([box] { box->GetNode().SetActive(true); }));
    }
    _showSeq.BoundTo(GetNode());
}

// Several may come in a second: the number is right at once, and only its box pops.
void MultiplayerMainPlayerStatsUI::AnimateExperienceGain(int newExp) {
    SetTotalExperience(newExp);
    if (!_experienceContainer) return;
    Node& box = _experienceContainer->GetNode();
    KillTweens(&box);
    MakeSequence().Append(ScaleTo(box, 1.3f, 0.2f)).Append(ScaleTo(box, 1, 0.2f).Ease(Easing::InQuad)).BoundTo(box);
}

Vec2 MultiplayerMainPlayerStatsUI::GetExperienceContainerPosition() const {
    const Ref<Rectangle>& target = _experienceIcon ? _experienceIcon : _experienceContainer;
    return target ? target->WorldRect().Center() : Vec2{};
}

void MultiplayerMainPlayerStatsUI::OnLateUpdate() {
    FitIcon(_timeContainer, _durationText);
    FitIcon(_linesContainer, _linesText);
    FitIcon(_accuracyContainer, _accuracyText);
    FitIcon(_experienceContainer, _experienceText, "ExperienceIcon");
}

void MultiplayerMainPlayerStatsUI::OnDisabled() {
    _showSeq.Kill();
    _isVisible = false;
}

}  // namespace quenrel
