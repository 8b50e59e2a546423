/*
 * Runs a duel between the player's strokes and a recorded opponent. Completed figures come from
 * the figure controller, become damage and reach the enemy after a cast; the opponent's figures
 * come from the ghost player and cost the player health at once. Neither path ends the battle
 * itself: the next Tick sees that health or time has run out and calls FinishBattle, which stops
 * everything and raises Finished last. Construct must come before StartBattle, since the latter
 * uses the objects made there.
 */
#include "Game/DadiZaze/Battle/DadiZazeBattleManager.h"

#include <fmt/format.h>

#include "Engine/Base/Random.h"
#include "Engine/Base/Time.h"
#include "Engine/Platform/FrameLoop.h"
#include "Engine/Tween/Tween.h"
#include "Game/DadiZaze/Battle/IDadiZazeServices.h"
#include "Game/DadiZaze/Battle/SimpleGhostPlayer.h"
#include "Game/DadiZaze/Battle/SimpleLineInput.h"
#include "Game/DadiZaze/Characters/DadiZazeCharacterController.h"
#include "Game/GuidedDrawing/Hints/SplineStepHost.h"
#include "Game/Infrastructure/Runtime/ILogService.h"

namespace quenrel {

namespace {
constexpr float kMinCoverage = 0.08f;
constexpr float kCastDelay = 0.3f;  // the stroke flies to the caster first
}  // namespace

// The order matters: the figure controller is given plain pointers to the input and the player's
// character, so both must exist first. The ghost's callback holds a Ref, so a figure that comes
// after this component is gone is dropped.
void DadiZazeBattleManager::Construct(DadiZazeConfig config, IDadiZazeFactory* factory, ILogService* log,
                                      Camera* mainCamera) {
    _config = std::move(config);
    _log = log;
    _damageService.emplace(_config.Balance);
    _spellInput = factory->CreateInput(mainCamera);
    _ghostPlayer = factory->CreateGhostPlayer(ghostSpawnPoint.Get());
    _playerCharacter = factory->CreateCharacter(playerSpawnPoint.Get(), _config.Level->playerPrefabPath);
    _enemyCharacter = factory->CreateCharacter(enemySpawnPoint.Get(), _config.Level->enemyPrefabPath);

    _figureCtrl.emplace(_spellInput.Get(), _evaluator, _playerCharacter.Get(), _config.Balance.coverageThreshold,
                        _config.Balance.errorThreshold, kMinCoverage);
    _figureCtrl->FigureCompleted.Subscribe(this, &DadiZazeBattleManager::OnFigureCompleted);
    _figureCtrl->FigureFailed.Subscribe(this, &DadiZazeBattleManager::OnFigureFailed);
    _ghostPlayer->Play(_config.OpponentTrack, _enemyCharacter.Get(), _playerCharacter.Get(),
                       [self = Ref(this)](const SpellStroke& figure) {
                           if (self) self->OnEnemyFigure(figure);
                       });
}

// A second call while the battle runs does nothing. After the end it starts a new round with full
// health and a new track.
void DadiZazeBattleManager::StartBattle() {
    if (_running) return;
    ResetState();
    _running = true;
    _spellInput->StartInput();
    _spellInput->Enable(true);
    ShowNextHint();
    _spellInput->GetNode().SetActive(true);
}

void DadiZazeBattleManager::StopBattle() {
    // Makes a repeated stop harmless, also when FinishBattle has already stopped the battle.
    if (!std::exchange(_running, false)) return;
    RemoveHint();
    _spellInput->Enable(false);
    _spellInput->StopInput();
    _figureCtrl->SetCurrentHint(nullptr);
    _ghostPlayer->Stop();
}

void DadiZazeBattleManager::OnUpdate() {
    if (_running && !AppState::IsPaused()) Tick(Time::Delta());  // nobody loses in a minimised window
}

void DadiZazeBattleManager::OnDestroyed() {
    // Goes first because it holds plain pointers to objects that may be going away as well.
    _figureCtrl.reset();
    if (_ghostPlayer) _ghostPlayer->Stop();
}

void DadiZazeBattleManager::Tick(float dt) {
    _timeLeft -= dt;
    TimeChanged.Raise(_timeLeft);
    if (_timeLeft <= 0 || _enemyHp < 1 || _myHp < 1) FinishBattle();
}

void DadiZazeBattleManager::ResetState() {
    _myHp = _enemyHp = HpMax();
    _damageService->Reset();
    _linesDrawn = 0;
    _isFinished = false;
    _timeLeft = _config.Balance.roundTime;
    _track = std::make_shared<SpellBattleTrack>();  // the last one may be on its way to the server
    HpChanged.Raise(_myHp, _enemyHp);
    LinesChanged.Raise(0);
    TimeChanged.Raise(_timeLeft);
}

SplineStepHost* DadiZazeBattleManager::ActiveHint() const { return _activeHint.Get(); }

void DadiZazeBattleManager::ShowNextHint() {
    RemoveHint();
    if (_config.Templates.empty()) return;
    // The upper bound is exclusive: three templates give 0, 1 or 2. The same figure may come twice
    // in a row.
    const int index = Random::Range(0, static_cast<int>(_config.Templates.size()));
    _activeHint = _config.Templates[static_cast<size_t>(index)]->Instantiate<SplineStepHost>();
    _activeHint->Render(0);
    _figureCtrl->SetCurrentHint(_activeHint.Get());
    Log("Spawn hint  <i>" + _activeHint->GetNode().Name() + "</i>");
}

void DadiZazeBattleManager::RemoveHint() {
    if (_activeHint) _activeHint->GetNode().Destroy();
}

void DadiZazeBattleManager::OnFigureCompleted(const SpellStroke& figure, float accuracy) {
    // Worked out now and not when the paint lands, so that the streak counts figures in the order
    // they were drawn.
    const int damage = _damageService->ApplyHit(accuracy).Damage;
    const auto cast = [this, damage] {
        if (!_running) return;  // the battle is over, or the player has left
        _playerCharacter->Cast(_enemyCharacter->GetNode().Position(), [self = Ref(this), damage] {
            if (self) self->HitEnemy(damage);
        });
    };
    // Bound to the node, because the callback uses this directly and must not run once the node is
    // gone.
    After(kCastDelay, cast).Unscaled().BoundTo(GetNode());

    FigureCompleted.Raise(accuracy);
    LinesChanged.Raise(++_linesDrawn);
    _track->Figures.push_back(figure);
    ShowNextHint();
}

void DadiZazeBattleManager::OnFigureFailed(const SpellStroke& figure) {
    _damageService->ApplyHit(0);  // only ends the streak
    // Failed strokes are recorded too, so the track holds everything the player tried.
    _track->Figures.push_back(figure);
}

void DadiZazeBattleManager::HitEnemy(int damage) {
    // Stops at 0, which FinishBattle compares with: 5 health less 8 damage gives 0, not -3.
    _enemyHp = std::max(0, _enemyHp - damage);
    HpChanged.Raise(_myHp, _enemyHp);
    _enemyCharacter->HurtAnim();
    _enemyCharacter->ShowDamage(damage, false);
}

void DadiZazeBattleManager::OnEnemyFigure(const SpellStroke& figure) {
    const int damage = _damageService->ApplyEnemyHit(figure.Accuracy).Damage;
    _myHp = std::max(0, _myHp - damage);
    HpChanged.Raise(_myHp, _enemyHp);
    _playerCharacter->ShowDamage(damage, true);
    Log(fmt::format("<color=orange>ENEMY hits</color>  dmg={}  myHP={}", damage, _myHp));
}

void DadiZazeBattleManager::FinishBattle() {
    // Finished must be raised only once per round, even if Tick is called again.
    if (std::exchange(_isFinished, true)) return;
    StopBattle();
    // With time up, 30 against the player's 50 is a win and 40 against 40 a loss. If both are at
    // 0, the player wins. The loser's health is then set to 0 before the result is taken, so the
    // result shows it too.
    const bool isWin = _enemyHp == 0 || _enemyHp < _myHp;  // a tie on time is lost
    (isWin ? _enemyHp : _myHp) = 0;
    (isWin ? _enemyCharacter : _playerCharacter)->DieAnim();
    (isWin ? _playerCharacter : _enemyCharacter)->DanceAnim();
    _result = {isWin, _myHp, _enemyHp, _linesDrawn};
    HpChanged.Raise(_myHp, _enemyHp);
    Log(fmt::format("<b>FINISH</b> win={} lines={} myHP={} enemyHP={}", isWin ? "True" : "False", _linesDrawn, _myHp,
                    _enemyHp));
    Finished.Raise(_result, _track);
}

void DadiZazeBattleManager::Log(const std::string& message) {
    _log->Log(LogLevel::Info, "DadiZazeBattleManager", message);
}

}  // namespace quenrel
