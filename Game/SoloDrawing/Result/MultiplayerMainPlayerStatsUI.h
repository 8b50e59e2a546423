#pragma once

#include "Engine/Tween/Tween.h"
#include "Game/SoloDrawing/Result/StatBoxes.h"

namespace quenrel {

// How the player did: time, lines, accuracy and the experience there is now, each in a box of its own.
class MultiplayerMainPlayerStatsUI : public Component {
public:
    FIELDS(_timeContainer, _linesContainer, _accuracyContainer, _experienceContainer, _experienceIcon, _linesText,
           _durationText, _accuracyText, _experienceText)

    void Construct(ILocalizationService* localizationService, ILocalizedTextApplier* localizedTextApplier);
    void SetRaw(float accuracy, int durationInSec, int lineCount);
    void SetTotalExperience(int total);
    void Show();  // the boxes drop in, once
    void AnimateExperienceGain(int newExp);
    Vec2 GetExperienceContainerPosition() const;  // where experience flies to, in pixels of the screen

    void OnLateUpdate() override;  // the boxes' widths follow the window
    void OnDisabled() override;

private:
    Ref<Rectangle> _timeContainer, _linesContainer, _accuracyContainer, _experienceContainer;
    Ref<Rectangle> _experienceIcon;  // in its box: what flies there doesn't cover the number
    Ref<Label> _linesText, _durationText, _accuracyText, _experienceText;
    bool _isVisible = false;
    StatTexts _texts;
    Tween _showSeq, _blink;
};

}  // namespace quenrel
