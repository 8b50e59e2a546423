/*
 * Declares the state that plays one battle from the config given to Enter. Begin sets up the
 * battle and HUD that Exit lets go of, while OnBattleFinished may run on past Exit and so works
 * from its own arguments.
 */
#pragma once

#include "Game/DadiZaze/Rules/DadiZazeConfig.h"
#include "Game/DadiZaze/Rules/DadiZazeResult.h"
#include "Game/Infrastructure/States/EnterVersion.h"
#include "Game/Infrastructure/States/IState.h"

namespace quenrel {

class DadiZazeBattleManager;
class IDadiZazeFactory;
class IDadiZazeFirebaseService;
class IDadiZazeUIFactory;
class ILogService;
class INicknameService;
class IProfileService;
class StateMachine;

// The running battle: ties it to its HUD, and uploads it when it is over.
class DadiZazeLoopState : public IPayloadedState<DadiZazeConfig>, public IGameInvitePollingAllowedState {
public:
    DadiZazeLoopState(IDadiZazeFactory* factory, IDadiZazeFirebaseService* battleStore, ILogService* log,
                      StateMachine* stateMachine, IDadiZazeUIFactory* uiFactory, IProfileService* profileService,
                      INicknameService* nicknameService)
        : _factory(factory),
          _battleStore(battleStore),
          _log(log),
          _stateMachine(stateMachine),
          _uiFactory(uiFactory),
          _profileService(profileService),
          _nicknameService(nicknameService) {}

    void Enter(DadiZazeConfig config) override;
    void Exit() override;

private:
    void Begin(DadiZazeConfig config);
    // Takes its arguments by value, since the coroutine outlives the event call that starts it.
    Task<> OnBattleFinished(std::string levelId, DadiZazeResult result, CancelToken left);
    void GiveUp(const std::string& why);

    // The services are borrowed: they are used without null checks and must outlive the state.
    IDadiZazeFactory* _factory;
    IDadiZazeFirebaseService* _battleStore;
    ILogService* _log;
    StateMachine* _stateMachine;
    IDadiZazeUIFactory* _uiFactory;
    IProfileService* _profileService;
    INicknameService* _nicknameService;

    EnterVersion _visit;
    // Set during Enter and null again after Exit. Either can be missing if Enter gave up early, so
    // Exit checks each one by itself.
    Ref<DadiZazeBattleManager> _battle;
    Ref<DadiZazeHUD> _hud;
};

}  // namespace quenrel
