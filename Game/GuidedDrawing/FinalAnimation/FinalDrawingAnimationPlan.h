// What moves when a drawing is finished: its parts, the points they turn about, and their endless motions. It names
// strokes by step only, so it is stored with a drawing and played over strokes that were made again from records.
#pragma once

#include <string>
#include <vector>

#include "Engine/Base/Fields.h"
#include "Engine/Base/Math.h"
#include "Engine/Tween/Tween.h"

namespace quenrel {

// All numbers are stored and sent.
enum class FinalAnimatedPartType {
    Custom = 0,
    Body,
    Head,
    Face,
    LeftArm,
    RightArm,
    LeftLeg,
    RightLeg,
    Eyes,
    Pupils,
    Mouth,
    Fx
};
enum class FinalMotionType { None = 0, Rotate, Move, Scale, Alpha, Spin, LookAround, Interval };
enum class FinalMotionSpace { Local = 0, World };
enum class FinalMotionLoopMode { Yoyo = 0, Restart };    // every second run backwards, or each from the beginning
enum class FinalMotionComposeMode { Join = 0, Append };  // with the group's last motion, or after everything so far

struct FinalDrawingAnimationMotionPlan {
    FinalMotionType MotionType = FinalMotionType::None;
    FinalMotionSpace Space = FinalMotionSpace::Local;
    FinalMotionLoopMode LoopMode = FinalMotionLoopMode::Yoyo;
    FinalMotionComposeMode ComposeMode = FinalMotionComposeMode::Join;
    int SequenceGroup = 0;
    Vec3 From;
    Vec3 To;
    float Duration = 0.5f;  // seconds, like the two below
    float Delay = 0;
    float PhaseOffset = 0;
    int Loops = -1;  // endless
    Easing Ease = Easing::InOutSine;
    bool UseUnscaledTime = true;

    FIELDS(MotionType, Space, LoopMode, ComposeMode, SequenceGroup, From, To, Duration, Delay, PhaseOffset, Loops, Ease,
           UseUnscaledTime)
};

struct FinalDrawingAnimationPartPlan {
    std::string PartName;
    FinalAnimatedPartType AnimatedPartType = FinalAnimatedPartType::Custom;
    bool Optional = false;
    int ParentPartIndex = -1;
    std::vector<int> StepIndices;
    Vec3 PivotLocalPosition;  // in the space root's frame, like the rotation
    Quat PivotLocalRotation;
    std::vector<FinalDrawingAnimationMotionPlan> Motions;

    FIELDS(PartName, AnimatedPartType, Optional, ParentPartIndex, StepIndices, PivotLocalPosition, PivotLocalRotation,
           Motions)
};

struct FinalDrawingAnimationPlan {
    Mat4 SpaceRootLocalToWorldMatrix;
    Quat SpaceRootWorldRotation;
    std::vector<FinalDrawingAnimationPartPlan> Parts;  // parents before their children

    FIELDS(SpaceRootLocalToWorldMatrix, SpaceRootWorldRotation, Parts)
};

}  // namespace quenrel
