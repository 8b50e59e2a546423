// Which screen is on. States enter each other through it:
//
//   _stateMachine->Enter<SketchbookState>();
//   _stateMachine->Enter<GroupPreviewState>(group);
//
// A state's flows outlive it: whatever a flow awaited, its state may have been left, or left and entered again, when it
// goes on. EnterVersion tells.
#pragma once

#include <optional>
#include <typeindex>

#include "Engine/Base/Event.h"
#include "Engine/Scene/Container.h"
#include "Game/Infrastructure/States/IState.h"

namespace quenrel {

class StateMachine {
public:
    explicit StateMachine(Container& container) : _container(container) {}

    // The state that became active, and its type.
    Event<IExitableState*, std::type_index> ActiveStateChanged;

    // Leaves the active state and enters this one, all inside this call. What they throw reaches the caller.
    template <class TState>
    void Enter() {
        static_cast<IState&>(Change<TState>()).Enter();
    }
    template <class TState, class TPayload>
    void Enter(TPayload payload) {
        Change<TState>().Enter(std::move(payload));
    }

    IExitableState* ActiveState() const { return _activeState; }  // none before the first
    std::optional<std::type_index> ActiveStateType() const {
        return _activeState ? std::optional<std::type_index>(typeid(*_activeState)) : std::nullopt;
    }

private:
    template <class TState>
    TState& Change() {
        if (_activeState) _activeState->Exit();
        TState& state = _container.Get<TState>();  // made on its first entry, the same from then on
        _activeState = &state;
        ActiveStateChanged.Raise(_activeState, typeid(TState));
        return state;
    }

    Container& _container;
    IExitableState* _activeState = nullptr;
};

}  // namespace quenrel
