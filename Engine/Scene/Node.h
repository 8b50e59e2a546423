// Things in a scene: a name, a place, children, and components that make it do something.
#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "Engine/Base/Math.h"
#include "Engine/Scene/Component.h"

namespace quenrel {

class World;

enum class KeepPose { Local, World };

class Node final : public Object {
public:
    // At the scene's root when there is no parent.
    static Node& Create(std::string name, Node* parent = nullptr);
    ~Node() override;

    const std::string& Name() const { return _name; }
    void SetName(std::string name) { _name = std::move(name); }

    // The node's own switch; hidden nodes hide everything below them.
    bool IsSelfActive() const { return _selfActive; }
    bool IsActive() const { return _active; }
    void SetActive(bool active);
    // Grows each time it is hidden, by itself or by a node above: tells whether it was, however shortly.
    uint32_t TimesHidden() const { return _timesHidden; }

    // Gone for everyone at once: every Ref to it, its children and components reads as none, and it takes part in no
    // layout, drawing or hit test. Memory is freed at the end of the frame. Harmless to repeat.
    void Destroy();

    Node* Parent() const { return _parent; }
    std::span<Node* const> Children() const { return _children; }  // in order; not to be walked while it changes
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    // Refused (false, with a warning) when the parent lies below this node.
    bool SetParent(Node* parent, KeepPose keep = KeepPose::World);
    bool IsBelow(const Node& other) const;  // or the same
    // Stays when the scene is replaced, with everything below it. The node becomes a root.
    void SurviveSceneLoads();

    // --- place -----------------------------------------------------------------------------------------------------
    Vec3 LocalPosition() const { return _position; }
    Quat LocalRotation() const { return _rotation; }
    Vec3 LocalScale() const { return _scale; }
    void SetLocalPosition(Vec3 position);
    void SetLocalRotation(Quat rotation);
    void SetLocalScale(Vec3 scale);
    void SetLocalPose(Vec3 position, Quat rotation = {}, Vec3 scale = {1, 1, 1});

    Vec3 Position() const { return ToWorld().Point({}); }
    Quat Rotation() const;
    void SetPosition(Vec3 position);
    void SetRotation(Quat rotation);
    const Mat4& ToWorld() const;  // local to world
    Vec3 WorldPoint(Vec3 local) const { return ToWorld().Point(local); }
    Vec3 LocalPoint(Vec3 world) const { return ToWorld().Inverse().Point(world); }
    // Grows with every change of the world pose of this node or one above it.
    uint32_t PoseVersion() const;

    // --- components ------------------------------------------------------------------------------------------------
    // Created and enabled run inside this call when the node is active.
    template <class T, class... Args>
    T& Add(Args&&... args) {
        auto component = std::make_unique<T>(std::forward<Args>(args)...);
        T& added = *component;
        Attach(std::move(component), Component::CallbacksOf<T>());
        return added;
    }
    // The same, but the callbacks run later, in Wake: templates fill the fields of all nodes first.
    template <class T>
    T& AddAsleep() {
        _asleep = true;
        T& added = Add<T>();
        _asleep = false;
        return added;
    }
    void Wake();  // this node's sleepers and those below it, each created and enabled in turn, parents first

    template <class T>
    T* Get() const {
        for (const auto& component : _components) {
            if (component->_ending) continue;
            if (T* found = dynamic_cast<T*>(component.get())) return found;
        }
        return nullptr;
    }
    template <class T>
    T& GetOrAdd() {
        T* found = Get<T>();
        return found ? *found : Add<T>();
    }
    template <class T>
    T* GetAbove() const {  // on this node or the nearest one above it
        for (const Node* node = this; node; node = node->_parent) {
            if (T* found = node->Get<T>()) return found;
        }
        return nullptr;
    }
    template <class T>
    T* GetBelow(bool includeHidden = true) const {  // this node first, then depth first
        if (!includeHidden && !_active) return nullptr;
        if (T* found = Get<T>()) return found;
        for (const Node* child : _children) {
            if (T* found = child->GetBelow<T>(includeHidden)) return found;
        }
        return nullptr;
    }
    template <class T>
    std::vector<T*> GetAllBelow(bool includeHidden = true) const {
        std::vector<T*> found;
        CollectBelow(found, includeHidden);
        return found;
    }
    std::span<const std::unique_ptr<Component>> Components() const { return _components; }

    Node* FindChild(std::string_view name) const;  // among the direct children
    Node* FindBelow(std::string_view name) const;  // at any depth, nearest level first

    // The component that gives this node size and place, if one does (the UI's rectangles).
    Component* Place() const { return _place; }

    // --- for those that keep a picture of a tree -------------------------------------------------------------------
    // What has changed here since it was last taken: the local pose, which components are active, the list of visible
    // children, or something farther below. What lies below a visible node without changes has none either.
    enum Change : uint8_t { kPose = 1, kComponents = 2, kChildren = 4, kBelow = 8 };
    uint8_t TakeChanges() { return std::exchange(_changes, uint8_t{0}); }
    bool HasChanges() const { return _changes != 0; }
    void Note(Change change);

    // The camera mask's side of things: which cameras see what hangs on this node. Not the drawing order.
    int RenderLayer() const { return _renderLayer; }
    void SetRenderLayer(int layer) { _renderLayer = layer; }

private:
    friend class World;
    friend class Component;

    explicit Node(std::string name) : _name(std::move(name)) {}
    void Attach(std::unique_ptr<Component> component, Component::FrameCallbacks callbacks);
    void RefreshActive();
    void PoseChanged();
    void LeaveParent();
    void EndComponents();
    void EndLives();
    template <class T>
    void CollectBelow(std::vector<T*>& found, bool includeHidden) const {
        if (!includeHidden && !_active) return;
        for (const auto& component : _components) {
            if (component->_ending) continue;
            if (T* match = dynamic_cast<T*>(component.get())) found.push_back(match);
        }
        for (const Node* child : _children) child->CollectBelow(found, includeHidden);
    }

    std::string _name;
    Node* _parent = nullptr;
    std::vector<Node*> _children;  // owned
    std::vector<std::unique_ptr<Component>> _components;
    Vec3 _position;
    Quat _rotation;
    Vec3 _scale{1, 1, 1};
    mutable Mat4 _toWorld;
    mutable uint32_t _poseVersion = 1;
    mutable bool _poseIsStale = true;
    Component* _place = nullptr;
    int _renderLayer = 0;
    uint8_t _changes = 0;
    uint32_t _timesHidden = 0;
    bool _selfActive = true;
    bool _active = false;
    bool _asleep = false;
    bool _survives = false;
    bool _ending = false;
};

}  // namespace quenrel
