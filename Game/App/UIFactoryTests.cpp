/*
 * Runs the real factory, asset provider and localization against a few small templates written to
 * a temporary folder. The fixture registers the component types, writes the files, opens the
 * folder and loads the strings, in that order; the tests then build tiles and look at their text,
 * names and paint. The last test relies on templates that the fixture does not write.
 */
#include "Game/App/UIFactory.h"

#include <gtest/gtest.h>

#include "Engine/Data/TemporaryFolder.h"
#include "Engine/Scene/ComponentTypes.h"
#include "Engine/Testing/TestWorld.h"
#include "Engine/UI/UiTypes.h"
#include "Game/DrawingLibrary/Tiles/PreviewGroupView.h"
#include "Game/DrawingLibrary/Tiles/PreviewItemView.h"
#include "Game/GuidedDrawing/Templates/ContentCatalog.h"
#include "Game/Infrastructure/Assets/AssetProvider.h"
#include "Game/Infrastructure/Localization/JsonLocalizationTableProvider.h"
#include "Game/Infrastructure/Localization/LocalizationService.h"
#include "Game/Infrastructure/Localization/LocalizedTextApplier.h"
#include "Game/Multiplayer/List/MultiplayerItemView.h"

namespace quenrel {
namespace {

class UIFactoryTests : public TestWorld {
protected:
    UIFactoryTests() {
        AddUiTypes();
        ComponentTypes::Add<PreviewItemView>("PreviewItemView");
        ComponentTypes::Add<PreviewGroupView>("PreviewGroupView");
        const auto write = [this](const std::string& key, const std::string& content) {
            Files::WriteAtomically(_folder / key, content);
        };
        write("Localization/en.json", R"({"strings": {"drw.Owl": "Wise Owl", "cat.Animals": "All Animals"}})");
        // The last closing tag ends the outer node that each of the three strings below opens, so
        // this piece is not well formed on its own.
        const std::string tile = R"(<Card/><node name="Icon"><Image/></node><node name="Text"><Label/></node></node>)";
        write("Preview/PreviewItemLeft.xml", R"(<node name="Left"><PreviewItemView back="Left"/>)" + tile);
        write("Preview/PreviewItemRight.xml", R"(<node name="Right"><PreviewItemView back="Right"/>)" + tile);
        write("Preview/GroupView.xml", R"(<node name="Group"><PreviewGroupView frontStiker="Group"/>)" + tile);
        Resources::Open(_folder);
        // Comes after the files are written and the folder is opened, as the string table is read
        // from there.
        localization.Initialize();
    }
    static std::string TextOn(const Component& tile) { return tile.GetNode().GetBelow<Label>()->GetText(); }

private:
    TemporaryFolder _folder;

protected:
    // Members are built from the top down, and the later ones take the addresses of the earlier
    // ones, so their order matters.
    ContentCatalog catalog;
    AssetProvider assets{&catalog};
    JsonLocalizationTableProvider tables{&assets};
    LocalizationService localization{&tables, {{"en"}, "", ""}};
    LocalizedTextApplier applier{&localization};
    UIFactory factory{&assets, &localization, &applier};
    LogCapture log;
};

TEST_F(UIFactoryTests, DrawingTilesAlternateFromScreenToScreen) {
    Node& screen = Node::Create("Screen");
    const PreviewItemConfig owl{.drawingId = "Owl", .title = "Owl"}, fresh{.drawingId = "New", .title = "Newest"};
    std::string sides;
    for (int i = 0; i < 5; ++i) {
        // The screen goes away before the fourth tile. A count that started again with each screen
        // would give LRLLR; the factory's own count goes on with R.
        if (i == 3) screen.Destroy();
        const PreviewItemView* tile = factory.CreatePreview(i < 3 ? &screen : nullptr, "Animals", i ? &owl : &fresh);
        EXPECT_EQ(TextOn(*tile), i ? "Wise Owl" : "Newest");
        sides += tile->GetNode().Name()[0];
    }
    EXPECT_EQ(sides, "LRLRL");
}

TEST_F(UIFactoryTests, AGroupLooksLikeItsFirstDrawing) {
    // The name "?" must lose to the table's entry for cat.Animals, and the black card comes from
    // the first item's neon flag.
    PreviewGroupConfig group{.groupId = "Animals", .groupName = "?", .previewItems = {{.neon = true}}};
    const PreviewGroupView* tile = factory.CreateGroupView(nullptr, group, nullptr, false);
    EXPECT_EQ(TextOn(*tile), "All Animals");
    EXPECT_EQ(tile->GetNode().Get<Card>()->paint, kBlack);
}

TEST_F(UIFactoryTests, SaysWhichTemplateIsMissing) {
    EXPECT_THROW(factory.CreateDialogContainer(), MissingTemplate);
    const MultiplayerDrawingConfig drawing;
    EXPECT_EQ(factory.CreateMultiplayerItemView(nullptr, &drawing), nullptr);
    EXPECT_EQ(log.Count("UI/Multiplayer/MultiplayerItemView with a MultiplayerItemView on"), 1);
    // One line in all means that the exception above wrote nothing to the log and that the null
    // result was reported once.
    EXPECT_EQ(log.Lines().size(), 1u);
}

}  // namespace
}  // namespace quenrel
