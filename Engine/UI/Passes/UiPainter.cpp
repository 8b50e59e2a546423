#include "Engine/UI/Passes/UiPainter.h"

#include "Engine/Base/Log.h"
#include "Engine/Graphics/Painting/Overlay.h"
#include "Engine/UI/Passes/UiTree.h"
#include "Engine/UI/Widgets.h"

namespace quenrel {

namespace {

struct Item {
    Graphic* graphic;
    Affine toScreen;
    Rect clip;
    float alpha;
    Color tint{};  // and the texture's content, as they were handed over last
    uint64_t textureVersion = 0;
};
struct SeenGroup {
    const Group* group;
    float alpha;
    bool ignoresParents;
};
struct SeenCanvas {
    const Canvas* canvas;
    float alpha;  // of the groups above it
};

// What is seen, back to front, as long as the tree stays as it is.
std::vector<Item> gItems;
std::vector<SeenGroup> gGroups;
std::vector<SeenCanvas> gCanvases;
uint64_t gVersion = 0;

Vec2 Rounded(Vec2 v) { return {std::round(v.x), std::round(v.y)}; }

struct View {
    Affine toScreen;
    Rect clip;  // pixels
    float alpha = 1;
    bool disabled = false;
};

}  // namespace

struct UiPainter::Walker {
    float scale;

    void Visit(const Rectangle& rectangle, View view) {
        const Rectangle::Branch& branch = UiTree::Of(rectangle);
        if (const Group* group = branch.group) {
            gGroups.push_back({group, group->alpha, group->ignoresParents});
            view.alpha = group->ignoresParents ? group->alpha : view.alpha * group->alpha;
        }
        if (branch.widget && branch.widget->IsSwitchedOff()) view.disabled = true;
        for (Graphic* graphic : branch.graphics) {
            graphic->_shift = graphic->Shift();
            view.toScreen.origin += view.toScreen.Direction(graphic->_shift);
        }
        if (view.toScreen.IsFlat()) return;
        if (branch.clip) view.clip = view.clip.Intersection(view.toScreen.Box(rectangle.LocalRect()));
        if (view.clip.width <= 0 || view.clip.height <= 0) return;

        if (view.alpha > 0) {
            for (Graphic* graphic : branch.graphics) Add(*graphic, view);
        }
        const Rect seen = view.toScreen.Inverse().Box(view.clip);
        for (const auto& child : branch.children) {
            if (!child.box.Overlaps(seen) || UiTree::Of(*child.rectangle).canvas) continue;
            View below = view;
            below.toScreen = view.toScreen * Affine::Of(child.rectangle->GetNode());
            // What scrolls goes from pixel to pixel as a whole, or its texts and cards would tremble side by side.
            if (branch.clip) below.toScreen.origin = Rounded(below.toScreen.origin);
            Visit(*child.rectangle, below);
        }
    }

    void Add(Graphic& graphic, const View& view) {
        if (std::exchange(graphic._disabled, view.disabled) != view.disabled) graphic._stale = true;
        Affine toScreen = view.toScreen;
        const bool isPlain = toScreen.right.y == 0 && toScreen.up.x == 0 && Approximately(toScreen.right.x, scale) &&
                             Approximately(toScreen.up.y, scale);
        if (isPlain && graphic.IsOnPixels()) {
            toScreen.origin = Rounded(toScreen.origin);
        }
        gItems.push_back({&graphic, toScreen, view.clip, view.alpha});
    }
};

namespace {

bool GroupsChanged() {
    for (const SeenCanvas& seen : gCanvases) {
        if (Group::Above(seen.canvas->GetNode().Parent()).alpha != seen.alpha) return true;
    }
    for (const SeenGroup& seen : gGroups) {
        if (seen.group->alpha != seen.alpha || seen.group->ignoresParents != seen.ignoresParents) return true;
    }
    return false;
}

}  // namespace

// True when it has another mesh now.
bool UiPainter::FillMesh(Graphic& graphic, float scale) {
    const Rect area = graphic.Area();
    if (!graphic._stale && graphic._filledArea == area && graphic._filledScale == scale && !graphic.LooksDifferent()) {
        return false;
    }
    graphic._stale = false;
    graphic._filledArea = area;
    graphic._filledScale = scale;
    graphic._mesh.Clear();
    try {
        graphic.Fill(graphic._mesh, scale);
    } catch (...) {
        LogException("Node '" + graphic.GetNode().Name() + "' can't be drawn");
    }
    return true;
}

// Brings all that is seen up to date; false when nothing of it has changed.
bool UiPainter::Refresh(float scale) {
    bool isNew = false;
    for (Item& item : gItems) {
        isNew |= FillMesh(*item.graphic, scale);
        const Texture* texture = item.graphic->_mesh.texture.get();
        const Color tint = item.graphic->Tint().WithAlpha(item.graphic->Tint().a * item.alpha);
        const uint64_t version = texture ? texture->Version() : 0;
        isNew |= tint != item.tint || version != item.textureVersion;
        item.tint = tint;
        item.textureVersion = version;
    }
    return isNew;
}

// A card that sinks takes along what lies below its node.
bool UiPainter::ShiftsChanged() {
    return std::any_of(gItems.begin(), gItems.end(),
                       [](const Item& item) { return item.graphic->_shift != item.graphic->Shift(); });
}

void UiPainter::Collect(float scale) {
    gVersion = UiTree::Version();
    gItems.clear();
    gGroups.clear();
    gCanvases.clear();
    Walker walker{scale};
    for (const Canvas* canvas : UiTree::Canvases()) {
        gCanvases.push_back({canvas, Group::Above(canvas->GetNode().Parent()).alpha});
        const Rect screen{0, 0, Screen::Size().x, Screen::Size().y};
        const View view{Affine::Of(canvas->GetNode().ToWorld()), screen, gCanvases.back().alpha};
        walker.Visit(*Rectangle::Of(canvas->GetNode()), view);
    }
}

void UiPainter::Paint() {
    UiTree::Refresh();
    const float scale = Canvas::PixelsPerUnit();
    bool isNew = gVersion != UiTree::Version() || GroupsChanged();
    if (isNew) Collect(scale);
    isNew |= Refresh(scale);
    if (!isNew) return;  // the overlay keeps what it has
    if (ShiftsChanged()) {
        Collect(scale);
        Refresh(scale);
    }

    Overlay::Begin();
    const Rect* clip = nullptr;
    for (const Item& item : gItems) {
        const UiMesh& mesh = item.graphic->_mesh;
        if (mesh.indices.empty()) continue;
        if (!clip || *clip != item.clip) Overlay::SetClip(*(clip = &item.clip));
        Overlay::Draw(mesh.texture, mesh.vertices, mesh.indices, item.toScreen.ToMatrix(), item.tint);
    }
}

}  // namespace quenrel
