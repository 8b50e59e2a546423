#include "Game/DadiZaze/DadiZazeTypes.h"

#include "Engine/Scene/ComponentTypes.h"
#include "Game/DadiZaze/Battle/DadiZazeBattleManager.h"
#include "Game/DadiZaze/Battle/FigurePath.h"
#include "Game/DadiZaze/Battle/LineWobbleAnimator.h"
#include "Game/DadiZaze/Battle/SimpleGhostPlayer.h"
#include "Game/DadiZaze/Battle/SimpleLineInput.h"
#include "Game/DrawScripts/Input/InputRouter.h"
#include "Game/GuidedDrawing/Hints/SplineStepHost.h"

namespace quenrel {

void AddDadiZazeTypes() {
    ComponentTypes::Add<DadiZazeBattleManager>("DadiZazeBattleManager");
    ComponentTypes::Add<SplineStepHost>("SplineStepHost");
    ComponentTypes::Add<FigurePath>("FigurePath");
    ComponentTypes::Add<SimpleLineInput>("SimpleLineInput");
    ComponentTypes::Add<SimpleGhostPlayer>("SimpleGhostPlayer");
    ComponentTypes::Add<LineWobbleAnimator>("LineWobbleAnimator");
}

}  // namespace quenrel
