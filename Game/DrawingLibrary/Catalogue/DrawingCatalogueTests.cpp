/*
 * Checks how a region is read from a culture name, and how the catalogue changes with the region.
 * The fixture writes small config files to a temporary folder and wires the data service to a
 * region service, a policy and an asset provider. A test calls Load first and then sets an
 * override; the next query follows the new region without another Load.
 */
#include "Game/DrawingLibrary/Catalogue/ContentPolicyConfigProvider.h"
#include "Game/DrawingLibrary/Catalogue/ContentPolicyService.h"
#include "Game/DrawingLibrary/Catalogue/DrawingDataService.h"
#include "Game/DrawingLibrary/Catalogue/RegionService.h"
#include "Game/DrawingLibrary/Packs/DrawingContentLocator.h"
#include "Game/Infrastructure/Assets/AssetProvider.h"
#include "Game/Testing/NewPlayer.h"

namespace quenrel {
namespace {

using testing::ElementsAre;

TEST(RegionService, TakesTheRegionFromACultureName) {
    // The name is searched from its end for two letters: "ar-001" passes over 001 and gives AR.
    // "deu-419" has no part of two letters, and "en" has no dash, so both give nothing.
    const std::pair<const char*, const char*> cases[] = {
        {"ar-SA", "SA"}, {"zh-Hant-tw", "TW"}, {"sr-Latn", "SR"}, {"ar-001", "AR"}, {"en", ""},
        {"", ""},        {"deu-419", ""},
    };
    for (const auto& [name, region] : cases) {
        EXPECT_EQ(RegionService::TryExtractRegionFromCultureName(name).value_or(""), region) << name;
    }
}

class Catalogue : public testing::Test {
protected:
    // Only the groups file is written here, so a test that skips the fixture's Load sees a
    // catalogue with one of its two files. The 3 in deliveryMode is PadOnDemand, counted from
    // Resources as 0.
    Catalogue() {
        Files::WriteAtomically(_folder / "Configs/PreviewGroupsConfig.json", R"({"groups": [
            {"groupId": "Easter", "previewItems": [{"drawingId": "Egg", "title": "Painted Egg"}]},
            {"groupId": "Animals", "previewItems": [{"drawingId": "Lion"}], "deliveryMode": 3, "assetPackName": "zoo"},
            {"groupId": "Symbols", "previewItems": [{"drawingId": "Heart"}]},
            {"groupId": "Cats"}]})");
        Resources::Open(_folder);
    }

    void Load() {
        Files::WriteAtomically(_folder / "Configs/MultiplayerDrawingsConfig.json", R"({"drawings": []})");
        Resources::Open(_folder);
        drawings.Load();
    }
    std::vector<std::string> GroupIds() {
        std::vector<std::string> ids;
        for (const PreviewGroupConfig* group : drawings.GetAllGroups()) ids.push_back(group->groupId);
        return ids;
    }

    RegionService region;
    // Built before the asset provider and the policy whose addresses it takes, which works because
    // its constructor only stores the pointers.
    DrawingDataService drawings{&_assets, &_policy};

private:
    TemporaryFolder _folder;
    ContentPolicyConfigProvider _rules;
    ContentPolicyService _policy{&region, &_rules};
    AssetProvider _assets{nullptr};
};

TEST_F(Catalogue, ShowsEachRegionItsGroups) {
    Load();
    region.SetOverride("us");
    EXPECT_THAT(GroupIds(), ElementsAre("Easter", "Animals", "Symbols", "Cats"));
    region.SetOverride("eg");
    // Symbols is left out and Easter goes from first to last, while Animals and Cats keep their
    // order from the file.
    EXPECT_THAT(GroupIds(), ElementsAre("Animals", "Cats", "Easter"));
    region.SetOverride("LB");
    EXPECT_THAT(GroupIds(), ElementsAre("Easter", "Animals", "Cats"));
    EXPECT_FALSE(drawings.GetGroupById("Symbols"));
    EXPECT_FALSE(drawings.TryGetDrawingPreviewInfo("Heart"));
    EXPECT_EQ(drawings.TryGetDrawingPreviewInfo("Egg")->SpritePath, "Preview/GuidedPreview/Easter/Egg");
}

TEST_F(Catalogue, IsNotThereWithoutBothOfItsFiles) {
    const LogCapture log;
    drawings.Load();
    EXPECT_THAT(GroupIds(), ElementsAre());
    // GroupIds has logged an error of its own by now, but with another text, so the count stays at
    // one.
    EXPECT_EQ(log.Count("Could not load MultiplayerDrawingsConfig"), 1);
    Load();
    EXPECT_EQ(GroupIds().size(), 4u);
}

TEST_F(Catalogue, KnowsWhereADrawingIs) {
    Load();
    const LogCapture log;
    DrawingContentLocator locator(&drawings);
    const auto lion = locator.TryResolveSinglePlayerDrawing("Animals", "Lion");
    ASSERT_TRUE(lion);
    EXPECT_EQ(lion->Address, "Drawings/Animals/Lion");
    EXPECT_EQ(lion->AssetPackName, "zoo");
    EXPECT_TRUE(lion->RequiresAssetPackDelivery());
    // Ids must match in case and the drawing must belong to the named group: Lion exists, but not
    // in Cats.
    for (const auto& [group, drawing] :
         {std::pair{"Animals", "lion"}, {"Cats", "Lion"}, {"Dogs", "Lion"}, {" ", "Lion"}}) {
        EXPECT_FALSE(locator.TryResolveSinglePlayerDrawing(group, drawing)) << group << drawing;
    }
}

}  // namespace
}  // namespace quenrel
