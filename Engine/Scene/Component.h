// What makes a node do something. Components are made by Node::Add or by a template, and owned by their node.
#pragma once

#include <type_traits>

#include "Engine/Async/Routine.h"
#include "Engine/Base/Ref.h"

namespace quenrel {

class Node;
enum class KeepPose;

class Component : public Object {
public:
    quenrel::Node& GetNode() const { return *_node; }

    // The component's own switch. It is active while this and all nodes above it are on.
    bool IsEnabled() const { return _enabled; }
    void SetEnabled(bool enabled);
    bool IsActive() const { return _active; }

    // Takes the component off its node, with the same callbacks as destroying the node.
    void Destroy();

    // Routines belong to the node: they end when it is hidden or destroyed, not when only this component is disabled.
    RoutineHandle StartRoutine(Routine routine);
    void StopRoutine(RoutineHandle routine);
    void StopAllRoutines();  // those that this component started

    // The life of a component, in this order. Override what you need, and keep it public. When a node is destroyed,
    // everything below it is disabled before anything is destroyed, so both find the others still there.
    virtual void OnCreated() {}     // once, inside the call that adds or instantiates it, or first makes it visible
    virtual void OnEnabled() {}     // each time it becomes active
    virtual void OnStarted() {}     // once, before it is first updated or drawn: its maker has set it up by now
    virtual void OnUpdate() {}      // every frame while active
    virtual void OnLateUpdate() {}  // after all updates, routines and tweens of the frame
    virtual void OnDisabled() {}    // each time it stops being active, and before OnDestroyed
    virtual void OnDestroyed() {}   // once, if it was ever created

    // While active:
    virtual void OnFocusChanged(bool /*focused*/) {}
    virtual void OnPauseChanged(bool /*paused*/) {}
    // The node hangs below another one now; also while hidden.
    virtual void OnParentChanged(KeepPose /*kept*/) {}

    // A type that gives its node size and place says so, and Node::Place finds it at once.
    static constexpr bool kPlacesNode = false;

protected:
    Component() = default;

private:
    friend class Node;
    friend class World;

    // Which of the frame callbacks a type has; the world only walks those.
    struct FrameCallbacks {
        bool started, update, lateUpdate, application;
        bool places;
    };
    template <class T>
    static constexpr FrameCallbacks CallbacksOf() {
        return {!std::is_same_v<decltype(&T::OnStarted), void (Component::*)()>,
                !std::is_same_v<decltype(&T::OnUpdate), void (Component::*)()>,
                !std::is_same_v<decltype(&T::OnLateUpdate), void (Component::*)()>,
                !std::is_same_v<decltype(&T::OnFocusChanged), void (Component::*)(bool)> ||
                    !std::is_same_v<decltype(&T::OnPauseChanged), void (Component::*)(bool)>,
                T::kPlacesNode};
    }

    bool IsToBeStarted() const {
        return !_started && (_callbacks.started || _callbacks.update || _callbacks.lateUpdate);
    }
    void Refresh();  // brings the active state in line with the switches above
    void End();      // disabled, then destroyed
    // Runs one of the callbacks. What one component does wrong is logged and must not stop the others.
    template <class... Args>
    void Run(const char* doing, void (Component::*callback)(Args...), Args... args) {
        try {
            (this->*callback)(args...);
        } catch (...) {
            LogFailure(doing);
        }
    }
    void LogFailure(const char* doing) const;

    quenrel::Node* _node = nullptr;
    FrameCallbacks _callbacks{};
    bool _enabled = true;
    bool _created = false;
    bool _active = false;
    bool _started = false;
    bool _ending = false;
};

}  // namespace quenrel
