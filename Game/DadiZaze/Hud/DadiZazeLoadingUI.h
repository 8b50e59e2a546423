#pragma once

#include "Engine/Base/Event.h"
#include "Engine/UI/Graphic.h"

namespace quenrel {

class ILocalizationService;
class ILocalizedTextApplier;

// The word on the empty sheet before a battle: that it loads, that it couldn't, or the countdown. Once it is hidden it
// does nothing any more.
class DadiZazeLoadingUI : public Component {
public:
    Event<> OnCountdownComplete;
    Event<> OnLoadFailed;  // in place of a countdown that is asked for after the error

    void Construct(ILocalizationService* localizationService, ILocalizedTextApplier* localizedTextApplier);
    void StartLoadingAnimation();
    void ShowLoadingError();
    void StartCountdown();
    void Hide();  // destroys it
    void SetText(const std::string& text);

    FIELDS(_statusContainer, _statusText, _scaleInTime, _scaleOutTime, _shakeTime, _shakeStrength)
    void OnDisabled() override;

private:
    Routine Countdown();
    Routine ShowWord(const char* key, const char* fallback);
    Routine HideAfterDelay();
    void Say(const char* key, const char* fallback, Color color);
    void ScaleIn(float scale, float seconds);
    Routine ScaleOut();
    void Shake();

    Ref<Node> _statusContainer;
    Ref<Label> _statusText;
    float _scaleInTime = 0.5f, _scaleOutTime = 0.4f, _shakeTime = 0.4f, _shakeStrength = 5;
    bool _isLoadingFailed = false;
    ILocalizationService* _localizationService = nullptr;
    ILocalizedTextApplier* _localizedTextApplier = nullptr;
    bool _closing = false;
    RoutineHandle _countdownCo;
};

}  // namespace quenrel
