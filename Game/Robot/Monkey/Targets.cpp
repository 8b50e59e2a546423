/*
 * Looks for what a tap could hit at this moment, by testing the middle of each pointer target in
 * the world. Names and pixels are copied out, so a list outlives its nodes but goes stale once the
 * screen changes.
 */
#include "Game/Robot/Monkey/Targets.h"

#include "Engine/Scene/World.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Widgets.h"

namespace quenrel {

std::vector<Target> FindTargets() {
    std::vector<Target> targets;
    for (Component* component : World::Current().FindAll<Component>(false)) {
        // Runs for each component, so a node with two pointer targets is listed twice.
        if (!dynamic_cast<IPointerTarget*>(component)) continue;
        const Node& node = component->GetNode();
        const Rectangle* place = node.Get<Rectangle>();
        if (!place) continue;
        const Vec2 middle = place->WorldRect().Center();
        const bool isOnScreen =
            middle.x >= 0 && middle.y >= 0 && middle.x < Screen::Width() && middle.y < Screen::Height();
        if (!isOnScreen || !Pointer::Reaches(middle, node)) continue;
        const Selectable* control = node.Get<Selectable>();
        // Without a Selectable nothing can disable it, so it counts as enabled.
        targets.push_back(
            {node.Name(), middle, !control || control->IsInteractable(), node.Get<InputField>() != nullptr});
    }
    return targets;
}

Button* ButtonAt(Vec2 pixel) {
    std::vector<Node*> hits;
    Pointer::HitTest(pixel, hits);
    return hits.empty() ? nullptr : hits.front()->GetAbove<Button>();
}

}  // namespace quenrel
