#pragma once

#include "Game/DadiZaze/Rules/DadiZazeResult.h"
#include "Game/Infrastructure/States/IState.h"

namespace quenrel {

class DadiZazeCompleteHUD;
class IAnalyticService;
class IDadiZazeUIFactory;
class ILocalizationService;
class ILocalizedTextApplier;
class StateMachine;

// How the battle ended, over what is left of it. The battle's own Quit leads to the menu.
class DadiZazeCompleteState : public IPayloadedState<DadiZazeResult> {
public:
    DadiZazeCompleteState(StateMachine* stateMachine, IDadiZazeUIFactory* uiFactory, IAnalyticService* analytics,
                          ILocalizationService* localizationService, ILocalizedTextApplier* localizedTextApplier)
        : _stateMachine(stateMachine),
          _uiFactory(uiFactory),
          _analytics(analytics),
          _localizationService(localizationService),
          _localizedTextApplier(localizedTextApplier) {}

    void Enter(DadiZazeResult result) override;
    void Exit() override;

private:
    StateMachine* _stateMachine;
    IDadiZazeUIFactory* _uiFactory;
    IAnalyticService* _analytics;
    ILocalizationService* _localizationService;
    ILocalizedTextApplier* _localizedTextApplier;

    Ref<DadiZazeHUD> _battleHud;
    Ref<DadiZazeCompleteHUD> _hud;
};

}  // namespace quenrel
