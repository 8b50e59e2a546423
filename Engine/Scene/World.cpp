/*
 * Keeps the one current world: its root nodes, the lists of components that have a callback, and
 * the objects destroyed but not yet freed. Components enter the lists through Register and leave
 * through Unregister, while RunUpdates and RunLateUpdates walk them, each starting newcomers
 * first. Destroyed objects stay in memory until FreeDestroyed. The constructor sets gWorld and End
 * clears it, after which another world can be made.
 */
#include "Engine/Scene/World.h"

#include <algorithm>
#include <stdexcept>

#include "Engine/Scene/Template.h"

namespace quenrel {

namespace {

World* gWorld = nullptr;

}  // namespace

std::function<std::function<void()>(const std::string&)> World::FindScene;
std::function<void()> World::BeforeFreeing;

World::World() {
    if (gWorld) throw std::logic_error("There is a world already");
    gWorld = this;
}

void World::End() {
    if (gWorld != this) return;  // it has ended before
    while (!_roots.empty()) _roots.back()->Destroy();
    _routines.StopAll();
    FreeDestroyed();
    gWorld = nullptr;
}

World& World::Current() {
    if (!gWorld) throw std::logic_error("There is no world yet");
    return *gWorld;
}

Node* World::FindNode(std::string_view name) const {
    for (Node* root : _roots) {
        if (root->Name() == name) return root;
        if (Node* found = root->FindBelow(name)) return found;
    }
    return nullptr;
}

Task<> World::LoadScene(std::string name) {
    const std::function<void()> build = FindScene ? FindScene(name) : Template::FindScene(name);
    if (!build) throw std::runtime_error("There is no scene '" + name + "'");
    // Counted after the check above, so a load of an unknown scene overtakes nothing. Of two loads
    // numbered 1 and 2 in one frame, the first resumes, finds 2 in _lastLoad and leaves the scene
    // alone.
    const uint64_t load = ++_lastLoad;
    co_await NextFrame{};
    if (load != _lastLoad) co_return;  // a later load takes its place
    DestroyScene();
    _sceneName = name;
    build();
}

void World::DestroyScene() {
    const std::vector<Ref<Node>> roots(_roots.begin(), _roots.end());
    for (const Ref<Node>& root : roots) {
        if (root && !root->_survives) root->Destroy();
    }
}

void World::Register(Component& component) {
    const Component::FrameCallbacks callbacks = component._callbacks;
    if (component.IsToBeStarted()) _toStart.push_back(&component);
    if (callbacks.update) _updates.push_back(&component);
    if (callbacks.lateUpdate) _lateUpdates.push_back(&component);
    if (callbacks.application) _applicationListeners.push_back(&component);
}

void World::Unregister(Component& component) {
    auto remove = [&](List& list) {
        const auto found = std::find(list.begin(), list.end(), &component);
        if (found == list.end()) return;
        // Erasing here would move the next component to the index being walked, and the walk would
        // skip it.
        if (_walking > 0) {
            *found = nullptr;
            _hasHoles = true;
        } else {
            list.erase(found);
        }
    };
    const Component::FrameCallbacks callbacks = component._callbacks;
    if (component.IsToBeStarted()) remove(_toStart);
    if (callbacks.update) remove(_updates);
    if (callbacks.lateUpdate) remove(_lateUpdates);
    if (callbacks.application) remove(_applicationListeners);
}

template <class Call>
void World::Walk(List& list, Call call) {
    ++_walking;
    for (size_t i = 0; i < list.size(); ++i) {  // it may grow
        if (list[i]) call(*list[i]);
    }
    // A callback may begin a walk inside another, so only the outermost closes holes; an inner one
    // would shift the indices of those around it.
    if (--_walking == 0 && std::exchange(_hasHoles, false)) {
        for (List* holed : {&_toStart, &_updates, &_lateUpdates, &_applicationListeners}) std::erase(*holed, nullptr);
    }
}

void World::StartNewcomers() {
    if (_toStart.empty()) return;
    Walk(_toStart, [](Component& component) {
        component._started = true;
        component.Run("starting", &Component::OnStarted);
    });
    // The walk also reaches those that an OnStarted has added, so nothing unstarted is dropped
    // here.
    _toStart.clear();
}

void World::RunUpdates() {
    StartNewcomers();
    Walk(_updates, [](Component& component) {
        if (component._started) component.Run("updating", &Component::OnUpdate);  // else it has just joined
    });
}

void World::RunLateUpdates() {
    // A component made during an OnUpdate is passed over by that walk, is started here, and gets
    // its first OnUpdate with the next RunUpdates.
    StartNewcomers();
    Walk(_lateUpdates, [](Component& component) {
        if (component._started) component.Run("updating late", &Component::OnLateUpdate);
    });
}

void World::NotifyFocus(bool focused) {
    Walk(_applicationListeners,
         [=](Component& component) { component.Run("hearing of the focus", &Component::OnFocusChanged, focused); });
}

void World::NotifyPause(bool paused) {
    Walk(_applicationListeners,
         [=](Component& component) { component.Run("hearing of a pause", &Component::OnPauseChanged, paused); });
}

void World::FreeDestroyed() {
    while (!_destroyedNodes.empty() || !_destroyedComponents.empty()) {
        detail::Flow::DropOrphans();
        if (BeforeFreeing) BeforeFreeing();
        // The locals free their objects at the end of each round, components before nodes.
        // Whatever the destructors add to the members waits for the next round.
        const auto nodes = std::exchange(_destroyedNodes, {});
        const auto components = std::exchange(_destroyedComponents, {});
    }
}

}  // namespace quenrel
