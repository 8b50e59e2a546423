#include "Engine/Data/Shipped.h"
#include "Engine/Scene/Template.h"
#include "Game/App/GameApp.h"
#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"
#include "Game/Testing/RunningTool.h"
#include "Game/Tools/Frame/CommandLine.h"
#include "Game/Tools/Moderation/DrawingTester.h"
#include "Game/Tools/Program/ToolsTypes.h"

namespace quenrel {
namespace {

class ReplayScreenTest : public testing::Test {
protected:
    ReplayScreenTest() {
        GameApp::OpenResources();
        GameApp::AddComponentTypes();
        AddToolsTypes();
    }
    // Shows the first recording of a teapot.
    DrawingTester& Open() {
        DrawingTester& screen = *Template::Load("Workshop/DrawingTester")->Instantiate<DrawingTester>();
        screen.drawings = FilesNamed({recordings / "TeaParty_0"}, ".json");
        loop.StepFor(0.5);
        return screen;
    }

    FrameLoop loop;
    const Path recordings = ShippedFolder("Recordings") / "Drawings/TeaParty";
};

TEST_F(ReplayScreenTest, TheWheelGoesNearerToTheMiddleOfThePaper) {
    DrawingTester& screen = Open();
    const Camera& camera = *Camera::Main();
    const Vec2 middle = Rectangle::Of(screen.paper->GetNode())->WorldRect().Center();
    const Vec3 place = camera.ScreenToWorld(middle);
    const float size = camera.orthographicSize;
    screen.inputRouter->Wheel.Raise(1);
    loop.StepFor(0.5);
    EXPECT_LT(camera.orthographicSize, size - 2);
    EXPECT_LT(Distance(camera.ScreenToWorld(middle), place), 0.01f);
}

// White ink on a neighbour shows only where that neighbour's own player has drawn, and ink of the neighbour's usual
// colours only where that player had other ones.
TEST_F(ReplayScreenTest, AllThatShipsForTheOtherPartsIsBesideItInOtherColors) {
    Open();
    const std::vector<Path> others = FilesNamed({recordings / "TeaParty_1", recordings / "TeaParty_2"}, ".json");
    const auto displays = [] { return World::Current().FindAll<RemoteDrawingDisplay>(); };
    EXPECT_EQ(displays().size(), 1u) << "it begins alone";
    ASSERT_TRUE(loop.StepUntil([&] { return displays().size() == 1 + others.size(); }, 60));
    std::set<uint32_t> usual;
    for (const Path& file : others) {
        const UploadedDrawingRef other = ReadUploadedDrawing(Files::Read(file), file.native());
        for (const LineDataForSave& line : other->Lines) {
            usual.insert(std::bit_cast<uint32_t>(Rgba8::From(line.LineColor)));
        }
    }
    for (const RemoteDrawingDisplay* display : displays()) {
        for (const LineMeshRenderer* stroke : display->GetNode().GetAllBelow<LineMeshRenderer>()) {
            EXPECT_FALSE(usual.contains(std::bit_cast<uint32_t>(Rgba8::From(stroke->StartColor()))));
        }
    }
}

}  // namespace
}  // namespace quenrel
