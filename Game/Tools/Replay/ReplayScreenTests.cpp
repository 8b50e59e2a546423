#include "Engine/Data/Shipped.h"
#include "Engine/Scene/Template.h"
#include "Game/App/GameApp.h"
#include "Game/Testing/RunningTool.h"
#include "Game/Tools/Frame/CommandLine.h"
#include "Game/Tools/Moderation/DrawingTester.h"
#include "Game/Tools/Program/ToolsTypes.h"

namespace quenrel {
namespace {

TEST(ReplayScreen, TheWheelGoesNearerToTheMiddleOfThePaper) {
    GameApp::OpenResources();
    GameApp::AddComponentTypes();
    AddToolsTypes();
    FrameLoop loop;
    DrawingTester& screen = *Template::Load("Workshop/DrawingTester")->Instantiate<DrawingTester>();
    screen.drawings = FilesNamed({ShippedFolder("Recordings") / "Drawings/TeaParty/TeaParty_0"}, ".json");
    loop.StepFor(0.5);
    const Camera& camera = *Camera::Main();
    const Vec2 middle = Rectangle::Of(screen.paper->GetNode())->WorldRect().Center();
    const Vec3 place = camera.ScreenToWorld(middle);
    const float size = camera.orthographicSize;
    screen.inputRouter->Wheel.Raise(1);
    loop.StepFor(0.5);
    EXPECT_LT(camera.orthographicSize, size - 2);
    EXPECT_LT(Distance(camera.ScreenToWorld(middle), place), 0.01f);
}

}  // namespace
}  // namespace quenrel
