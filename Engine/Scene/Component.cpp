#include "Engine/Scene/Component.h"

#include "Engine/Base/Log.h"
#include "Engine/Scene/World.h"

namespace quenrel {

namespace {

// What one component does wrong must not stop the others.
template <class Call>
void Guarded(const Component& component, const char* callback, Call call) {
    try {
        call();
    } catch (...) {
        LogException("Node '" + component.GetNode().Name() + "' failed while " + callback);
    }
}

}  // namespace

void Component::SetEnabled(bool enabled) {
    if (_enabled == enabled) return;
    _enabled = enabled;
    if (_created) Refresh();
}

void Component::Refresh() {
    if (_ending) return;
    if (!_created && _node->IsActive()) {
        _created = true;
        Guarded(*this, "being created", [this] { OnCreated(); });
        if (_ending) return;  // it destroyed itself
    }
    const bool active = _created && _enabled && _node->IsActive();
    if (active == _active) return;
    _active = active;
    _node->Note(Node::kComponents);
    if (active) {
        World::Current().Register(*this);
        Guarded(*this, "being enabled", [this] { OnEnabled(); });
    } else {
        World::Current().Unregister(*this);
        Guarded(*this, "being disabled", [this] { OnDisabled(); });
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
        Guarded(*this, "being disabled", [this] { OnDisabled(); });
    }
    if (_created) Guarded(*this, "being destroyed", [this] { OnDestroyed(); });
    EndOfLife();
}

void Component::Destroy() {
    if (_ending) return;
    End();
    if (_node->_place == this) _node->_place = nullptr;
    auto& components = _node->_components;
    for (size_t i = 0; i < components.size(); ++i) {
        if (components[i].get() != this) continue;
        World::Current()._destroyedComponents.push_back(std::move(components[i]));
        components.erase(components.begin() + static_cast<ptrdiff_t>(i));
        return;
    }
}

RoutineHandle Component::StartRoutine(Routine routine) {
    if (_ending || !_node->IsActive()) {
        LogWarning("A routine of the hidden node '" + _node->Name() + "' was not started");
        return {};
    }
    return World::Current().Routines().Start(std::move(routine), this);
}

void Component::StopRoutine(RoutineHandle routine) { World::Current().Routines().Stop(routine); }

void Component::StopAllRoutines() { World::Current().Routines().StopAll(this); }

}  // namespace quenrel
