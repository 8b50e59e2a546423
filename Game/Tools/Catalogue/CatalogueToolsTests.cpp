#include "Engine/Data/Json.h"
#include "Game/Testing/RunningTool.h"
#include "Game/Tools/Catalogue/LocalizationExport.h"

namespace quenrel {
namespace {

using CatalogueTools = RunningTool;

TEST_F(CatalogueTools, MissingIdsAndNeonGroupsAreFilledInAndAllElseStaysAsItStands) {
    const Path file = Write("groups.json", R"({"groups": [
        {
            "groupId": "A",  "previewItems": [null, {"title": "Owl", "neon": true}, {"drawingId": "Cat", "title": "Tom"}]
        },
        {"groupId": "B", "neon": true},
        {"groupId": "C", "neon": true, "unknown": 1}]})");
    EXPECT_EQ(Run({"catalogue", file, "--sync-neon", "D"}), 1);
    EXPECT_EQ(Run({"export-titles", file}), 1);  // taken for the file to read
    ASSERT_EQ(Run({"catalogue", file, "--sync-neon", "A,B"}), 0) << complaints;
    EXPECT_EQ(Files::Read(file), R"({"groups": [
        {
            "neon": true,
            "groupId": "A",  "previewItems": [null, {"drawingId": "Owl", "title": "Owl", "neon": true}, {"drawingId": "Cat", "title": "Tom"}]
        },
        {"groupId": "B", "neon": false},
        {"groupId": "C", "neon": true, "unknown": 1}]})");
}

TEST_F(CatalogueTools, TheExportHasEveryKindOfNameUnderItsKey) {
    ASSERT_EQ(Run({"export-titles", folder / "titles.json"}), 0) << complaints;
    const std::string json = ToJson(FromJson<LocalizationExport>(Files::Read(folder / "titles.json")));
    for (const char* entry : {R"("categories":[{"key":"cat.Animals")", R"({"key":"drw.SleepyCat","en":"Sleepy Cat"})",
                              R"("drawings_art_battle":[{"key":"bat.)"}) {
        EXPECT_THAT(json, testing::HasSubstr(entry));
    }
}

}  // namespace
}  // namespace quenrel
