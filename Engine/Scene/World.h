// Everything there is at the moment: the current scene's nodes, those that survive scene loads, and their frames.
// There is one world; it lives as long as the frame loop.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Async/Routine.h"
#include "Engine/Scene/Node.h"

namespace quenrel {

class World {
public:
    World();
    ~World() { End(); }
    World(const World&) = delete;
    static World& Current();

    RoutineRunner& Routines() { return _routines; }
    std::span<Node* const> Roots() const { return _roots; }  // survivors included, in order of creation

    template <class T>
    T* Find(bool includeHidden = true) const {
        for (const Node* root : _roots) {
            if (T* found = root->GetBelow<T>(includeHidden)) return found;
        }
        return nullptr;
    }
    template <class T>
    std::vector<T*> FindAll(bool includeHidden = true) const {
        std::vector<T*> all;
        for (const Node* root : _roots) {
            const std::vector<T*> found = root->GetAllBelow<T>(includeHidden);
            all.insert(all.end(), found.begin(), found.end());
        }
        return all;
    }
    Node* FindNode(std::string_view name) const;

    // --- scenes ----------------------------------------------------------------------------------------------------
    // Replaces the current scene: its nodes are destroyed, the survivors stay. The task is done once the new scene is
    // in place, at the earliest in the next frame; it fails for a scene without a template. Of several loads asked for,
    // the last one stays; an overtaken one completes normally.
    Task<> LoadScene(std::string name);
    const std::string& SceneName() const { return _sceneName; }

    // --- the frame loop's part -------------------------------------------------------------------------------------
    void RunUpdates();      // started, then updates
    void RunLateUpdates();  // started for those made since: nothing is drawn before it
    void FreeDestroyed();
    void End();  // destroys everything, with its callbacks
    void NotifyFocus(bool focused);
    void NotifyPause(bool paused);

    // Gives the function that makes the nodes of a scene, none for an unknown name. Scenes are templates
    // (Resources/Scenes/<name>.xml), unless a test says otherwise.
    static std::function<std::function<void()>(const std::string& name)> FindScene;
    // Called when destroyed objects are about to be freed: the last moment for callbacks that still point into them.
    // Set by whoever keeps such callbacks.
    static std::function<void()> BeforeFreeing;

private:
    friend class Node;
    friend class Component;

    using List = std::vector<Component*>;

    void Register(Component& component);
    void Unregister(Component& component);
    void DestroyScene();
    void StartNewcomers();
    template <class Call>
    void Walk(List& list, Call call);

    std::vector<Node*> _roots;
    std::vector<std::unique_ptr<Node>> _destroyedNodes;
    std::vector<std::unique_ptr<Component>> _destroyedComponents;
    // The active components that have such a callback. Holes are left while a list is walked and closed afterwards.
    List _toStart, _updates, _lateUpdates, _applicationListeners;
    int _walking = 0;
    bool _hasHoles = false;
    RoutineRunner _routines;
    std::string _sceneName;
    uint64_t _lastLoad = 0;
};

}  // namespace quenrel
