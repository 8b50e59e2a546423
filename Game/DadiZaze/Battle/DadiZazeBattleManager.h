// One duel: shows figure after figure, turns what both sides complete into damage, runs the clock, records the player
// and says how it ended. Subscribe, then Construct, then StartBattle.
#pragma once

#include <optional>

#include "Engine/Scene/Component.h"
#include "Game/DadiZaze/Battle/DadiZazeFigureController.h"
#include "Game/DadiZaze/Rules/DadiZazeConfig.h"
#include "Game/DadiZaze/Rules/DadiZazeDamageService.h"
#include "Game/DadiZaze/Rules/DadiZazeResult.h"
#include "Game/DadiZaze/Rules/DotCoverageEvaluator.h"

namespace quenrel {

class Camera;
class IDadiZazeFactory;
class ILogService;
class SimpleGhostPlayer;

class DadiZazeBattleManager : public Component {
public:
    Ref<Node> playerSpawnPoint, enemySpawnPoint, ghostSpawnPoint;
    FIELDS(playerSpawnPoint, enemySpawnPoint, ghostSpawnPoint)

    Event<int, int> HpChanged;  // the player's, the enemy's. Paint in the air still lands after the end
    Event<float> TimeChanged;   // seconds left; the last may be a little below 0
    Event<int> LinesChanged;    // figures completed
    Event<DadiZazeStats, std::shared_ptr<const SpellBattleTrack>> Finished;
    Event<float> FigureCompleted;  // its accuracy

    // The opponent begins at once.
    void Construct(DadiZazeConfig config, IDadiZazeFactory* factory, ILogService* log, Camera* mainCamera);
    void StartBattle();
    void StopBattle();  // without a result
    void Tick(float dt);

    int HpMax() const { return _config.Balance.hpMax; }
    const SpellBattleTrack& Track() const { return *_track; }
    bool IsFinished() const { return _isFinished; }
    const DadiZazeStats& Result() const { return _result; }
    SplineStepHost* ActiveHint() const;  // none unless the battle runs

    void OnUpdate() override;
    void OnDestroyed() override;

private:
    void ResetState();
    void ShowNextHint();
    void RemoveHint();
    void OnFigureCompleted(const SpellStroke& figure, float accuracy);
    void OnFigureFailed(const SpellStroke& figure);
    void HitEnemy(int damage);
    void OnEnemyFigure(const SpellStroke& figure);
    void FinishBattle();
    void Log(const std::string& message);

    DadiZazeConfig _config;
    ILogService* _log = nullptr;
    std::optional<DadiZazeDamageService> _damageService;
    const DotCoverageEvaluator _evaluator{0.25f};
    std::optional<DadiZazeFigureController> _figureCtrl;
    Ref<SimpleLineInput> _spellInput;
    Ref<SimpleGhostPlayer> _ghostPlayer;
    Ref<DadiZazeCharacterController> _playerCharacter, _enemyCharacter;
    Ref<SplineStepHost> _activeHint;

    int _myHp = 0, _enemyHp = 0, _linesDrawn = 0;
    float _timeLeft = 0;
    bool _running = false, _isFinished = false;
    std::shared_ptr<SpellBattleTrack> _track = std::make_shared<SpellBattleTrack>();
    DadiZazeStats _result;
};

}  // namespace quenrel
