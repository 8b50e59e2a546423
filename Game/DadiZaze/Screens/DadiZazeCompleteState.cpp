#include "Game/DadiZaze/Screens/DadiZazeCompleteState.h"

#include "Engine/Graphics/Camera.h"
#include "Game/DadiZaze/Battle/IDadiZazeServices.h"
#include "Game/DadiZaze/Hud/DadiZazeCompleteHUD.h"
#include "Game/DadiZaze/Hud/DadiZazeHUD.h"
#include "Game/DrawingLibrary/Menu/MainMenuState.h"
#include "Game/Infrastructure/States/StateMachine.h"
#include "Game/Services/Outreach/IAnalyticService.h"

namespace quenrel {

void DadiZazeCompleteState::Enter(DadiZazeResult result) {
    // The way on comes first: it must not depend on the rest.
    _battleHud = result.hud;
    _battleHud->QuitButtonClick.Subscribe(this, [this] { _stateMachine->Enter<MainMenuState>(); });
    _hud = _uiFactory->CreateDadiZazeCompleteHUD();
    if (_hud) {
        _hud->Construct(Camera::Main(), _localizationService, _localizedTextApplier);
        _hud->Init(result);
    }
    _analytics->DadiZazeComplete(result.stats.IsWin);
}

void DadiZazeCompleteState::Exit() {
    if (_battleHud) _battleHud->QuitButtonClick.UnsubscribeAll(this);
    if (_hud) _hud->Close();
    _battleHud = nullptr;
    _hud = nullptr;
}

}  // namespace quenrel
