/*
 * Fills four boxes with a player's numbers, drops them in one after another and fits their icons
 * to the window in the late updates. The numbers go through the StatTexts that Construct fills, so
 * Construct has to come before the setters and before AnimateExperienceGain. Show and OnDisabled
 * share a flag: the drop plays once, and again only after the component was disabled.
 */
#include "Game/SoloDrawing/Result/MultiplayerMainPlayerStatsUI.h"

#include "Engine/UI/Motion.h"

namespace quenrel {

namespace {
constexpr float kDropHeight = 220, kDropSeconds = 0.5f;
constexpr float kBesideIcon = 92;
constexpr float kOrbInset = 50, kOrbAbove = 36, kTextBelowOrb = 64;
}  // namespace

void MultiplayerMainPlayerStatsUI::Construct(ILocalizationService* localizationService,
                                             ILocalizedTextApplier* localizedTextApplier) {
    _texts = {localizationService, localizedTextApplier};
}

void MultiplayerMainPlayerStatsUI::SetRaw(float accuracy, int durationInSec, int lineCount) {
    _texts.SetTime(_durationText.Get(), durationInSec);
    _texts.SetLines(_linesText.Get(), lineCount);
    _texts.SetAccuracy(_accuracyText.Get(), accuracy);
}

void MultiplayerMainPlayerStatsUI::SetTotalExperience(int total) { _texts.SetExperience(_experienceText.Get(), total); }

void MultiplayerMainPlayerStatsUI::Show() {
    GetNode().SetActive(true);
    if (std::exchange(_isVisible, true)) return;
    if (!_timeContainer || !_linesContainer || !_accuracyContainer || !_experienceContainer) return;
    _showSeq = MakeSequence();
    // The drops are appended, so they follow each other: four of 0.5 s make 2 s. A box stays
    // hidden until its own drop begins, or it would stand at its place beforehand and then jump up
    // by 220.
    for (const Ref<Rectangle>& box : {_linesContainer, _timeContainer, _accuracyContainer, _experienceContainer}) {
        box->GetNode().SetActive(false);
        Tween drop = Animate(kDropSeconds, [box](float y) { box->SetAnchoredPosition({0, y}); }, kDropHeight, 0);
        _showSeq.Append(drop.Ease(Easing::OutBounce).OnStart([box] { box->GetNode().SetActive(true); }));
    }
    _showSeq.BoundTo(GetNode());
}

// Several may come in a second: the number is right at once, while it blinks and its box pops.
void MultiplayerMainPlayerStatsUI::AnimateExperienceGain(int newExp) {
    SetTotalExperience(newExp);
    if (!_experienceContainer || !_experienceText) return;
    Node& box = _experienceContainer->GetNode();
    KillTweens(&box);
    // Both steps name a fixed scale, so a pop that cuts off an earlier one still ends at 1.
    MakeSequence().Append(ScaleTo(box, 1.3f, 0.2f)).Append(ScaleTo(box, 1, 0.2f).Ease(Easing::InQuad)).BoundTo(box);
    Label& text = *_experienceText;
    if (_blink.IsRunning()) return;  // begun anew for every orb, it would keep the number faint
    _blink = MakeSequence().Append(FadeTo(text, 0.2f, 0.1f)).Append(FadeTo(text, 1, 0.1f)).BoundTo(text.GetNode());
}

Vec2 MultiplayerMainPlayerStatsUI::GetExperienceContainerPosition() const {
    const Ref<Rectangle>& target = _experienceIcon ? _experienceIcon : _experienceContainer;
    return target ? target->WorldRect().Center() : Vec2{};
}

void MultiplayerMainPlayerStatsUI::OnLateUpdate() {
    if (!_experienceContainer || !_experienceIcon || !_experienceText) return;
    const bool isWide = HasRoomForIcons(*_experienceContainer);
    for (const Ref<Label>& text : {_durationText, _linesText, _accuracyText, _experienceText}) {
        ShowStatIcon(text.Get(), isWide, kBesideIcon);
    }

    // The orb stays, for the others to fly to. In a narrow box it stands above its text.
    const Vec2 orb = isWide ? Vec2{kOrbInset, 0} : Vec2{_experienceContainer->Size().x / 2, kOrbAbove};
    // The orb's place tells whether the layout has changed; the text is touched only together with
    // it. A box 300 wide gives {50, 0} and an upper offset of -4, one 240 wide {120, 36} and -64.
    if (orb == _experienceIcon->AnchoredPosition()) return;
    _experienceIcon->SetAnchoredPosition(orb);
    Rectangle& text = *Rectangle::Of(_experienceText->GetNode());
    text.SetOffsets(text.OffsetMin(), {text.OffsetMax().x, isWide ? -4 : -kTextBelowOrb});
}

void MultiplayerMainPlayerStatsUI::OnDisabled() {
    _showSeq.Kill();
    // Completed, not killed: its last step leads to full opacity, and a blink cut off half way
    // could leave the number faint.
    _blink.Complete();
    _isVisible = false;
}

}  // namespace quenrel
