/*
 * Listens to the state machine and, at each change of the active state, tells the inbox whether
 * polling is allowed. A state opts in by also implementing IGameInvitePollingAllowedState.
 */
#pragma once

#include "Game/Infrastructure/States/StateMachine.h"
#include "Game/Social/Inbox/IGameInviteInboxController.h"

namespace quenrel {

// Lets invitations in only while a screen is on that may be interrupted.
class GameInvitePollingStateGuard {
public:
    GameInvitePollingStateGuard(StateMachine* stateMachine, IGameInviteInboxController* inbox)
        : _stateMachine(stateMachine), _gameInviteInboxController(inbox) {
        _stateMachine->ActiveStateChanged.Subscribe(this, &GameInvitePollingStateGuard::OnActiveStateChanged);
    }
    // The state machine is borrowed and has to outlive this object, which takes back its
    // subscription here.
    ~GameInvitePollingStateGuard() { _stateMachine->ActiveStateChanged.UnsubscribeAll(this); }

private:
    void OnActiveStateChanged(IExitableState* state, std::type_index) {
        // A null state turns polling off too, since dynamic_cast of null gives null.
        _gameInviteInboxController->SetPollingAllowed(dynamic_cast<IGameInvitePollingAllowedState*>(state) != nullptr);
    }

    StateMachine* _stateMachine;
    IGameInviteInboxController* _gameInviteInboxController;
};

}  // namespace quenrel
