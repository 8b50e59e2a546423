// A finished drawing as the sketchbook keeps it.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Game/DrawScripts/Strokes/LineDataForSave.h"
#include "Game/GuidedDrawing/FinalAnimation/FinalDrawingAnimationPlan.h"

namespace quenrel {

enum class TouchType { Unknown = 0, Finger = 1, Stylus = 2, Mouse = 3 };

// Another player's part of a picture that was drawn together.
struct OpponentDrawingData {
    std::vector<LineDataForSave> Lines;
    bool Neon = false;
    quenrel::TouchType TouchType = quenrel::TouchType::Unknown;
    std::optional<FinalDrawingAnimationPlan> FinalAnimationPlan;
    int DrawingDurationSeconds = 0;
    float Accuracy = 0;  // 0..1
    std::string PlayerName;
    int Index = 0;  // of the part

    FIELDS(Lines, Neon, TouchType, FinalAnimationPlan, DrawingDurationSeconds, Accuracy, PlayerName, Index)
};

struct DrawingData {
    std::vector<LineDataForSave> Lines;  // removed ones too, in the order they were begun
    bool Neon = false;
    quenrel::TouchType TouchType = quenrel::TouchType::Unknown;
    std::optional<FinalDrawingAnimationPlan> FinalAnimationPlan;
    std::vector<OpponentDrawingData> Opponents;

    FIELDS(Lines, Neon, TouchType, FinalAnimationPlan, Opponents)
};

}  // namespace quenrel
