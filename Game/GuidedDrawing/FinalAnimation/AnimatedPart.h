// One part of a finished drawing while it moves.
#pragma once

#include <memory>
#include <vector>

#include "Engine/Graphics/Renderer.h"
#include "Engine/Tween/Tween.h"
#include "Game/GuidedDrawing/FinalAnimation/FinalDrawingAnimationPlan.h"

namespace quenrel {

class AnimatedPart {
public:
    explicit AnimatedPart(Node& node) : _node(node) {}
    Node* GetNode() const { return _node.Get(); }

    void AddStrokes(Node& stepRoot);  // what fades when the part does
    void RememberPose();              // what all motions start from
    // One endless sequence for each of the motions' groups.
    void Start(const std::vector<FinalDrawingAnimationMotionPlan>& motions);
    void Stop();  // and everything looks as it did before

private:
    using Motion = FinalDrawingAnimationMotionPlan;
    using Show = std::function<void(Vec3)>;

    // Changes only a stroke's tint: its mesh stays, and so does its glow.
    struct AlphaTarget {
        Ref<Renderer> renderer;
        std::string_view tint;
        PropertyBlock before;
        float ownAlpha;  // of the ink itself; 0 for what is no stroke
        void Apply(float alpha) const;
    };

    Show ShowOf(const Motion& motion);
    Tween MakeSequenceOf(const std::vector<const Motion*>& group);

    Ref<Node> _node;
    Vec3 _localPosition, _localAngles, _localScale;
    Vec3 _worldPosition, _worldAngles;
    // One list for all of its fading motions.
    std::shared_ptr<std::vector<AlphaTarget>> _alphaTargets = std::make_shared<std::vector<AlphaTarget>>();
    std::vector<Tween> _tweens;
};

}  // namespace quenrel
