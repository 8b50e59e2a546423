#include "Game/Tools/Program/ToolsTypes.h"

#include "Engine/Scene/ComponentTypes.h"
#include "Game/Tools/Battles/DadiZazeFigureTester.h"
#include "Game/Tools/Moderation/DrawingTester.h"
#include "Game/Tools/Moderation/ModerationTester.h"
#include "Game/Tools/Splines/TessellationTest.h"

namespace quenrel {

void AddToolsTypes() {
    ComponentTypes::Add<PaperFrame>("PaperFrame");

    // For moderators
    ComponentTypes::Add<FirebaseDownloader>("FirebaseDownloader");
    ComponentTypes::Add<FirebaseUploader>("FirebaseUploader");
    ComponentTypes::Add<RemoteDrawingDisplayForTest>("RemoteDrawingDisplayForTest");
    ComponentTypes::Add<MatchReplay>("MatchReplay");
    ComponentTypes::Add<ModerationTester>("ModerationTester");
    ComponentTypes::Add<DrawingTester>("DrawingTester");

    // For authors
    ComponentTypes::Add<DadiZazeFigureTester>("DadiZazeFigureTester");
    ComponentTypes::Add<SpellBattleDisplayForTest>("SpellBattleDisplayForTest");
    ComponentTypes::Add<OpponentReplay>("OpponentReplay");
    ComponentTypes::Add<TessellationTest>("TessellationTest");
    ComponentTypes::Add<MeshRenderer>("MeshRenderer");
}

}  // namespace quenrel
