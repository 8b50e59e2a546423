#pragma once

#include "Engine/UI/Widgets.h"
#include "Game/DadiZaze/Hud/BattleColors.h"

namespace quenrel {

class INicknameService;
class IProfileService;

// Names, hit points and the clock above a battle. It stays under the result, and its Quit ends that too.
class DadiZazeHUD : public Component {
public:
    Event<> QuitButtonClick;

    void Construct(IProfileService* profileService, INicknameService* nicknameService);
    void UpdateHp(int myHp, int enemyHp, int hpMax);
    void UpdateTimer(float timeLeft);
    void ShowAccuracy(float accuracy01);
    void PointToQuit();  // when nothing else is left to do
    void Close();        // shrinks, and destroys itself

    FIELDS(_content, _quitButton, _playerNameText, _myHpBar, _myHpText, _enemyNameText, _enemyHpBar, _enemyHpText,
           _myHpFill, _enemyHpFill, _timerText, _accuracyTextPrefab, _healthyColor, _onwardColor)
    void OnCreated() override;
    void OnStarted() override;

private:
    std::vector<Node*> Pieces() const;
    void KeepPlatesOverTheirOwners();
    void ShowHp(Slider* bar, Graphic* fill, Label* text, int hp, int hpMax) const;

    Ref<Node> _content;
    Ref<Button> _quitButton;
    Ref<Label> _playerNameText, _myHpText, _enemyNameText, _enemyHpText;
    Ref<Slider> _myHpBar, _enemyHpBar;
    Ref<Graphic> _myHpFill, _enemyHpFill;
    Ref<Label> _timerText;
    TemplateRef _accuracyTextPrefab;
    Color _healthyColor = BattleColors::kGreen;
    Color _onwardColor = kPaper;  // of Quit, once it is the way on
    bool _closing = false;
};

}  // namespace quenrel
