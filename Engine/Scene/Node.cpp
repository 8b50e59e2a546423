/*
 * Runs the scene tree: who owns a node, whether it is active, where it stands and what has changed
 * in it. Activity and stale poses spread down from parent to child, while change marks climb
 * towards the root. World matrices are worked out only when read. Destroying goes in fixed steps,
 * from switching off through the last callbacks to the end of the Refs, and then leaves the memory
 * to the current World. Callbacks may reshape the tree in the middle of a walk, so the walks that
 * run them go over snapshots.
 */
#include "Engine/Scene/Node.h"

#include <algorithm>

#include "Engine/Base/Log.h"
#include "Engine/Scene/World.h"

namespace quenrel {

namespace {

// Callbacks may add, remove and reorder anything: whoever runs them walks a list of what was there before.
template <class T, class List>
std::vector<Ref<T>> Snapshot(const List& list) {
    std::vector<Ref<T>> refs;
    refs.reserve(list.size());
    for (const auto& item : list) refs.emplace_back(&*item);
    return refs;
}

}  // namespace

Node& Node::Create(std::string name, Node* parent) {
    Node* node = new Node(std::move(name));  // owned by the tree until Destroy hands it to the world
    if (parent) {
        node->_parent = parent;
        parent->_children.push_back(node);
        node->_renderLayer = parent->_renderLayer;
        parent->Note(kChildren);
    } else {
        World::Current()._roots.push_back(node);
    }
    node->_active = !parent || parent->_active;
    return *node;
}

Node::~Node() {
    // The node's own components follow as members, after the children. Nothing here takes the node
    // off its parent's list, so LeaveParent has to come before a node is deleted on its own.
    for (const Node* child : _children) delete child;
}

void Node::SetActive(bool active) {
    if (_selfActive == active || _ending) return;
    _selfActive = active;
    if (_parent) _parent->Note(kChildren);
    RefreshActive();
}

void Node::RefreshActive() {
    // Reads the parent's result, so parents have to be refreshed before their children. A node
    // switched on below a hidden parent stays inactive.
    const bool active = !_ending && _selfActive && (!_parent || _parent->_active);
    if (active == _active) return;
    _active = active;
    if (!active) ++_timesHidden;
    for (const Ref<Component>& component : Snapshot<Component>(_components)) {
        if (_active != active) return;  // a callback turned it back, and all below with it
        // Routines end before the component is refreshed. Their clean-up runs code that may
        // destroy it, so the Ref is tested again afterwards.
        if (component && !active) World::Current().Routines().StopAll(component.Get());
        if (component) component->Refresh();
    }
    for (const Ref<Node>& child : Snapshot<Node>(_children)) {
        if (_active != active) return;
        // A child that a callback moved elsewhere is still in the snapshot, but works out its
        // state from its present parent.
        if (child) child->RefreshActive();
    }
}

void Node::Attach(std::unique_ptr<Component> component, Component::FrameCallbacks callbacks) {
    Component& added = *component;
    added._node = this;
    added._callbacks = callbacks;
    _components.push_back(std::move(component));
    if (callbacks.places) {
        _place = &added;
        if (_parent) _parent->Note(kChildren);
    }
    // Comes last because it may run the first callbacks, which need the node set and the component
    // in the list. Sleepers wait for Wake.
    if (!_asleep) added.Refresh();
}

void Node::Wake() {
    for (const Ref<Component>& component : Snapshot<Component>(_components)) {
        if (component) component->Refresh();
    }
    for (const Ref<Node>& child : Snapshot<Node>(_children)) {
        if (child) child->Wake();
    }
}

void Node::Destroy() {
    if (_ending) return;
    _ending = true;
    // With _ending set this comes out as inactive, so everything below is disabled before
    // EndComponents ends the first component.
    RefreshActive();
    EndComponents();
    // Waits for all callbacks, since Refs into this part of the tree read as none from here on.
    EndLives();
    LeaveParent();
    World::Current()._destroyedNodes.emplace_back(this);
}

void Node::EndComponents() {
    _ending = true;
    for (const Ref<Component>& component : Snapshot<Component>(_components)) {
        if (component) component->End();
    }
    for (const Ref<Node>& child : Snapshot<Node>(_children)) {
        // A callback may have moved the child to another parent, where it lives on.
        if (child && child->_parent == this) child->EndComponents();
    }
}

void Node::EndLives() {
    for (const auto& component : _components) component->EndOfLife();
    for (Node* child : _children) child->EndLives();
    EndOfLife();
}

void Node::LeaveParent() {
    std::vector<Node*>& siblings = _parent ? _parent->_children : World::Current()._roots;
    std::erase(siblings, this);
    if (_parent) _parent->Note(kChildren);
    _parent = nullptr;
}

int Node::SiblingIndex() const {
    const std::vector<Node*>& siblings = _parent ? _parent->_children : World::Current()._roots;
    return static_cast<int>(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void Node::SetSiblingIndex(int index) {
    std::vector<Node*>& siblings = _parent ? _parent->_children : World::Current()._roots;
    std::erase(siblings, this);
    // The index counts without the node itself: moving a in [a b c] to 1 gives [b c] and then [b a
    // c]. Values out of range go to the nearest end.
    index = std::clamp(index, 0, static_cast<int>(siblings.size()));
    siblings.insert(siblings.begin() + index, this);
    if (_parent) _parent->Note(kChildren);
}

bool Node::IsBelow(const Node& other) const {
    for (const Node* node = this; node; node = node->_parent) {
        if (node == &other) return true;
    }
    return false;
}

bool Node::SetParent(Node* parent, KeepPose keep) {
    if (parent == _parent || _ending) return true;
    // IsBelow is true for the node itself too, so this also refuses a node as its own parent.
    if (parent && (parent->IsBelow(*this) || parent->_ending)) {
        LogWarning("Node '" + _name + "' can't hang below '" + parent->_name + "'");
        return false;
    }
    // Both are taken before leaving, since they are worked out through the old parent.
    const Mat4 world = ToWorld();
    const Quat rotation = Rotation();
    LeaveParent();
    _parent = parent;
    (parent ? parent->_children : World::Current()._roots).push_back(this);
    if (parent) parent->Note(kChildren);
    PoseChanged();
    if (keep == KeepPose::World) {
        // With nothing turned or scaled, a parent at x = 10 and a node at world x = 12 give a
        // local x of 2.
        const Mat4 local = parent ? parent->ToWorld().Inverse() * world : world;
        _position = local.Point({});
        _rotation = parent ? (parent->Rotation().Inverse() * rotation).Normalized() : rotation;
        const Quat back = _rotation.Inverse();  // what is left when the rotation is taken out keeps its sign: mirrored
        // An unturned x axis scaled by -2 comes back as (-2, 0, 0) and keeps the -2, where its
        // length would give 2.
        _scale = {(back * local.Direction({1, 0, 0})).x, (back * local.Direction({0, 1, 0})).y,
                  (back * local.Direction({0, 0, 1})).z};
        PoseChanged();
    }
    for (const Ref<Component>& component : Snapshot<Component>(_components)) {
        if (component) component->Run("moving to another node", &Component::OnParentChanged, keep);
    }
    RefreshActive();
    return true;
}

void Node::SurviveSceneLoads() {
    SetParent(nullptr);
    _survives = true;
}

void Node::SetLocalPosition(Vec3 position) {
    if (_position == position) return;
    _position = position;
    Note(kPose);
    PoseChanged();
}

void Node::SetLocalRotation(Quat rotation) {
    if (_rotation == rotation) return;
    _rotation = rotation;
    Note(kPose);
    PoseChanged();
}

void Node::SetLocalScale(Vec3 scale) {
    if (_scale == scale) return;
    _scale = scale;
    Note(kPose);
    PoseChanged();
}

void Node::SetLocalPose(Vec3 position, Quat rotation, Vec3 scale) {
    SetLocalPosition(position);
    SetLocalRotation(rotation);
    SetLocalScale(scale);
}

// Built from the rotations alone and not from the matrix, so scale doesn't enter it.
Quat Node::Rotation() const { return _parent ? (_parent->Rotation() * _rotation).Normalized() : _rotation; }

void Node::SetPosition(Vec3 position) { SetLocalPosition(_parent ? _parent->LocalPoint(position) : position); }

void Node::SetRotation(Quat rotation) {
    SetLocalRotation(_parent ? (_parent->Rotation().Inverse() * rotation).Normalized() : rotation);
}

// Whoever takes the changes starts above: a node that has some is known to those above it already.
void Node::Note(Change change) {
    const bool known = _changes != 0;
    _changes |= change;
    if (known) return;
    // The climb ends at the first node already marked kBelow, as those above it are marked too.
    for (Node* node = _parent; node && !(node->_changes & kBelow); node = node->_parent) node->_changes |= kBelow;
}

void Node::PoseChanged() {
    // A stale node has only stale nodes below it, since reading a pose freshens everything above.
    if (_poseIsStale) return;
    _poseIsStale = true;
    for (Node* child : _children) child->PoseChanged();
}

const Mat4& Node::ToWorld() const {
    if (_poseIsStale) {
        const Mat4 local = Mat4::Pose(_position, _rotation, _scale);
        _toWorld = _parent ? _parent->ToWorld() * local : local;
        _poseIsStale = false;
        // Counts when a stale pose is read, not when it is set: several moves between two reads
        // raise it by one.
        ++_poseVersion;
    }
    return _toWorld;
}

uint32_t Node::PoseVersion() const {
    // Without this a move that nobody has read yet would go uncounted. A new node starts stale at
    // 1, so its first read makes it 2.
    ToWorld();
    return _poseVersion;
}

Node* Node::FindChild(std::string_view name) const {
    for (Node* child : _children) {
        if (child->_name == name) return child;
    }
    return nullptr;
}

Node* Node::FindBelow(std::string_view name) const {
    if (Node* child = FindChild(name)) return child;
    // Goes through one child's whole subtree before the next child's, so a deep match below the
    // first child wins over a nearer one below the second.
    for (const Node* child : _children) {
        if (Node* found = child->FindBelow(name)) return found;
    }
    return nullptr;
}

}  // namespace quenrel
