#pragma once

#include <functional>
#include <string>

#include "Engine/Tween/Tween.h"
#include "Engine/UI/Graphic.h"

namespace quenrel {

// Moves the status line of a match. The texts and their colours are its caller's. Whatever is played takes the place of
// what was playing.
class StatusTextAnimator : public Component {
public:
    // Seconds, canvas units and degrees.
    float _loadingSwayDur = 0.9f, _loadingMoveY = 10, _loadingRotZ = 2.5f, _loadingPulseAmp = 0.04f;
    float _loadingToCountdownOutDur = 0.22f, _countdownGapBefore = 0.11f;
    float _beatGap = 0.1f, _beatInDur = 0.5f, _beatOutDur = 0.35f;
    float _readyTiltZ = -3, _drawTiltZ = 3;
    float _statusInDur = 0.26f, _statusPopScale = 1.2f;
    float _readyMaxScale = 1.5f, _drawMaxScale = 2;
    FIELDS(_root, _label, _loadingSwayDur, _loadingMoveY, _loadingRotZ, _loadingPulseAmp, _loadingToCountdownOutDur,
           _countdownGapBefore, _beatGap, _beatInDur, _beatOutDur, _readyTiltZ, _drawTiltZ, _statusInDur,
           _statusPopScale, _readyMaxScale, _drawMaxScale)

    Node& Root() const { return _root ? *_root : GetNode(); }  // what moves; at rest it is at (0, 0)
    bool IsPlaying() const;

    void PlayLoading(const std::string& text, Color color);  // pops in, and sways without end
    void PlayError(const std::string& text, Color color);    // pops in, shakes and goes
    // Two beats; then it is hidden, and `onComplete` is called.
    Tween PlayCountdownReadyDraw(const std::string& readyText, Color readyColor, const std::string& drawText,
                                 Color drawColor, std::function<void()> onComplete);

    void KillAll();
    void Hide(bool deactivate);
    void EnsureVisible();
    void SetTextRaw(const std::string& text, Color color);
    void StopLoadingLoop(bool resetInstant);

private:
    void Rest(float scale);
    void StartLoadingLoop();
    Tween BuildBeatContinuous(const std::string& text, Color color, float tiltZ, float maxScale);
    Tween TiltTo(float degrees, float seconds) const;

    Ref<Node> _root;
    Ref<Label> _label;
    Tween _loadingLoopTween, _statusSeq, _countdownSeq;
};

}  // namespace quenrel
