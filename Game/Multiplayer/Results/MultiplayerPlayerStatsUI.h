#pragma once

#include "Game/SoloDrawing/Result/StatBoxes.h"

namespace quenrel {

// How one opponent did: name, time and accuracy on a panel.
class MultiplayerPlayerStatsUI : public Component {
public:
    FIELDS(_container, _timeContainer, _accuracyContainer, _nameText, _durationText, _accuracyText, _figure)

    void Construct(ILocalizationService* loc, ILocalizedTextApplier* applier) { _texts = {loc, applier}; }
    void SetName(const std::string& name, int fallbackIndex);  // a blank one is "Player", with the index from 0 on
    void SetRaw(float accuracy, int seconds);
    void Show();  // it grows, and then its boxes do, once

    void OnLateUpdate() override;  // its width follows the window
    void OnDisabled() override { _isVisible = false; }

private:
    Ref<Rectangle> _container, _timeContainer, _accuracyContainer, _figure;
    Ref<Label> _nameText, _durationText, _accuracyText;
    bool _isVisible = false;
    bool _isWide = true;
    StatTexts _texts;
};

}  // namespace quenrel
