#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "Engine/Async/Routine.h"
#include "Engine/Graphics/TileMap.h"
#include "Game/DrawScripts/Strokes/IReplayLineRenderer.h"
#include "Game/DrawingLibrary/Records/DrawingData.h"
#include "Game/GuidedDrawing/FinalAnimation/IFinalDrawingAnimation.h"
#include "Game/GuidedDrawing/Session/DrawnStepsContainer.h"

namespace quenrel {

// One of those who drew a saved picture: the player, or an opponent in a match.
struct ReplayParticipantContext {
    // What was drawn.
    std::string Name;
    bool IsLocal = false;
    int Index = 0;  // among the opponents
    DrawingData Data;
    std::vector<const LineDataForSave*> SavedLines;  // those of Data that stayed in the picture

    // What is there of it in the scene.
    Ref<DrawnStepsContainer> StepsContainer;
    std::map<int, Ref<TileMap>> StepTilemaps;
    std::vector<std::unique_ptr<IReplayLineRenderer>> Lines;
    RoutineHandle DisplayRoutine;
    std::shared_ptr<IFinalDrawingAnimationPlaybackHandle> FinalAnimationHandle;
};

}  // namespace quenrel
