#include "Engine/Graphics/Painting/WorldPainter.h"

#include <deque>
#include <ranges>

#include "Engine/Graphics/Camera.h"
#include "Engine/Graphics/Painting/Device.h"
#include "Engine/Graphics/Painting/Glow.h"
#include "Engine/Graphics/Painting/KeptPicture.h"
#include "Engine/Graphics/Painting/MovingPicture.h"
#include "Engine/Scene/Node.h"

namespace quenrel {

namespace {

constexpr int kFramesToRest = 3;
constexpr size_t kWorthAPicture = 6000;  // indices; fewer are drawn as quickly as a picture
constexpr size_t kMostPictures = 4;
constexpr float kMostMovingScreens = 8;  // that pictures of what moves may fill
// In pixels of plain ink, as Item::Work has it. What moves is drawn anew in every frame up to here, which is sharper.
constexpr float kMostMovingWork = 1e6f;
constexpr float kWorkOnPictures = 4e6f;  // in a frame
constexpr float kWorkOfAFrame = 6e6f;    // besides. What would take more is drawn coarser,
constexpr float kCoarseWork = 2e6f;      // until it takes no more than this
constexpr float kCardVsSoftware = 10;    // a graphics card has time for so many times more of these three
constexpr int kCoarsest = 8;
constexpr int kFramesToSharpen = 10;  // by then most of it has dried, and is on a picture

constexpr const char* kFaded = R"(
in vec2 at;
uniform sampler2D picture;
uniform float opacity;
out vec4 result;
void main() { result = texture(picture, at) * opacity; }
)";

// What is painted in one go: an item, or a picture of several.
struct Step {
    const Item* item;
    const KeptPicture* picture;
    const MovingPicture* moving = nullptr;
    float Opacity() const { return item ? item->Opacity() : 1; }
};

// What the screen shows.
struct Shown {
    View view;
    Color background = kWhite;
    uint32_t layers = 0;
    bool glow = false;
    bool operator==(const Shown&) const = default;
};

std::vector<std::unique_ptr<Item>> gItems;  // back to front
std::vector<Rect> gGone;                    // where something was that is no more
Shown gShown;
int gStill = 0;  // frames since the camera moved
std::vector<std::unique_ptr<KeptPicture>> gPictures;
std::vector<std::unique_ptr<MovingPicture>> gMovingPictures;
float gMovingPixels = 0;      // of these
int gCoarseness = 1;          // pixels that become one where strokes themselves are drawn
std::optional<Rect> gCoarse;  // where the screen has such pixels
int gFine = 0;                // frames since then
bool gIsBusy = false;         // with pictures that aren't ready
std::vector<Step> gSteps;
std::unique_ptr<Surface> gSheet;  // for neighbours that are put together first
Damage gBelow;                    // where anything but what floats has changed
size_t gFloating = 0;             // so many steps, from the top
std::optional<Surface> gPage;     // all below those
const std::vector<const Item*> kNoItems;

bool InOrder(const std::unique_ptr<Item>& a, const std::unique_ptr<Item>& b) {
    return a->Who().GetPlace() < b->Who().GetPlace();
}

Shown WhatToShow() {
    const Camera* camera = Camera::Main();
    const int width = Screen::Width(), height = Screen::Height();
    if (!camera) return {{{}, width, height}};
    const uint32_t layers = camera->cullingMask & ~(1u << kHiddenLayer);
    return {{camera->ToClip(), width, height}, camera->background, layers, camera->glow};
}

// How many of these dry neighbours belong on a picture. A little on higher layers, as hints are, stays off it: the next
// stroke would come in below that, and the picture would have to be mended through all its strokes.
size_t CountBelowLightTop(std::span<Item* const> run) {
    size_t count = run.size(), indices = 0;
    for (size_t i = run.size(); i-- > 1;) {
        indices += run[i]->IndexCount();
        if (run[i]->picture || indices >= kWorthAPicture) break;
        if (run[i]->Who().GetPlace().layer != run[i - 1]->Who().GetPlace().layer) count = i;
    }
    return count;
}

// Neighbours that are dry go onto pictures: the ones they are on already, if these are still free.
void PutOnPictures(std::span<Item* const> dry) {
    const std::span<Item* const> run = dry.first(CountBelowLightTop(dry));
    auto isFree = [](const KeptPicture* picture) { return picture && picture->items.empty(); };
    KeptPicture* picture = nullptr;
    size_t indices = 0;
    for (const Item* item : run) {
        indices += item->IndexCount();
        if (!picture && isFree(item->picture)) picture = item->picture;
    }
    if (!picture && indices >= kWorthAPicture) {
        const auto found = std::ranges::find_if(gPictures, [&](const auto& p) { return isFree(p.get()); });
        if (found != gPictures.end()) {
            picture = found->get();
        } else if (gPictures.size() < kMostPictures) {
            picture = gPictures.emplace_back(std::make_unique<KeptPicture>()).get();
        }
    }
    for (Item* item : run) {
        if (!picture) {
            item->picture = nullptr;
            gSteps.push_back({item, nullptr});
            continue;
        }
        if (item->picture != picture && isFree(item->picture)) picture = item->picture;
        if (picture->items.empty()) gSteps.push_back({nullptr, picture});
        picture->items.push_back(item);
        item->picture = picture;
    }
    for (const Item* item : dry.subspan(run.size())) gSteps.push_back({item, nullptr});
}

const Node* Above(const Item& item) { return item.Who().GetNode().Parent(); }

// Not turned about x or y: a picture of what is seen from the side would show too little of it later.
bool FacesUs(const Node& node) {
    constexpr float kFlat = 1e-3f;
    const Mat4& pose = node.ToWorld();
    return std::abs(pose.Direction({1, 0}).z) < kFlat && std::abs(pose.Direction({0, 1}).z) < kFlat;
}

bool OnlyMoves(const Item& item) {
    if (!item.IsSeen() || item.IsDry() || !item.OnlyMoves() || item.Opacity() != 1 || !Above(item)) return false;
    return item.Who().ToWorld() == item.Who().GetNode().ToWorld();  // a line may stay where it is
}

bool IsMuchMoving() {
    float work = 0;
    for (const auto& item : gItems) {
        if (OnlyMoves(*item)) work += item->Work(gShown.view, gShown.view.All());
    }
    return work > (gMovingPictures.empty() ? kMostMovingWork : kMostMovingWork / 2);  // not now and then
}

// It is drawn sharp again.
void TakeOffMovingPicture(Item& item, Damage& damage) {
    if (std::exchange(item.moving, nullptr)) damage.Add(item.Pixels());
}

// Neighbours below one node move as one picture, where that takes much less time than to draw them. Else none.
MovingPicture* FindMovingPicture(std::span<Item* const> run) {
    if (!FacesUs(*Above(*run[0]))) return nullptr;
    float work = 0;
    Bounds world;
    for (const Item* item : run) {
        work += item->Work(gShown.view, gShown.view.All());
        world.Add(item->World());
    }
    const auto width = static_cast<float>(gShown.view.width), height = static_cast<float>(gShown.view.height);
    const Rect box = gShown.view.ToPixels(world);
    const float pixels = std::min(box.width, width) * std::min(box.height, height);
    MovingPicture* picture = run[0]->moving;
    if (picture && !picture->items.empty()) picture = nullptr;
    // One that is there already stays, even if the box around it grows as it turns.
    const bool isWorthIt = work > (picture ? 1.0f : 2.0f) * pixels;
    if (!isWorthIt || gMovingPixels + pixels > kMostMovingScreens * width * height) return nullptr;
    gMovingPixels += pixels;
    return picture ? picture : gMovingPictures.emplace_back(std::make_unique<MovingPicture>()).get();
}

void PutOnMovingPicture(std::span<Item* const> run, Damage& damage) {
    if (run.empty()) return;
    MovingPicture* picture = FindMovingPicture(run);
    if (picture) picture->items.assign(run.begin(), run.end());
    if (picture) gSteps.push_back({nullptr, nullptr, picture});
    for (Item* item : run) {
        if (!picture) TakeOffMovingPicture(*item, damage);
        if (!picture) gSteps.push_back({item, nullptr});
        item->moving = picture;
    }
}

// Where pictures of what is dry or moves aren't ready, their strokes themselves are drawn.
void DrawWhatIsNotReady() {
    thread_local std::vector<Step> planned;
    planned.swap(gSteps);
    gSteps.clear();
    for (const Step& step : planned) {
        const auto& items = step.picture ? step.picture->items : step.moving ? step.moving->items : kNoItems;
        const size_t ready = step.picture                                       ? step.picture->Count()
                             : step.moving && step.moving->IsReady(gShown.view) ? items.size()
                                                                                : 0;
        if (step.item || ready > 0) gSteps.push_back(step);
        for (const Item* item : std::span(items).subspan(ready)) gSteps.push_back({item, nullptr});
    }
}

// What the present target shows, and how coarse strokes may be on it.
struct Canvas {
    const View& view;
    bool halfFloat = false;
    int coarseness = 1;
};

void DrawItems(std::span<const Step> run, const View& view, const Rect& part) {
    thread_local std::vector<const Item*> items;
    items.clear();
    for (const Step& step : run) items.push_back(step.item);
    Item::Draw(items, view, part);
}

// Neighbours that fade alike do so as one picture. That takes one sheet for a whole part of a drawing instead of one
// for each stroke, and no darker spots come up where its strokes cross. Coarse ones are drawn on a smaller sheet.
void PaintOnSheet(std::span<const Step> run, const Canvas& canvas, const Rect& part) {
    Bounds content;
    for (const Step& step : run) content.Add(step.item->World());
    const Rect seen = Whole(canvas.view.ToPixels(content)).Intersection(part);
    if (!(seen.width > 0 && seen.height > 0)) return;
    const auto smaller = [&](int size) { return (size + canvas.coarseness - 1) / canvas.coarseness; };
    const View view{canvas.view.toClip, smaller(canvas.view.width), smaller(canvas.view.height)};
    const float x = static_cast<float>(view.width) / static_cast<float>(canvas.view.width);
    const float y = static_cast<float>(view.height) / static_cast<float>(canvas.view.height);
    const Rect scaled{seen.x * x, seen.y * y, seen.width * x, seen.height * y};
    const Rect small = Whole(Grown(scaled, 1)).Intersection(view.All());
    if (!gSheet || gSheet->Width() != view.width || gSheet->Height() != view.height ||
        gSheet->IsHalfFloat() != canvas.halfFloat) {
        gSheet = std::make_unique<Surface>(view.width, view.height, canvas.halfFloat);
    }
    const Gpu::Target target = Gpu::GetTarget();
    Gpu::DrawInto(*gSheet);
    Gpu::ClipTo(small);
    Gpu::Clear(kClear);
    DrawItems(run, view, small);
    Gpu::DrawInto(target);
    Gpu::ClipTo(seen);
    glUniform1f(glGetUniformLocation(Gpu::Use(kFaded), "opacity"), run[0].Opacity());
    Gpu::DrawAll(gSheet->Texture(), canvas.coarseness == 1);
    Gpu::ClipTo(part);
}

void PaintSteps(std::span<const Step> steps, const Canvas& canvas, const Rect& part) {
    for (auto step = steps.begin(); step != steps.end();) {
        if (!step->item) {
            step->picture ? step->picture->Paint(canvas.view, part) : step->moving->Paint(canvas.view, part);
            ++step;
            continue;
        }
        const float opacity = step->Opacity();
        const auto isAlike = [&](const Step& other) { return other.item && other.Opacity() == opacity; };
        const auto next = std::find_if_not(step, steps.end(), isAlike);
        if (opacity < 1 || canvas.coarseness > 1) {
            PaintOnSheet({step, next}, canvas, part);
        } else {
            DrawItems({step, next}, canvas.view, part);
        }
        step = next;
    }
}

// To draw the strokes themselves in these parts of the screen.
float WorkIn(std::span<const Rect> parts) {
    float work = 0;
    for (const Step& step : gSteps) {
        if (!step.item) continue;
        for (const Rect& part : parts) work += step.item->Work(gShown.view, part);
    }
    return work;
}

// Once a stroke grows, the few things on the layers above it, as the others' pens are, float over a picture of the
// page. Else all that is wet would be drawn again below each of them whenever it moves.
size_t CountFloating() {
    constexpr size_t kFew = 600;  // indices
    const auto grows = [](const Step& step) {
        return step.item && step.item->IndexCount() >= kFew && !step.item->IsDry() && !step.item->OnlyMoves();
    };
    if (gShown.glow || gStill < kFramesToRest) return 0;
    float changed = 0;
    for (const Rect& part : gBelow.Parts()) changed += Area(part);
    const bool isStillGood = gPage && changed < Area(gBelow.All()) / 2;
    if (!isStillGood && std::ranges::none_of(gSteps, grows)) return 0;
    size_t count = 0, indices = 0;
    for (size_t i = gSteps.size(); i-- > 1;) {
        const Item *item = gSteps[i].item, *below = gSteps[i - 1].item;
        if (!item || item->Opacity() < 1 || (indices += item->IndexCount()) >= kFew) break;
        if (!below || item->Who().GetPlace().layer != below->Who().GetPlace().layer) count = gSteps.size() - i;
    }
    return count;
}

void LetFloat() {
    size_t left = gFloating = CountFloating();
    for (const auto& item : std::views::reverse(gItems)) {
        if (!item->IsSeen()) continue;
        if (std::exchange(item->floats, left > 0) != (left > 0)) gBelow.Add(item->Pixels());
        if (left > 0) --left;
    }
}

float Strength() { return Graphics::IsSoftware() ? 1 : kCardVsSoftware; }

void ChooseCoarseness(Damage& damage) {
    const float work = WorkIn(gFloating > 0 ? gBelow.Parts() : damage.Parts()) / Strength();
    if (work > kWorkOfAFrame) {
        gCoarseness = std::clamp(static_cast<int>(std::ceil(std::sqrt(work / kCoarseWork))), 2, kCoarsest);
        return;
    }
    gCoarseness = 1;
    if (!gCoarse || gIsBusy || ++gFine < kFramesToSharpen) return;
    // Strip by strip from below, and at least one.
    constexpr float kStrip = 32;
    for (float left = kWorkOfAFrame - work; gCoarse && left > 0;) {
        const Rect strip{gCoarse->x, gCoarse->y, gCoarse->width, std::min(gCoarse->height, kStrip)};
        damage.Add(strip);
        gBelow.Add(strip);
        left -= (WorkIn(std::span(&strip, 1)) + Area(strip)) / Strength();
        gCoarse->y += strip.height;
        gCoarse->height -= strip.height;
        if (gCoarse->height <= 0) gCoarse = {};
    }
}

void PaintPage(const Rect& part) {
    if (gCoarseness > 1) {
        gCoarse = gCoarse ? gCoarse->Union(part) : part;
        gFine = 0;
    }
    Gpu::ClipTo(part);
    const std::span<const Step> steps = std::span(gSteps).first(gSteps.size() - gFloating);
    const KeptPicture* lowest = steps.empty() ? nullptr : steps[0].picture;
    const bool isBegun = lowest && lowest->PaintWithPaper(gShown.background, gShown.view, part);
    if (!isBegun) Gpu::Clear(gShown.background);
    PaintSteps(steps.subspan(isBegun), {gShown.view, gShown.glow, gCoarseness}, part);
}

// What fades in other company looks different where it crosses the others.
void AddNewCompany(Damage& damage) {
    const Item* first = nullptr;
    for (const auto& item : gItems) {
        if (!item->IsSeen()) continue;
        if (!first || first->Opacity() != item->Opacity()) first = item.get();
        if (item->Opacity() < 1 && std::exchange(item->fadesWith, first) != first) damage.Add(item->Pixels());
    }
}

}  // namespace

void WorldPainter::Add(Renderer& renderer) { gItems.push_back(std::make_unique<Item>(renderer)); }

void WorldPainter::Remove(Renderer& renderer) {
    const auto item = std::ranges::find(gItems, &renderer, [](const auto& i) { return &i->Who(); });
    if (item == gItems.end()) return;
    if ((*item)->IsSeen()) gGone.push_back((*item)->Pixels());
    gItems.erase(item);
}

void WorldPainter::Stop() {
    gPictures.clear();
    gMovingPictures.clear();
    gSteps.clear();
    gSheet.reset();
    gPage.reset();
    gFloating = 0;
    gShown = {};
    gCoarse = {};
    for (auto& item : gItems) item = std::make_unique<Item>(item->Who());
}

void WorldPainter::DropPictures() {
    for (const auto& picture : gPictures) *picture = {};
    for (const auto& picture : gMovingPictures) *picture = {};
}

bool WorldPainter::WillBeSharper() { return gCoarse || gIsBusy || gStill < kFramesToRest; }
bool WorldPainter::Glows() { return gShown.glow; }
const View& WorldPainter::GetView() { return gShown.view; }

void WorldPainter::AddChanges(Damage& damage) {
    const Shown shown = WhatToShow();
    gStill = shown == gShown ? gStill + 1 : 0;
    gShown = shown;
    gBelow.Reset(shown.view.width, shown.view.height);
    if (gStill == 0) gBelow.AddAll();
    for (const Rect& pixels : gGone) gBelow.Add(pixels);
    gGone.clear();

    for (const auto& item : gItems) item->Update(shown.view, shown.layers, item->floats ? damage : gBelow);
    if (!std::ranges::is_sorted(gItems, InOrder)) std::ranges::sort(gItems, InOrder);
    AddNewCompany(gBelow);

    gSteps.clear();
    for (const auto& picture : gPictures) picture->items.clear();
    for (const auto& picture : gMovingPictures) picture->items.clear();
    gMovingPixels = 0;
    const bool isMuchMoving = IsMuchMoving();
    thread_local std::vector<Item*> dry, moving;  // neighbours; one of the two is empty
    const auto putDown = [&] {
        PutOnPictures(dry);
        PutOnMovingPicture(moving, gBelow);
        dry.clear();
        moving.clear();
    };
    for (const auto& item : gItems) {
        const bool isDry = item->IsSeen() && item->IsDry() && item->Opacity() == 1;
        const bool isMoving = isMuchMoving && OnlyMoves(*item);
        if (!isDry) item->picture = nullptr;
        if (!isMoving) TakeOffMovingPicture(*item, gBelow);
        if (!item->IsSeen()) continue;
        const bool goesOn = isDry ? moving.empty() : isMoving && !moving.empty() && Above(*moving[0]) == Above(*item);
        if (!goesOn) putDown();
        if (isDry) {
            dry.push_back(item.get());
        } else if (isMoving) {
            moving.push_back(item.get());
        } else {
            gSteps.push_back({item.get(), nullptr});
        }
    }
    putDown();
    std::erase_if(gPictures, [](const auto& picture) { return picture->items.empty(); });
    std::erase_if(gMovingPictures, [](const auto& picture) { return picture->items.empty(); });
    float spareWork = kWorkOnPictures * Strength();
    for (const auto& picture : gMovingPictures) picture->Update(shown.view, shown.glow, spareWork);
    for (const auto& picture : gPictures) {
        if (picture->Update(shown.view, gStill >= kFramesToRest, shown.glow, spareWork)) gBelow.AddAll();
    }
    DrawWhatIsNotReady();
    gIsBusy = spareWork <= 0;
    LetFloat();
    for (const Rect& part : gBelow.Parts()) damage.Add(part);
}

void WorldPainter::Prepare(Damage& damage) {
    if (gFloating == 0) {
        gPage.reset();
    } else if (!gPage || gPage->IsDoubtful()) {
        gPage.emplace(gShown.view.width, gShown.view.height);
        gBelow.AddAll();
    }
    ChooseCoarseness(damage);
    if (!gPage) return;
    Gpu::DrawInto(*gPage);
    for (const Rect& part : gBelow.Parts()) PaintPage(part);
}

void WorldPainter::Paint(const Rect& part) {
    if (!gPage) return PaintPage(part);
    Gpu::ClipTo(part);
    Gpu::SetMix(Mix::Replace);
    Gpu::DrawPicture(gPage->Texture(), {});
    Gpu::SetMix(Mix::Over);
    PaintSteps(std::span(gSteps).last(gFloating), {gShown.view}, part);
}

void WorldPainter::Capture(const Camera& camera, Surface& surface, bool isOnTop) {
    const float aspect = static_cast<float>(surface.Width()) / static_cast<float>(surface.Height());
    const View view{camera.ToClip(aspect), surface.Width(), surface.Height()};
    Damage all;
    all.Reset(view.width, view.height);
    if (camera.glow && !surface.glow) surface.glow = std::make_unique<Glow>();
    Gpu::DrawInto(camera.glow ? surface.glow->World(view) : surface);
    if (!isOnTop) Gpu::Clear(camera.background);
    std::ranges::sort(gItems, InOrder);
    std::deque<Item> items;
    std::vector<Step> steps;
    for (const auto& item : gItems) {
        item->NoteDrawnElsewhere();
        Item& fresh = items.emplace_back(item->Who());
        fresh.Update(view, camera.cullingMask, all);
        if (fresh.IsSeen()) steps.push_back({&fresh, nullptr});
    }
    PaintSteps(steps, {view, camera.glow}, all.All());
    if (!camera.glow) return;
    surface.glow->Update(view, all.All());
    Gpu::DrawInto(surface);
    surface.glow->Paint(all.All());
}

}  // namespace quenrel
