/*
 * Checks that one tile serves two lists in turn and then answers only for the second drawing. It
 * writes small templates to a temporary folder, opens that as the resources, builds the grid from
 * them and records taps as strings.
 */
#include "Game/Multiplayer/List/MultiplayerDrawingVirtualizedGrid.h"

#include "Engine/Data/Resources.h"
#include "Engine/Data/TemporaryFolder.h"
#include "Game/Infrastructure/Widgets/IUIFactory.h"
#include "Game/Multiplayer/List/MultiplayerItemView.h"
#include "Game/Testing/RunningGame.h"

namespace quenrel {
namespace {

using MultiplayerDrawingVirtualizedGridTest = RunningGame;

TEST_F(MultiplayerDrawingVirtualizedGridTest, ATileThatIsUsedAgainAnswersOnceForItsNewDrawing) {
    Launch().loop.StepFor(0.5);
    const TemporaryFolder folder;
    Files::WriteAtomically(folder / "UI/Multiplayer/MultiplayerItemView.xml", R"(<node><MultiplayerItemView/>
        <node name="Button"><Button/></node><node name="InfoButton"><Button/></node></node>)");
    Files::WriteAtomically(folder / "List.xml", R"(<node rect="left bottom 900 800"><ScrollView/>
        <node name="Viewport"><node name="Content" rect="top wide 0 0"/></node></node>)");
    Resources::Open(folder);
    Node& content = Template::Load("List")->Instantiate<ScrollView>()->Content()->GetNode();
    auto& grid = content.Add<MultiplayerDrawingVirtualizedGrid>();
    std::vector<std::string> taps;
    grid.Initialize(
        &Get<IUIFactory>(), [&](const auto* drawing) { taps.push_back(drawing->drawingId); },
        [&](const auto* drawing) { taps.push_back("about " + drawing->drawingId); });

    const MultiplayerDrawingConfig first{.drawingId = "First"}, second{.drawingId = "Second"};
    for (const MultiplayerDrawingConfig* drawing : {&first, &second}) {
        // The null must be dropped by SetItems, so each list shows one tile. The step after it
        // lets the grid lay out First before Second takes its place.
        grid.SetItems({nullptr, drawing});
        game->loop.Step();
    }
    ASSERT_EQ(content.Children().size(), 1u);
    EXPECT_EQ(content.Children()[0]->Name(), "MultiplayerItem_Second");
    // Raises the buttons' events directly, without touch input. A subscription left over from
    // First would add entries, so the exact list of two shows that each button answers once.
    for (const Button* button : content.GetAllBelow<Button>()) button->Clicked.Raise();
    EXPECT_THAT(taps, testing::ElementsAre("Second", "about Second"));
    grid.DisposeViews();
    EXPECT_TRUE(content.Children().empty());
}

}  // namespace
}  // namespace quenrel
