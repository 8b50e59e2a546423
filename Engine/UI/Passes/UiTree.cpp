#include "Engine/UI/Passes/UiTree.h"

#include "Engine/UI/Layout.h"
#include "Engine/UI/Passes/LayoutPass.h"
#include "Engine/UI/Widgets.h"

namespace quenrel {

namespace {

std::vector<Canvas*> gCanvases;
std::vector<Ref<Rectangle>> gResized, gStaleLayouts;
uint64_t gVersion = 1;

constexpr float kFinger = 88;

using Branch = Rectangle::Branch;

template <class T>
bool Take(Component& component, T*& part) {
    T* found = dynamic_cast<T*>(&component);
    if (found) part = found;
    return found;
}

void CollectParts(Branch& b, const Node& node) {
    b.graphics.clear();
    b.canvas = nullptr, b.group = nullptr, b.clip = nullptr, b.cover = nullptr;
    b.widget = nullptr, b.layout = nullptr, b.element = nullptr, b.fit = nullptr;
    for (const auto& component : node.Components()) {
        if (!component->IsActive()) continue;
        Component& c = *component;
        if (Graphic* graphic = nullptr; Take(c, graphic)) {
            b.graphics.push_back(graphic);
        } else {
            Take(c, b.widget) || Take(c, b.layout) || Take(c, b.group) || Take(c, b.clip) || Take(c, b.element) ||
                Take(c, b.fit) || Take(c, b.canvas) || Take(c, b.cover);
        }
    }
}

}  // namespace

const std::vector<Canvas*>& UiTree::Canvases() { return gCanvases; }
uint64_t UiTree::Version() { return gVersion; }
std::vector<Ref<Rectangle>>& UiTree::Resized() { return gResized; }
std::vector<Ref<Rectangle>>& UiTree::StaleLayouts() { return gStaleLayouts; }

void UiTree::Add(Canvas& canvas) {
    gCanvases.push_back(&canvas);
    ++gVersion;
}

void UiTree::Remove(Canvas& canvas) {
    std::erase(gCanvases, &canvas);
    ++gVersion;
}

void UiTree::Refresh() {
    for (size_t i = 1; i < gCanvases.size(); ++i) {
        if (gCanvases[i - 1]->order <= gCanvases[i]->order) continue;
        std::swap(gCanvases[i - 1], gCanvases[i]);
        ++gVersion;
        i = 0;
    }
    for (const Canvas* canvas : gCanvases) {
        if (!canvas->GetNode().HasChanges()) continue;
        ++gVersion;
        Refresh(*Rectangle::Of(canvas->GetNode()));
    }
}

uint8_t UiTree::Refresh(Rectangle& rectangle) {
    Branch& branch = Of(rectangle);
    Node& node = rectangle.GetNode();
    const uint8_t changes = node.TakeChanges();
    const bool listChanged = changes & Node::kChildren;
    bool wantsLayout = changes & (Node::kChildren | Node::kComponents);

    if (changes & Node::kComponents) CollectParts(branch, node);
    if (listChanged) {
        branch.children.clear();
        for (const Node* child : node.Children()) {
            if (child->Place() && child->IsSelfActive()) branch.children.push_back({Rectangle::Of(*child), {}});
        }
    }
    if (changes & (Node::kChildren | Node::kBelow)) {
        for (Branch::Child& child : branch.children) {
            const bool changed = child.rectangle->GetNode().HasChanges();
            if (!changed && !listChanged) continue;
            if (changed && (Refresh(*child.rectangle) & Node::kComponents)) wantsLayout = true;
            child.box = Affine::Of(child.rectangle->GetNode()).Box(Of(*child.rectangle).reach);
        }
    }
    if (wantsLayout) ContentChanged(rectangle);

    branch.reach = rectangle.LocalRect();
    if (branch.clip) return changes;
    for (const Graphic* graphic : branch.graphics) {
        const float more = graphic->Overhang();
        const Rect own = rectangle.LocalRect();
        branch.reach = branch.reach.Union({own.x - more, own.y - more, own.width + 2 * more, own.height + 2 * more});
    }
    if (branch.widget) branch.reach = branch.reach.Union(TouchArea(rectangle));
    for (const Branch::Child& child : branch.children) branch.reach = branch.reach.Union(child.box);
    return changes;
}

Rect UiTree::TouchArea(const Rectangle& rectangle) {
    const Branch& branch = Of(rectangle);
    Rect area = rectangle.LocalRect();
    for (const Graphic* graphic : branch.graphics) area = area.Union(graphic->TouchArea());
    if (!branch.widget) return area;
    const Vec2 border{std::max(0.0f, kFinger - area.width) / 2, std::max(0.0f, kFinger - area.height) / 2};
    return Rect::Between(area.Min() - border, area.Max() + border);
}

void UiTree::SizeChanged(Rectangle& rectangle) {
    Branch& branch = Of(rectangle);
    rectangle.GetNode().Note(Node::kPose);
    branch.sizeIsLaidOut = LayoutPass::IsRunning();
    if (std::exchange(branch.sizeIsNew, true)) return;
    gResized.push_back(&rectangle);
}

void UiTree::ContentChanged(Rectangle& rectangle) {
    Branch& branch = Of(rectangle);
    if ((!branch.layout && !branch.fit) || std::exchange(branch.layoutIsStale, true)) return;
    gStaleLayouts.push_back(&rectangle);
}

}  // namespace quenrel
