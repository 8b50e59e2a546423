// Which screen is on. States enter each other through it:
//
//   _stateMachine->Enter<SketchbookState>();
//   _stateMachine->Enter<GroupPreviewState>(group);
//
// A state's flows outlive it: whatever a flow awaited, its state may have been left, or left and entered again, when it
// goes on. So each Enter and each Exit raises the state's _enterVersion, and a flow that finds another one than it
// started with stops without touching anything.
#pragma once

#include <memory>
#include <typeindex>
#include <unordered_map>

#include "Engine/Base/Event.h"
#include "Engine/Scene/Container.h"
#include "Game/Infrastructure/AbsentState.h"

namespace quenrel {

class StateMachine {
public:
    explicit StateMachine(Container& container) : _container(container) {}

    // The state that became active, and its type.
    Event<IExitableState*, std::type_index> ActiveStateChanged;

    // Leaves the active state and enters this one, all inside this call. What they throw reaches the caller.
    template <class TState>
    void Enter() {
        if constexpr (std::is_base_of_v<AbsentStateMark, TState>) {
            Refuse();
        } else {
            static_cast<IState&>(Change<TState>()).Enter();
        }
    }
    template <class TState, class TPayload>
    void Enter(TPayload payload) {
        if constexpr (std::is_base_of_v<AbsentStateMark, TState>) {
            Refuse();
        } else {
            Change<TState>().Enter(std::move(payload));
        }
    }

    IExitableState* ActiveState() const { return _activeState; }

private:
    template <class TState>
    TState& Change() {
        if (_activeState) _activeState->Exit();
        std::unique_ptr<IExitableState>& state = _states[typeid(TState)];
        if (!state) state = _container.Make<TState>();
        _activeState = state.get();
        ActiveStateChanged.Raise(_activeState, typeid(TState));
        return dynamic_cast<TState&>(*state);
    }
    void Refuse();  // the present state stays, and the player is told

    Container& _container;
    std::unordered_map<std::type_index, std::unique_ptr<IExitableState>> _states;  // each made on its first entry
    IExitableState* _activeState = nullptr;
};

}  // namespace quenrel
