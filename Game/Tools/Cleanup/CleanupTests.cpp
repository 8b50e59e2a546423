#include <fmt/format.h>

#include "Engine/Data/Json.h"
#include "Engine/Scene/World.h"
#include "Game/Testing/RunningTool.h"
#include "Game/Tools/Cleanup/DrawingFilter.h"

namespace quenrel {
namespace {

using testing::ContainsRegex;
using testing::HasSubstr;

class Cleanup : public RunningTool {
protected:
    Path Drawing(const std::string& name, int seconds, float accuracy = 0.9f, int startMs = 500) {
        RemoteDrawingData drawing;
        drawing.Lines = {{.Points = {{0, 0}, {1, 1}}, .LineWidth = 0.2f, .StartMs = startMs, .EndMs = startMs + 100}};
        drawing.DrawingDurationSeconds = seconds;
        drawing.Accuracy = accuracy;
        return Write(name + ".json", ToJson(drawing));
    }
    std::string Left() const {
        std::set<std::string> names;
        for (const auto& entry : std::filesystem::directory_iterator(folder)) names.insert(entry.path().stem());
        return fmt::to_string(fmt::join(names, " "));
    }
};

TEST_F(Cleanup, FilterDeletesOnlyWhenToldAndOnlyPoorDrawings) {
    Drawing("edge", 40, 0.51f, 15000);
    Drawing("late", 30, 0.9f, 15001);
    Drawing("poor", 30, 0.5f);
    Drawing("slow", 90);
    Drawing("zero", 30, 0.2f, 0);
    Write("battle.json", R"({"levelId":"Archer"})");
    Write("broken.json", "{");
    EXPECT_EQ(Run({"filter", folder, "--delete", "--min-accuracy", "51"}), 1);
    EXPECT_EQ(Run({"filter", folder, "--delete", "--clear-list"}), 0);
    EXPECT_EQ(log.Count("Удалено 7 ссылок"), 1);
    ASSERT_EQ(Run({"filter", folder}), 0);
    EXPECT_EQ(Left(), "battle broken edge late poor slow zero");
    EXPECT_EQ(log.Count("zero.json: accuracy 0.2, first stroke at 0 ms"), 1);

    ASSERT_EQ(Run({"filter", folder, folder / "./slow.json", "--delete"}), 0);
    EXPECT_EQ(Left(), "battle broken edge");
    for (const char* count : {"ParseFailedCount +2", "SlowThresholdSeconds +90", "RemovedCount +4",
                              "RemovedByAccuracy +2", "RemovedOnlyByAccuracy +1", "RemovedByMultipleReasons +1"}) {
        EXPECT_THAT(printed, ContainsRegex(count));
    }
}

TEST_F(Cleanup, FilterSparesTiesAndWhatIsSwitchedOffAndKeepsItsListTrue) {
    World world;
    auto& filter = Node::Create("Filter").Add<DrawingFilter>();
    filter.drawingJsons = {Drawing("a", 70), Drawing("b", 50, 0.9f, 0), folder / "gone.json", Drawing("c", 80),
                           Drawing("d", 50)};
    filter.slowestPercentToRemove = 0.75f;
    filter.removeIfFirstLineStartsAtZero = false;
    filter.isEditing = true;
    EXPECT_EQ(filter.RemoveAndDeleteInvalidDrawings().NullAssetsCount, 1);
    EXPECT_EQ(Left(), "b d");
    EXPECT_THAT(filter.drawingJsons, testing::ElementsAre(folder / "b.json", folder / "gone.json", folder / "d.json"));
    filter.ClearList();
    EXPECT_TRUE(filter.drawingJsons.empty());
}

TEST_F(Cleanup, AFolderIsMeasuredAndDeletedOnce) {
    Files::WriteAtomically(Files::DataFolder() / "Drawings/Old/a", std::string(10, 'a'));
    Files::WriteAtomically(Files::DataFolder() / "Drawings/Old/b", std::string(20, 'b'));
    Run({"clean-up"});
    EXPECT_THAT(printed, HasSubstr("2 files, 30 bytes"));
    EXPECT_EQ(Run({"clean-up", "--delete", "--folder", "Drawings/Old/.."}), 0);
    EXPECT_EQ(Run({"clean-up", "--delete"}), 1);
    EXPECT_EQ(log.Count("Папка не найдена"), 1);
    Run({"clean-up"});
    EXPECT_THAT(printed, HasSubstr("0 files, 0 bytes"));
}

TEST_F(Cleanup, NothingIsDeletedThatIsNotStrictlyInsideThePlayersFolder) {
    const Path own = Files::DataFolder() / "Drawings/own", other = Write("Other/file", "");
    Files::WriteAtomically(own, "");
    std::filesystem::create_directory_symlink(folder, Files::DataFolder() / "Link");
    std::filesystem::create_directory_symlink(own.parent_path(), folder / "Back");
    for (const std::string& name :
         Words{"", ".", "./", "..", "Drawings/..", "Drawings/../", "Link/Other", "Link/Back", folder}) {
        EXPECT_EQ(Run({"clean-up", "--delete", "--folder", name}), 1) << name;
        ASSERT_TRUE(Files::Exists(own) && Files::Exists(other)) << name;
    }
}

TEST_F(Cleanup, DebugComponentsTellPathAndLevel) {
    ASSERT_EQ(Run({"debug", "--level", "Low"}), 0);
    EXPECT_THAT(printed, HasSubstr("Low"));
    EXPECT_EQ(log.Count("Image saved to: " + (Files::CacheFolder() / "drawnLineRenderers.png").string()), 1);
}

}  // namespace
}  // namespace quenrel
