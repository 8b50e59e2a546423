/*
 * Registers the component classes of the battle under the names by which templates refer to them.
 * It is a single function that keeps nothing itself and takes the classes from the headers above.
 * The names are grouped into characters, screens and the drawing battle.
 */
#include "Game/DadiZaze/DadiZazeTypes.h"

#include "Engine/Scene/ComponentTypes.h"
#include "Game/DadiZaze/Battle/DadiZazeBattleManager.h"
#include "Game/DadiZaze/Battle/FigurePath.h"
#include "Game/DadiZaze/Battle/LineWobbleAnimator.h"
#include "Game/DadiZaze/Battle/SimpleGhostPlayer.h"
#include "Game/DadiZaze/Battle/SimpleLineInput.h"
#include "Game/DadiZaze/Characters/CharacterAnimator.h"
#include "Game/DadiZaze/Characters/DadiZazeCharacterController.h"
#include "Game/DadiZaze/Characters/DamagePopup.h"
#include "Game/DadiZaze/Characters/PaintSplash.h"
#include "Game/DadiZaze/Characters/ProjectileController.h"
#include "Game/DadiZaze/Hud/DadiZazeCompleteHUD.h"
#include "Game/DadiZaze/Hud/DadiZazeEntryView.h"
#include "Game/DadiZaze/Hud/DadiZazeHUD.h"
#include "Game/DadiZaze/Hud/DadiZazeLoadingUI.h"
#include "Game/DadiZaze/Hud/DadiZazeModeItemView.h"
#include "Game/DadiZaze/Hud/DadiZazeModeListMediator.h"
#include "Game/DadiZaze/Hud/DadiZazePlayerStatsUI.h"
#include "Game/DrawScripts/Input/InputRouter.h"
#include "Game/GuidedDrawing/Hints/SplineStepHost.h"

namespace quenrel {

// Belongs before the loading of templates that use these names. A new component that a template is
// to hold needs a line here as well as its include above.
void AddDadiZazeTypes() {
    // The text is a key of its own, apart from the C++ name: if a class is renamed, the text has
    // to stay, or the templates must change with it.
    ComponentTypes::Add<CharacterAnimator>("CharacterAnimator");
    ComponentTypes::Add<DadiZazeCharacterController>("DadiZazeCharacterController");
    ComponentTypes::Add<DamagePopup>("DamagePopup");
    ComponentTypes::Add<PaintSplash>("PaintSplash");
    ComponentTypes::Add<ProjectileController>("ProjectileController");

    ComponentTypes::Add<DadiZazeCompleteHUD>("DadiZazeCompleteHUD");
    ComponentTypes::Add<DadiZazeEntryView>("DadiZazeEntryView");
    ComponentTypes::Add<DadiZazeHUD>("DadiZazeHUD");
    ComponentTypes::Add<DadiZazeLoadingUI>("DadiZazeLoadingUI");
    ComponentTypes::Add<DadiZazeModeItemView>("DadiZazeModeItemView");
    ComponentTypes::Add<DadiZazeModeListMediator>("DadiZazeModeListMediator");
    ComponentTypes::Add<DadiZazePlayerStatsUI>("DadiZazePlayerStatsUI");

    ComponentTypes::Add<DadiZazeBattleManager>("DadiZazeBattleManager");
    // The one type registered here that lives outside DadiZaze.
    ComponentTypes::Add<SplineStepHost>("SplineStepHost");
    ComponentTypes::Add<FigurePath>("FigurePath");
    ComponentTypes::Add<SimpleLineInput>("SimpleLineInput");
    ComponentTypes::Add<SimpleGhostPlayer>("SimpleGhostPlayer");
    ComponentTypes::Add<LineWobbleAnimator>("LineWobbleAnimator");
}

}  // namespace quenrel
