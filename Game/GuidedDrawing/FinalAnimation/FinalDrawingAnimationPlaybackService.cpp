/*
 * Makes a finished drawing move by hanging its step nodes on a temporary rig with a node for each
 * part of the plan. A copy of the plan is first rid of numbers and parent links that the rig
 * couldn't work with. Then the part nodes are made, linked, given their steps and started, in that
 * order. The caller gets a handle that remembers where each step hung before it was moved;
 * stopping the handle, or letting go of the last reference to it, puts the steps back and takes
 * the rig down.
 */
#include "Game/GuidedDrawing/FinalAnimation/FinalDrawingAnimationPlaybackService.h"

#include <set>

#include <fmt/format.h>

#include "Engine/Base/Log.h"
#include "Game/GuidedDrawing/FinalAnimation/AnimatedPart.h"
#include "Game/GuidedDrawing/FinalAnimation/BlinkingEyes.h"
#include "Game/GuidedDrawing/Session/DrawnStepsContainer.h"

namespace quenrel {

namespace {

using PartPlan = FinalDrawingAnimationPartPlan;
using MotionPlan = FinalDrawingAnimationMotionPlan;

constexpr float kFarthest = 1e5f;  // no drawing moves farther, turns more or takes longer

void Warn(const std::string& what) { LogWarning("[FinalDrawingAnimationPlaybackService] " + what); }

// --- plans come from files and other players, too -----------------------------------------------------------------

bool IsSound(float value) { return std::abs(value) < kFarthest; }  // no for what isn't a number
bool IsSound(Vec3 v) { return IsSound(v.x) && IsSound(v.y) && IsSound(v.z); }
bool IsSound(const MotionPlan& motion) {
    return IsSound(motion.From) && IsSound(motion.To) && IsSound(motion.Duration) && IsSound(motion.Delay) &&
           IsSound(motion.PhaseOffset);
}

// One bad component costs the whole rotation, which then becomes a default Quat. Otherwise it is
// brought to unit length.
Quat Sound(Quat rotation) {
    const bool isSound = IsSound(Vec3(rotation.x, rotation.y, rotation.z)) && IsSound(rotation.w);
    return isSound ? rotation.Normalized() : Quat();
}

// Whether one gets back to the part by going from parent to parent.
bool IsItsOwnParent(const std::vector<PartPlan>& parts, int part) {
    int above = part;
    // One pass more than there are parts is enough to get around any circle. With the parents 1,
    // 2, 1 for parts 0, 1, 2, a walk from part 0 goes 1, 2, 1, 2 and ends without meeting 0, so
    // the bound is what stops it.
    for (size_t i = 0; i <= parts.size(); ++i) {
        above = parts[static_cast<size_t>(above)].ParentPartIndex;
        if (above == part) return true;
        if (above < 0 || above >= static_cast<int>(parts.size())) return false;
    }
    return false;  // a circle farther up: its own parts take care of that
}

// Works on its own copy, so the caller's plan stays as it was. What is bad gets a default or is
// dropped, and the rest of the plan still plays.
FinalDrawingAnimationPlan Sound(FinalDrawingAnimationPlan plan) {
    const auto& matrix = plan.SpaceRootLocalToWorldMatrix.columns;
    if (!std::ranges::all_of(matrix, [](float v) { return IsSound(v); })) plan.SpaceRootLocalToWorldMatrix = {};
    plan.SpaceRootWorldRotation = Sound(plan.SpaceRootWorldRotation);
    for (size_t i = 0; i < plan.Parts.size(); ++i) {
        PartPlan& part = plan.Parts[i];
        // Links are cut while the loop runs, so a circle loses just one of them. If parts 0 and 1
        // name each other, part 0 becomes a root, and the walk from part 1 then ends at -1, which
        // leaves it as the child of 0.
        if (IsItsOwnParent(plan.Parts, static_cast<int>(i))) part.ParentPartIndex = -1;
        if (!IsSound(part.PivotLocalPosition)) part.PivotLocalPosition = {};
        part.PivotLocalRotation = Sound(part.PivotLocalRotation);
        std::set<int> named;  // each time that a step is named, all of its strokes would be faded once more
        // Steps 3, -1, 3, 5 become 3, 5. The first mention counts, and the order stays.
        std::erase_if(part.StepIndices, [&](int step) { return step < 0 || !named.insert(step).second; });
        // A bad motion is dropped alone; the part keeps its other motions, its steps and its
        // children.
        std::erase_if(part.Motions, [](const MotionPlan& motion) { return !IsSound(motion); });
    }
    return plan;
}

// --- the rig ------------------------------------------------------------------------------------------------------

class PlaybackHandle : public IFinalDrawingAnimationPlaybackHandle {
public:
    explicit PlaybackHandle(Node& container) : _rigRoot(Node::Create("FinalDrawingRigRoot", &container)) {}
    ~PlaybackHandle() override { Stop(); }

    // Each pass runs over all parts before the next begins. A parent may come later in the list
    // than its child, so every node must exist before any is hung. Poses are remembered once the
    // hierarchy stands and before a motion can change them, and motions start when the strokes are
    // in place.
    void Build(DrawnStepsContainer& container, const FinalDrawingAnimationPlan& plan) {
        for (size_t i = 0; i < plan.Parts.size(); ++i) MakePart(plan, i);
        for (size_t i = 0; i < plan.Parts.size(); ++i) HangPart(plan.Parts, i);
        for (AnimatedPart& part : _parts) part.RememberPose();
        for (size_t i = 0; i < plan.Parts.size(); ++i) TakeSteps(container, plan.Parts[i], _parts[i]);
        for (size_t i = 0; i < plan.Parts.size(); ++i) _parts[i].Start(plan.Parts[i].Motions);
    }

    // Motions end first, so that nothing moves the steps while they are put back. The steps must
    // leave the rig before its root is destroyed, as they hang below it. The destructor comes here
    // as well, and after an earlier Stop it finds both lists empty.
    void Stop() override {
        for (AnimatedPart& part : _parts) part.Stop();
        _parts.clear();
        for (const MovedStepState& step : _movedSteps) {
            // A step whose node is gone by now has nothing to put back.
            if (!step.StepRoot) continue;
            step.StepRoot->SetParent(step.OriginalParent.Get(), KeepPose::Local);
            step.StepRoot->SetLocalPose(step.OriginalLocalPosition, step.OriginalLocalRotation,
                                        step.OriginalLocalScale);
        }
        _movedSteps.clear();
        if (_rigRoot) _rigRoot->Destroy();
    }

private:
    // Where a step hung, and its pose there, before the rig first took it.
    struct MovedStepState {
        Ref<Node> StepRoot, OriginalParent;
        Vec3 OriginalLocalPosition;
        Quat OriginalLocalRotation;
        Vec3 OriginalLocalScale;
    };

    void MakePart(const FinalDrawingAnimationPlan& plan, size_t index) {
        const PartPlan& part = plan.Parts[index];
        Node& node = Node::Create(fmt::format("Part_{}_{}", index, part.PartName), _rigRoot.Get());
        // Pivots are given in the space root's frame, but the rig hangs below the container, so
        // position and rotation are brought into world space here.
        node.SetPosition(plan.SpaceRootLocalToWorldMatrix.Point(part.PivotLocalPosition));
        node.SetRotation(plan.SpaceRootWorldRotation * part.PivotLocalRotation);
        if (part.AnimatedPartType == FinalAnimatedPartType::Eyes) node.Add<BlinkingEyes>();
        // Parts are added in the order of the plan, so that _parts[i] belongs to plan.Parts[i].
        // The other passes rely on this.
        _parts.emplace_back(node);
    }

    void HangPart(const std::vector<PartPlan>& parts, size_t index) {
        // A negative index means no parent, and the node stays below the rig root, where it was
        // made. One past the end does the same, but with a warning.
        const int parent = parts[index].ParentPartIndex;
        if (parent >= static_cast<int>(parts.size())) {
            Warn(fmt::format("Invalid parent index {} for part {}. Falling back to rig root.", parent, index));
        } else if (parent >= 0) {
            _parts[index].GetNode()->SetParent(_parts[static_cast<size_t>(parent)].GetNode());
        }
    }

    void TakeSteps(DrawnStepsContainer& container, const PartPlan& plan, AnimatedPart& part) {
        if (plan.StepIndices.empty() && !plan.Optional)
            Warn("Part '" + plan.PartName + "' has no resolved step indices.");
        for (const int index : plan.StepIndices) {
            Node* step = container.GetStepRoot(index);
            // A missing step is skipped and the part goes on with the others; an optional part
            // doesn't even warn.
            if (!step) {
                if (!plan.Optional) {
                    Warn(fmt::format("Step root for index {} is missing in part '{}'.", index, plan.PartName));
                }
                continue;
            }
            // Two parts may name the same step. The later one gets the node, but only the first
            // move is recorded, because by the second the step's parent is already a rig node,
            // which Stop destroys.
            if (std::ranges::find(_movedSteps, step, &MovedStepState::StepRoot) == _movedSteps.end()) {
                _movedSteps.push_back(
                    {step, step->Parent(), step->LocalPosition(), step->LocalRotation(), step->LocalScale()});
            }
            step->SetParent(part.GetNode());
            part.AddStrokes(*step);
        }
    }

    Ref<Node> _rigRoot;
    std::vector<AnimatedPart> _parts;
    std::vector<MovedStepState> _movedSteps;
};

}  // namespace

std::shared_ptr<IFinalDrawingAnimationPlaybackHandle> FinalDrawingAnimationPlaybackService::TryStart(
    DrawnStepsContainer* drawnStepsContainer, const FinalDrawingAnimationPlan* plan) {
    if (!drawnStepsContainer) return Warn("drawnStepsContainer is NULL"), nullptr;
    if (!plan) return Warn("plan is NULL"), nullptr;
    // A plan without parts is no error, so there is no warning.
    if (plan->Parts.empty()) return nullptr;
    try {
        // The handle exists before Build begins. If that throws, the handle is destroyed on the
        // way out, and its destructor puts back the steps taken so far.
        auto handle = std::make_shared<PlaybackHandle>(drawnStepsContainer->GetNode());
        handle->Build(*drawnStepsContainer, Sound(*plan));
        return handle;
    } catch (const std::exception& error) {  // the rig has been taken down again
        Warn(std::string("Failed to start: ") + error.what());
        return nullptr;
    }
}

}  // namespace quenrel
