/*
 * Carries a component through its life. Refresh compares the switches with the current state and
 * makes the callbacks that are due, End closes that life, and Destroy also takes the component off
 * its node. Once _ending is set, these three do nothing more.
 */
#include "Engine/Scene/Component.h"

#include <algorithm>

#include "Engine/Base/Log.h"
#include "Engine/Scene/World.h"

namespace quenrel {

void Component::LogFailure(const char* doing) const {
    LogException(TypeName(typeid(*this)) + " of node '" + _node->Name() + "' failed while " + doing);
}

void Component::SetEnabled(bool enabled) {
    if (_enabled == enabled) return;
    _enabled = enabled;
    if (_created) Refresh();
}

// State is changed before each callback, because callbacks may come back here. If OnEnabled calls
// SetEnabled(false), the inner call finds _active true and runs OnDisabled before OnEnabled has
// returned.
void Component::Refresh() {
    if (_ending) return;
    if (!_created && _node->IsActive()) {
        _created = true;
        Run("being created", &Component::OnCreated);
        if (_ending) return;  // it destroyed itself
    }
    const bool active = _created && _enabled && _node->IsActive();
    if (active == _active) return;
    _active = active;
    _node->Note(Node::kComponents);
    if (active) {
        World::Current().Register(*this);
        Run("being enabled", &Component::OnEnabled);
    } else {
        World::Current().Unregister(*this);
        Run("being disabled", &Component::OnDisabled);
    }
}

void Component::End() {
    if (_ending) return;
    _ending = true;
    World::Current().Routines().StopAll(this);
    if (_active) {
        _active = false;
        _node->Note(Node::kComponents);
        World::Current().Unregister(*this);
        Run("being disabled", &Component::OnDisabled);
    }
    if (_created) Run("being destroyed", &Component::OnDestroyed);
}

void Component::Destroy() {
    if (_ending) return;
    End();
    if (_node->_place == this) _node->_place = nullptr;
    EndOfLife();
    auto& components = _node->_components;
    // Looked up only after End, whose callbacks may have changed the node's list.
    const auto self =
        std::find_if(components.begin(), components.end(), [this](const auto& c) { return c.get() == this; });
    // Kept by the world instead of freed, since this may be running inside one of the component's
    // own callbacks.
    World::Current()._destroyedComponents.push_back(std::move(*self));
    components.erase(self);
}

RoutineHandle Component::StartRoutine(Routine routine) {
    // _enabled isn't asked: a disabled component may start routines on an active node.
    if (_ending || !_node->IsActive()) {
        LogWarning("A routine of " + TypeName(typeid(*this)) + " was not started: node '" + _node->Name() +
                   "' is hidden");
        return {};
    }
    return World::Current().Routines().Start(std::move(routine), this);
}

void Component::StopRoutine(RoutineHandle routine) { World::Current().Routines().Stop(routine); }

void Component::StopAllRoutines() { World::Current().Routines().StopAll(this); }

}  // namespace quenrel
