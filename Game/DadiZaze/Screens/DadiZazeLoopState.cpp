/*
 * Runs one battle between its HUD and the state machine. Enter checks the config and makes the
 * HUD, Begin wires the battle's events to it and starts the battle, and Finished starts
 * OnBattleFinished, which stores the result and then moves on to the complete state. The quit
 * button and GiveUp lead to the main menu instead. Exit takes the wiring apart and ends the visit,
 * whose token tells an upload still under way that the state was left.
 */
#include "Game/DadiZaze/Screens/DadiZazeLoopState.h"

#include "Engine/Graphics/Camera.h"
#include "Game/DadiZaze/Battle/DadiZazeBattleManager.h"
#include "Game/DadiZaze/Battle/IDadiZazeServices.h"
#include "Game/DadiZaze/Hud/DadiZazeHUD.h"
#include "Game/DadiZaze/Screens/DadiZazeCompleteState.h"
#include "Game/DrawingLibrary/Menu/MainMenuState.h"
#include "Game/Infrastructure/Runtime/ILogService.h"
#include "Game/Infrastructure/States/StateMachine.h"

namespace quenrel {

namespace {
constexpr const char* kTag = "DadiZazeLoopState";
}

void DadiZazeLoopState::Enter(DadiZazeConfig config) {
    _visit.Enter();
    // Level comes first, since the next check already reads its id for the message.
    if (!config.Level) return GiveUp("Config or Level is null");
    if (config.Templates.empty()) return GiveUp("Level " + config.Level->Id() + " has no figures");
    _hud = _uiFactory->CreateDadiZazeHUD();
    if (!_hud) return GiveUp("Without a HUD there is no way out");
    try {
        Begin(std::move(config));
    } catch (const std::exception& error) {
        GiveUp(error.what());
    }
}

void DadiZazeLoopState::Begin(DadiZazeConfig config) {
    _battle = _factory->CreateBattleManager();
    _battle->HpChanged.Subscribe(this, [this](int my, int enemy) { _hud->UpdateHp(my, enemy, _battle->HpMax()); });
    _battle->TimeChanged.Subscribe(this, [this](float timeLeft) { _hud->UpdateTimer(timeLeft); });
    _battle->FigureCompleted.Subscribe(this, [this](float accuracy) { _hud->ShowAccuracy(accuracy); });
    // The id is copied into the handler here because config is moved away below, long before the
    // battle ends. The handler also hands over its own _hud reference, as Exit clears the member
    // while the upload may still run.
    _battle->Finished.Subscribe(this, [this, levelId = config.Level->Id()](DadiZazeStats stats, auto track) {
        RunSafe(OnBattleFinished(levelId, {stats, track, _hud}, _visit.Token()), "[DadiZazeLoopState] Finishing");
    });
    _hud->QuitButtonClick.Subscribe(this, [this] { _stateMachine->Enter<MainMenuState>(); });

    _hud->Construct(_profileService, _nicknameService);
    // Construct and StartBattle come after the subscriptions, so that an event they raise already
    // finds its listener.
    _battle->Construct(std::move(config), _factory, _log, Camera::Main());
    _battle->StartBattle();
}

void DadiZazeLoopState::Exit() {
    _log->Log(LogLevel::Info, kTag, "Exit");
    _visit.Exit();
    // Null when Enter gave up before Begin made a battle. Unsubscribing comes before StopBattle,
    // so nothing raised while stopping reaches this state.
    if (_battle) {
        _battle->HpChanged.UnsubscribeAll(this);
        _battle->TimeChanged.UnsubscribeAll(this);
        _battle->FigureCompleted.UnsubscribeAll(this);
        _battle->Finished.UnsubscribeAll(this);
        _battle->StopBattle();
    }
    if (_hud) _hud->QuitButtonClick.UnsubscribeAll(this);
    // Both stay under the result, and go with their scene.
    _battle = nullptr;
    _hud = nullptr;
}

Task<> DadiZazeLoopState::OnBattleFinished(std::string levelId, DadiZazeResult result, CancelToken left) {
    if (_battleStore->IsReady()) {
        const DadiZazeStats& stats = result.stats;
        try {
            const bool isStored = co_await _battleStore->SaveBattleAsync(levelId, result.track, stats.IsWin, stats.MyHp,
                                                                         stats.EnemyHp, stats.LinesDrawn);
            _log->Log(LogLevel::Info, kTag, "UploadOk = {0}", {isStored ? "True" : "False"});
        } catch (const std::exception& error) {
            _log->Log(LogLevel::Error, kTag, "Upload exception: {0}", {error.what()});
        }
    }
    // A failed or skipped upload still leads to the result, but a player who quit during the await
    // must not be pulled out of the screen they went to.
    if (!left.IsCancelled()) _stateMachine->Enter<DadiZazeCompleteState>(result);
}

void DadiZazeLoopState::GiveUp(const std::string& why) {
    _log->Log(LogLevel::Error, kTag, why + " — back to menu");
    _stateMachine->Enter<MainMenuState>();
}

}  // namespace quenrel
