/*
 * Plays the motions of one part by turning each into a function that sets pose or tint relative to
 * a remembered state. Start sorts the motions into groups and makes a sequence of each; the groups
 * run side by side. AddStrokes and RememberPose must come before it, because they take the state
 * that motions build on and that Stop restores.
 */
#include "Game/GuidedDrawing/FinalAnimation/AnimatedPart.h"

#include "Engine/Base/Enums.h"
#include "Engine/Base/Log.h"
#include "Game/DrawScripts/Effects/StrokeTint.h"
#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"

namespace quenrel {

namespace {

constexpr float kShortestMotion = 0.01f;

// Nobody would see a shorter one, and its group would have to go round many times in every frame.
float TimeOf(const FinalDrawingAnimationMotionPlan& motion) { return std::max(motion.Duration, kShortestMotion); }

// The angle to turn to instead, so that no axis turns more than half round.
Vec3 TheShortWay(Vec3 from, Vec3 to) {
    // From 350 to 10 the way is -340, which becomes 20, so the turn ends at 370 instead.
    const Vec3 way = to - from;
    return from + Vec3(std::remainder(way.x, 360.0f), std::remainder(way.y, 360.0f), std::remainder(way.z, 360.0f));
}

}  // namespace

// --- fading -------------------------------------------------------------------------------------------------------

void AnimatedPart::AddStrokes(Node& stepRoot) {
    // A renderer without a tint can't fade and is left out. The properties are kept as they are
    // now, so a call during a fade would keep the faded ones.
    for (Renderer* renderer : stepRoot.GetAllBelow<Renderer>()) {
        const std::string_view tint =
            TintProperty(renderer->Materials().empty() ? nullptr : renderer->Materials()[0].get());
        if (tint.empty()) continue;
        float ownAlpha = 0;
        if (const auto* stroke = renderer->GetNode().Get<LineMeshRenderer>()) ownAlpha = stroke->StartColor().a;
        if (const auto* line = dynamic_cast<const LineRenderer*>(renderer)) ownAlpha = line->StartColor().a;
        _alphaTargets->push_back({renderer, tint, renderer->Properties(), ownAlpha});
    }
}

// The ink of a stroke fades and its tint does too, so it is gone sooner than other things.
void AnimatedPart::AlphaTarget::Apply(float alpha) const {
    if (!renderer) return;
    PropertyBlock properties = renderer->Properties();
    // Alpha 0.5 on a stroke whose own is 1 gives 0.25; the check also avoids dividing by 0.
    const float faded = ownAlpha > 0 ? alpha * alpha / ownAlpha : alpha;
    properties.SetColor(tint, TintOf(*renderer, tint).WithAlpha(faded));
    renderer->SetProperties(std::move(properties));
}

// --- moving -------------------------------------------------------------------------------------------------------

void AnimatedPart::RememberPose() {
    // The world pose is taken as well, so that a move in World space keeps to the spot where the
    // part stood even if its parent moves.
    _localPosition = _node->LocalPosition();
    _localAngles = _node->LocalRotation().ToEuler();
    _localScale = _node->LocalScale();
    _worldPosition = _node->Position();
    _worldAngles = _node->Rotation().ToEuler();
}

// What shows a value between the motion's From and To; none for a motion that can't be played.
AnimatedPart::Show AnimatedPart::ShowOf(const Motion& motion) {
    const Ref<Node> node = _node;
    const bool inWorld = motion.Space == FinalMotionSpace::World;
    switch (motion.MotionType) {
        case FinalMotionType::Move:
            // Values are offsets from home for moving and turning, but factors for scaling: there
            // 1 is the remembered size.
            if (inWorld) return [node, home = _worldPosition](Vec3 way) { node->SetPosition(home + way); };
            return [node, home = _localPosition](Vec3 way) { node->SetLocalPosition(home + way); };
        case FinalMotionType::Rotate:
        case FinalMotionType::Spin:
            if (inWorld) {
                return [node, home = _worldAngles](Vec3 way) { node->SetRotation(Quat::FromEuler(home + way)); };
            }
            return [node, home = _localAngles](Vec3 way) { node->SetLocalRotation(Quat::FromEuler(home + way)); };
        case FinalMotionType::Scale:
            return [node, home = _localScale](Vec3 factor) { node->SetLocalScale(home * factor); };
        case FinalMotionType::Alpha:
            if (_alphaTargets->empty()) return nullptr;
            return [targets = _alphaTargets](Vec3 alpha) {
                // Plans may go beyond 0 and 1, and easings may overshoot.
                for (const AlphaTarget& target : *targets) target.Apply(Clamp01(alpha.x));
            };
        default: {
            const std::string_view name = EnumName(motion.MotionType);
            LogWarning("[FinalDrawingAnimationPlaybackService] Unsupported motion type: " +
                       (name.empty() ? std::to_string(static_cast<int>(motion.MotionType)) : std::string(name)));
            return nullptr;
        }
    }
}

Tween AnimatedPart::MakeSequenceOf(const std::vector<const Motion*>& group) {
    Tween sequence = MakeSequence();
    std::vector<std::function<void()>> starts;
    bool isEmpty = true, isUnscaled = false;
    for (const Motion* motion : group) {
        // One motion on unscaled time takes its whole group along.
        isUnscaled |= motion->UseUnscaledTime;
        if (motion->MotionType == FinalMotionType::Interval) {
            // A pause is appended whatever its ComposeMode, and counts as content: a group of
            // pauses alone still runs.
            sequence.AppendInterval(TimeOf(*motion));
            isEmpty = false;
            continue;
        }
        const Show show = ShowOf(*motion);
        if (!show) continue;
        const Vec3 from = motion->From;
        // A Spin keeps its full angle, so 720 is two turns, where a Rotate from 0 would stay in
        // place.
        const Vec3 to = motion->MotionType == FinalMotionType::Rotate ? TheShortWay(from, motion->To) : motion->To;
        Tween tween = Animate<Vec3>(TimeOf(*motion), show, from, to);
        tween.Ease(motion->Ease)
            .Delay(std::max(0.0f, motion->Delay + motion->PhaseOffset))
            .Loops(motion->Loops, motion->LoopMode == FinalMotionLoopMode::Yoyo ? LoopMode::Yoyo : LoopMode::Restart);
        motion->ComposeMode == FinalMotionComposeMode::Append ? sequence.Append(tween) : sequence.Join(tween);
        // Kept to be called below: the part stands at its From at once, even while a delay runs.
        starts.push_back([show, from] { show(from); });
        isEmpty = false;
    }
    // An empty sequence is returned without the endless loop, which would have no length to run
    // through.
    if (isEmpty) return sequence;
    // Backwards: where several motions move the same thing, it waits for the first one.
    for (auto start = starts.rbegin(); start != starts.rend(); ++start) (*start)();
    if (isUnscaled) sequence.Unscaled();
    return sequence.Loops(-1).BoundTo(*_node, false);
}

void AnimatedPart::Start(const std::vector<Motion>& motions) {
    std::vector<std::pair<int, std::vector<const Motion*>>> groups;  // in the order in which their numbers come up
    for (const Motion& motion : motions) {
        if (motion.MotionType == FinalMotionType::None) continue;
        auto group = std::ranges::find(groups, motion.SequenceGroup, [](const auto& g) { return g.first; });
        // Inserting may move the storage, so the iterator is taken anew. Numbers 2, 1, 2 give two
        // groups: 2 with two motions, then 1.
        if (group == groups.end()) group = groups.insert(group, {motion.SequenceGroup, {}});
        group->second.push_back(&motion);
    }
    for (const auto& [number, group] : groups) _tweens.push_back(MakeSequenceOf(group));
}

void AnimatedPart::Stop() {
    // First, or a running tween could overwrite what is restored below. The local pose is enough
    // after World motions too, since they change the same node.
    for (Tween& tween : _tweens) tween.Kill();
    for (const AlphaTarget& target : *_alphaTargets) {
        if (target.renderer) target.renderer->SetProperties(target.before);
    }
    if (_node) _node->SetLocalPose(_localPosition, Quat::FromEuler(_localAngles), _localScale);
}

}  // namespace quenrel
