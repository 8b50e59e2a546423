#include "Engine/Scene/World.h"

#include <algorithm>
#include <stdexcept>

#include "Engine/Base/Log.h"
#include "Engine/Scene/Template.h"

namespace quenrel {

namespace {

World* gWorld = nullptr;

}  // namespace

std::function<std::function<void()>(const std::string&)> World::FindScene = &Template::FindScene;

World::World() {
    if (gWorld) throw std::logic_error("There is a world already");
    gWorld = this;
}

void World::End() {
    while (!_roots.empty()) _roots.back()->Destroy();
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
    const std::function<void()> build = FindScene ? FindScene(name) : nullptr;
    if (!build) throw std::runtime_error("There is no scene '" + name + "'");
    const uint64_t load = ++_lastLoad;
    co_await NextFrame{};
    if (load != _lastLoad) co_return;  // a later load takes its place
    DestroyScene();
    _sceneName = name;
    build();
}

void World::DestroyScene() {
    const std::vector<Node*> roots = _roots;
    for (Node* root : roots) {
        if (std::find(_roots.begin(), _roots.end(), root) == _roots.end()) continue;  // gone with another one
        if (!root->_survives) root->Destroy();
    }
}

void World::Register(Component& component) {
    const Component::FrameCallbacks callbacks = component._callbacks;
    if (callbacks.started && !component._started) _toStart.push_back(&component);
    if (callbacks.update) _updates.push_back(&component);
    if (callbacks.lateUpdate) _lateUpdates.push_back(&component);
    if (callbacks.application) _applicationListeners.push_back(&component);
}

void World::Unregister(Component& component) {
    for (auto* list : {&_toStart, &_updates, &_lateUpdates, &_applicationListeners}) {
        const auto found = std::find(list->rbegin(), list->rend(), &component);  // the youngest go first, mostly
        if (found == list->rend()) continue;
        if (_walking > 0) {
            *found = nullptr;
            _hasHoles = true;
        } else {
            list->erase(std::next(found).base());
        }
    }
}

// Those that join while a list is walked have their turn in the next frame.
template <class Call>
void World::Walk(std::vector<Component*>& list, Call call) {
    ++_walking;
    const size_t count = list.size();
    for (size_t i = 0; i < count; ++i) {
        Component* component = list[i];
        if (!component) continue;
        try {
            call(*component);
        } catch (...) {
            LogException("Node '" + component->GetNode().Name() + "' failed in its frame");
        }
    }
    if (--_walking == 0 && std::exchange(_hasHoles, false)) {
        for (auto* holed : {&_toStart, &_updates, &_lateUpdates, &_applicationListeners}) std::erase(*holed, nullptr);
    }
}

void World::RunUpdates() {
    while (!_toStart.empty()) {  // starting one may bring up others, which must be started before their update too
        std::vector<Component*> starting;
        starting.swap(_toStart);
        for (Component* component : starting) component->_started = true;
        for (const Ref<Component> component : std::vector<Ref<Component>>(starting.begin(), starting.end())) {
            if (!component) continue;
            if (!component->_active) {  // hidden before its turn
                component->_started = false;
                continue;
            }
            try {
                component->OnStarted();
            } catch (...) {
                LogException("Node '" + component->GetNode().Name() + "' failed while starting");
            }
        }
    }
    Walk(_updates, [](Component& component) { component.OnUpdate(); });
}

void World::RunLateUpdates() {
    Walk(_lateUpdates, [](Component& component) {
        if (component._started || !component._callbacks.started) component.OnLateUpdate();
    });
}

void World::NotifyFocus(bool focused) {
    Walk(_applicationListeners, [=](Component& component) { component.OnFocusChanged(focused); });
}

void World::NotifyPause(bool paused) {
    Walk(_applicationListeners, [=](Component& component) { component.OnPauseChanged(paused); });
}

void World::FreeDestroyed() {
    while (!_destroyedNodes.empty() || !_destroyedComponents.empty()) {
        const auto nodes = std::exchange(_destroyedNodes, {});
        const auto components = std::exchange(_destroyedComponents, {});
    }
}

}  // namespace quenrel
