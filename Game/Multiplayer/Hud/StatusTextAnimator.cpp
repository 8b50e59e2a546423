/*
 * Animates one line of text: a loading text that pops in and then sways, an error that shakes and
 * goes, and a countdown of two beats. Everything moves the same root, so each new text first kills
 * what is running. The sequences are built in full beforehand, and what has to happen later, such
 * as changing the words or calling the owner, is a callback in them.
 */
#include "Game/Multiplayer/Hud/StatusTextAnimator.h"

#include "Engine/UI/Motion.h"

namespace quenrel {

bool StatusTextAnimator::IsPlaying() const {
    return _loadingLoopTween.IsRunning() || _statusSeq.IsRunning() || _countdownSeq.IsRunning();
}

// Leaves the text in the pose it has reached, so that the countdown can ease out from there; Hide
// resets it as well.
void StatusTextAnimator::KillAll() {
    _countdownSeq.Kill();
    _statusSeq.Kill();
    StopLoadingLoop(false);
}

void StatusTextAnimator::Hide(bool deactivate) {
    KillAll();
    Rest(0);
    if (deactivate) GetNode().SetActive(false);
}

void StatusTextAnimator::EnsureVisible() {
    GetNode().SetActive(true);
    if (Root().LocalScale().x <= 0.001f) Root().SetLocalScale({0, 0, 0});
}

void StatusTextAnimator::SetTextRaw(const std::string& text, Color color) {
    if (!_label) return;
    _label->SetColor(color);
    _label->SetText(text);
}

// Takes back the shift and the tilt too, which a sway or shake cut short would otherwise leave
// behind.
void StatusTextAnimator::Rest(float scale) {
    Rectangle::Of(Root())->SetAnchoredPosition({0, 0});
    Root().SetLocalRotation({});
    Root().SetLocalScale({scale, scale, scale});
}

Tween StatusTextAnimator::TiltTo(float degrees, float seconds) const {
    return RotateTo(Root(), {0, 0, degrees}, seconds).Ease(Easing::InOutSine);
}

// --- loading ------------------------------------------------------------------------------------------------------

void StatusTextAnimator::PlayLoading(const std::string& text, Color color) {
    EnsureVisible();
    Hide(false);
    SetTextRaw(text, color);
    // Grows to _statusPopScale, settles at 1, and only then starts the sway, which needs the text
    // at rest.
    _statusSeq = MakeSequence()
                     .Append(ScaleTo(Root(), _statusPopScale, _statusInDur).Ease(Easing::OutBack))
                     .Append(ScaleTo(Root(), 1, 0.08f))
                     .BoundTo(GetNode())
                     .OnComplete([this] { StartLoadingLoop(); });
}

void StatusTextAnimator::StartLoadingLoop() {
    StopLoadingLoop(true);
    // Shift, tilt and swelling run together, there and back without end, so this stops only when
    // it is killed.
    _loadingLoopTween =
        MakeSequence()
            .Append(MoveYTo(*Rectangle::Of(Root()), _loadingMoveY, _loadingSwayDur).Ease(Easing::InOutSine))
            .Join(TiltTo(_loadingRotZ, _loadingSwayDur))
            .Join(ScaleTo(Root(), 1 + _loadingPulseAmp, _loadingSwayDur).Ease(Easing::InOutSine))
            .Loops(-1, LoopMode::Yoyo)
            .BoundTo(GetNode());
}

void StatusTextAnimator::StopLoadingLoop(bool resetInstant) {
    _loadingLoopTween.Kill();
    // Also ends any other animation that works on the root directly.
    KillTweens(&Root());
    if (resetInstant) Rest(1);
}

void StatusTextAnimator::PlayError(const std::string& text, Color color) {
    EnsureVisible();
    Hide(false);
    SetTextRaw(text, color);
    // Nothing follows at the end: the text is left at scale 0 with its node still active.
    _statusSeq = MakeSequence()
                     .Append(ScaleTo(Root(), 1.15f, 0.16f).Ease(Easing::OutBack))
                     .Append(ScaleTo(Root(), 1, 0.06f))
                     .Join(ShakePosition(Root(), 0.35f, {10, 10, 0}, 14, 90))
                     .AppendInterval(1.1f)
                     .Append(ScaleTo(Root(), 0, 0.18f).Ease(Easing::InBack))
                     .BoundTo(GetNode());
}

// --- the countdown ------------------------------------------------------------------------------------------------

Tween StatusTextAnimator::PlayCountdownReadyDraw(const std::string& readyText, Color readyColor,
                                                 const std::string& drawText, Color drawColor,
                                                 std::function<void()> onComplete) {
    EnsureVisible();
    KillAll();  // a loading text that is still popping in, too: its sway would end the countdown, and no match begin
    const float out = _loadingToCountdownOutDur;
    // The old text shrinks and straightens, then come a gap, the first beat, another gap and the
    // second beat. A negative _beatGap counts as none.
    _countdownSeq = MakeSequence()
                        .Append(ScaleTo(Root(), 0, out).Ease(Easing::InOutSine))
                        .Join(TiltTo(0, out))
                        .Join(MoveTo(*Rectangle::Of(Root()), {0, 0}, out).Ease(Easing::InOutSine))
                        .AppendInterval(_countdownGapBefore)
                        .Append(BuildBeatContinuous(readyText, readyColor, _readyTiltZ, _readyMaxScale))
                        .AppendInterval(std::max(_beatGap, 0.0f))
                        .Append(BuildBeatContinuous(drawText, drawColor, _drawTiltZ, _drawMaxScale))
                        .BoundTo(GetNode())
                        .OnComplete([this, onComplete = std::move(onComplete)] {
                            // Hidden before the callback, so that a text which the callback puts
                            // up isn't wiped out again.
                            Hide(true);
                            if (onComplete) onComplete();
                        });
    return _countdownSeq;
}

Tween StatusTextAnimator::BuildBeatContinuous(const std::string& text, Color color, float tiltZ, float maxScale) {
    Tween beat = MakeSequence();
    // The scale is read while the sequence is built, not when the beat plays. If a loading text is
    // visible then, both beats get this shrink, which makes the countdown 2 * 0.1 = 0.2 s longer.
    if (Root().LocalScale().x > 0.01f) beat.Append(ScaleTo(Root(), 0, 0.1f).Ease(Easing::InBack)).Join(TiltTo(0, 0.1f));
    return beat
        .AppendCallback([this, text, color] {
            // Done in a callback because both beats are built at once; set directly, the second
            // text would replace the first before it was seen. The scale is 0 here, so the change
            // of words doesn't show.
            SetTextRaw(text, color);
            Rest(0);
        })
        .Append(ScaleTo(Root(), maxScale, _beatInDur).Ease(Easing::OutCubic))
        .Join(TiltTo(tiltZ, _beatInDur).Ease(Easing::OutSine))
        .Append(ScaleTo(Root(), 0, _beatOutDur).Ease(Easing::InCubic))
        .Join(TiltTo(0, _beatOutDur));
}

}  // namespace quenrel
