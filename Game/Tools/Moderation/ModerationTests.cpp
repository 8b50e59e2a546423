#include <fmt/format.h>

#include "Engine/Data/Json.h"
#include "Engine/Data/Resources.h"
#include "Engine/Data/Shipped.h"
#include "Engine/Network/Network.h"
#include "Engine/Platform/FrameLoop.h"
#include "Engine/Services/ChildProcess.h"
#include "Engine/Testing/FullDisk.h"
#include "Game/Multiplayer/Storage/RemoteDrawingData.h"
#include "Game/Testing/RunningTool.h"
#include "Game/Tools/Frame/CommandLine.h"

namespace quenrel {
namespace {

const std::string kPart = "WaterAndFire/WaterAndFire_0/";  // the drop

// The drop's outline, as one of the recordings that ship has it.
std::string Drawing(float accuracy = 0.9f) {
    const Path folder = ShippedFolder("Recordings") / "Drawings" / kPart;
    auto record = FromJson<RemoteDrawingData>(Files::Read(FilesNamed({folder}, ".json").front()));
    std::erase_if(record.Lines, [](const LineDataForSave& line) { return line.StepIndex > 0 || line.IsDeleted; });
    record.Accuracy = accuracy;
    record.PlayerName = "<b>Mia";
    return ToJson(record);
}

// One thick red line from left to right, of no part. In a window of 960x540 it passes 100,350 and 550,350.
std::string RedLine() {
    LineDataForSave line{.LineWidth = 1, .LineColor = {1, 0, 0, 1}, .LineType = LineDrawnType::Contour, .StartMs = 900};
    for (int i = 0; i < 500; ++i) line.Points.push_back({0.02f * static_cast<float>(i), 0});
    RemoteDrawingData record;
    record.Lines = {line};
    return ToJson(record);
}

class ModerationTests : public RunningTool {
protected:
    // The real program, with three uploads.
    std::string StartServer() {
        Write("server/objects/player_drawings/WaterAndFire/WaterAndFire_0/a.json", Drawing());
        Write("server/objects/player_drawings/WaterAndFire/WaterAndFire_0/b.json", Drawing(0.5f));
        Write("server/objects/player_drawings/WaterAndFire/WaterAndFire_0/c.json", Drawing());
        server.emplace(ChildProcess::OwnProgram().parent_path() / "quenrel-server",
                       Words{"--listen", "127.0.0.1:0", "--data", folder / "server"});
        const std::string listening = server->Pipe().ReadLine().value();
        return listening.substr(listening.find("http"));
    }

    // What docs/moderation.md lets one copy from there, from `begin` on. Gives what it prints.
    std::string RunFromPage(const std::string& begin) {
        Run({"moderate", "--help"});  // finds the resources
        const std::string page = Files::Read(Resources::Folder() / "../docs/moderation.md");
        const size_t at = page.find(begin);
        Write("copied", page.substr(at, page.find("\n\n", at) - at));
        std::ignore = std::system(fmt::format("cd '{}' && HOME=$PWD sh copied >said 2>&1", folder.string()).c_str());
        return Files::Read(folder / "said");
    }

    std::optional<ChildProcess> server;
    const Path keyFile = folder / "server/moderator.key";
};

TEST_F(ModerationTests, ThreeUploadsAreDecidedOnAndDownloadedOnlyOnce) {
    const std::string url = StartServer();
    Play({"moderate", "--server", url, "--key-file", keyFile, "--size", "960x540"}, R"(
        expect ApproveButton disabled
        tap LoadButton
        expect StatusText contains "Drawing 1/3" within 20
        expect StatusText contains "Warnings: OK"
        expect PreviousButton disabled
        expect ProgressSlider value 1
        shot Moderation.png
        expect 300,439 color 232B7A
        tap ApproveButton
        expect StatusText contains "Press Approve again when it is over."
        expect ApproveButton disabled
        expect RejectButton enabled
        sleep 4
        shot Moderation-match.png
        expect ApproveButton enabled within 30
        tap ApproveButton
        expect ApproveButton disabled
        expect RejectButton disabled
        expect StatusText contains "Accuracy 0.5 < 0.51."
        tap PreviousButton
        expect StatusText contains "Status: InReview"
        tap ApproveButton
        tap RejectButton
        tap SkipButton
        expect StatusText text "Moderation queue finished."
        expect ProgressSlider value 1
        expect NextButton disabled
        expect PreviousButton enabled
        expect 300,439 color FFFFFF
        sleep 2
        expect ApproveButton disabled
        tap LoadButton
        expect StatusText contains "Drawing 1/3"
    )");
    EXPECT_EQ(printed,
              "Approved player_drawings/WaterAndFire/WaterAndFire_0/a.json\n"
              "Approved player_drawings/WaterAndFire/WaterAndFire_0/a.json\n"
              "Rejected player_drawings/WaterAndFire/WaterAndFire_0/b.json\n"
              "Skipped player_drawings/WaterAndFire/WaterAndFire_0/c.json\n");
    EXPECT_EQ(log.Count("Requesting file list"), 1);
    EXPECT_EQ(log.Count("Downloaded and cached"), 3);
    EXPECT_EQ(log.Count("Loaded from cache"), 3);
    EXPECT_EQ(log.Count(Files::Read(keyFile).substr(0, 16)), 0);

    // The next run begins from the cache, and a load that fails leaves that queue. The key that lies where ./serve
    // keeps its own would fit, but is not for this address.
    Files::CopyOver(keyFile, (Files::DataFolder() += "-server") / "moderator.key");
    Play({"moderate", "--server", url, "--size", "960x540"}, R"(
        expect StatusText contains "Drawing 1/3"
        tap LoadButton
        expect StatusText contains "moderator key, and none was given" within 20
        shot Moderation-no-key.png
        tap NextButton
        expect StatusText contains "Drawing 2/3"
    )");
}

TEST_F(ModerationTests, AReportedDrawingIsFoundThoughItsReportCutsTheNameShort) {
    const std::string name = "Drawings/Мишка/Мишка_0/Мишка_0_0123456789abcdef0123456789abcdef.json";
    const std::string reported = EscapeUrlPart(name).substr(0, 96);
    ASSERT_TRUE(reported.ends_with("%D1%8")) << "amid a letter";
    Write(".local/share/quenrel-server/events/2026-12-24.jsonl",
          R"({"name":"drawing_report","params":{"drawing_template_id":")" + reported + "\"}}\n");
    EXPECT_THAT(RunFromPage("grep -h"), testing::EndsWith("1 " + reported + "\n"));

    Write("server/objects/" + name, Drawing());
    Write("server/objects/Drawings/Мишка/Мишка_0/other.json", Drawing());
    Play({"moderate", "--server", StartServer(), "--objects", reported, "--size", "960x540"},
         fmt::format(R"(expect StatusText contains "Drawing 1/1" within 20
                        expect StatusText contains "Path: {}"
                        tap LoadButton
                        sleep 1
                        expect StatusText contains "Drawing 1/1")",
                     name));
    server.reset();
    Play({"moderate", "--server", "http://127.0.0.1:1", "--clear-cache", "--objects", EscapeUrlPart(name)},
         R"(expect StatusText contains "Failed to download" within 20)");
}

TEST_F(ModerationTests, TheModeratorsPageCarriesDecisionsOutAndTouchesNothingElse) {
    const Path data = ".local/share/quenrel-server", objects = data / "objects";
    Write(data / "moderator.key", "");
    for (const char* name :
         {"player_drawings/A/ -rf $(x) 'ä' *.json", "player_drawings/A/rude.json", "player_drawings/A/skipped.json",
          "player_drawings/B/unseen.json", "Drawings/A/fine.json", "Drawings/A/reported.json"}) {
        Write(objects / name, "");
    }
    Write("decisions.txt",
          "Rejected player_drawings/A/ -rf $(x) 'ä' *.json\nApproved player_drawings/A/ -rf $(x) 'ä' *.json\n"
          "Approved player_drawings/A/rude.json\nRejected player_drawings/A/rude.json\n"
          "Skipped player_drawings/A/skipped.json\nApproved Drawings/A/fine.json\n"
          "Rejected ../moderator.key\nRejected player_drawings/../../moderator.key\n"
          "Approved player_drawings/../../moderator.key\nRejected player_drawings/A/*\n"
          "Rejected Drawings/A/reported.json\nApproved player_drawings/B");  // cut short by an empty battery
    RunFromPage("( cd ");

    std::vector<std::string> left;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder / data)) {
        if (entry.is_regular_file()) left.push_back(entry.path().lexically_relative(folder / objects));
    }
    EXPECT_THAT(left, testing::UnorderedElementsAre("../moderator.key", "Drawings/A/ -rf $(x) 'ä' *.json",
                                                    "Drawings/A/fine.json", "player_drawings/A/skipped.json",
                                                    "player_drawings/B/unseen.json"));
}

TEST_F(ModerationTests, TheWindowEndsAtTheFirstDecisionThatCannotBeWritten) {
    const Words moderate{"moderate", Write("a.json", ""), Write(std::string(200, 'b') + ".json", ""), "--script",
                         Write("script", "sleep 1.1\ntap RejectButton\nsleep 1.1\ntap RejectButton")};
    const FullDisk full(170);
    EXPECT_EQ(Run(moderate), 1);
    EXPECT_TRUE(FrameLoop::IsEnding());
    EXPECT_THAT(printed, testing::StartsWith("Rejected " + (folder / "a.json").string() + "\n"));
    EXPECT_THAT(complaints, testing::HasSubstr("couldn't be written: File too large"));
}

TEST_F(ModerationTests, OnlyWhatWasSeenToItsEndAsInAMatchIsApproved) {
    Play({"moderate", Write(kPart + "a.json", Drawing()), "--size", "960x540"}, R"(
        tap ApproveButton
        mouse 174,136 600,136
        sleep 2
        expect ApproveButton disabled
        tap ReplayButton
        tap ApproveButton
        expect ApproveButton disabled
        expect ApproveButton enabled within 30
        tap ApproveButton
    )");
    EXPECT_EQ(printed, "Approved " + (folder / kPart / "a.json").string() + "\n");
}

TEST_F(ModerationTests, NoNameOfAFileHidesThePlayersName) {
    Play({"moderate", Write(kPart + "W\u0305\u0305\u0305\u0305\uFE8D.json", Drawing())},
         "expect StatusText contains \"Player: <b>Mia\\nDrawing 1/1\"\n"
         "expect StatusText contains \"Id: W\u0305\u0305\u0305\u0627\\nAccuracy\"\n"
         "expect StatusText contains \"W\u0305\u0305\u0305\u0627.json\\nLines\"");
}

TEST_F(ModerationTests, TheSliderScrubsBothWaysAndABrokenFileShowsNoPicture) {
    Play({"moderate", Write("a.json", RedLine()), Write("b.json", "{"), "--size", "960x540"}, R"(
        expect ProgressSlider value 1
        mouse 554,136 364,136
        sleep 0.6
        expect ProgressSlider value 0.5
        expect 100,350 color FF0000
        expect 550,350 color FFFFFF
        mouse 364,136 600,136
        expect 550,350 color FF0000
        mouse 554,136 100,136
        expect 100,350 color FFFFFF
        tap ReplayButton
        expect 550,350 color FF0000
        tap ApproveButton
        expect StatusText contains "It can't be approved: its folder"
        expect 550,350 color FF0000
        tap NextButton
        expect StatusText contains "Parse error."
        expect StatusText contains "Status: Error"
        mouse 174,136 600,136
        expect 100,350 color FFFFFF
        tap RejectButton
    )");
    EXPECT_EQ(printed, "Rejected " + (folder / "b.json").string() + "\n");
}

TEST_F(ModerationTests, TheDrawingTesterMovesWhatWasSeenAndOverwritesNothing) {
    for (const char* name : {"new/a.json", "new/c.json"}) Write(name, RedLine());
    Write("new/b.json", "null");
    Write("ready/c.json", "older");
    Play({"drawings", folder / "new", "--ready", folder / "ready", "--size", "960x540"}, R"(
        expect NextButton disabled
        tap NextButton
        expect StatusText contains "b.json"
        sleep 1
        expect NextButton disabled
        tap DeleteButton
        tap NextButton
        expect StatusText contains "is there already"
        tap DeleteButton
        expect StatusText text "Files left: 0"
        expect DeleteButton disabled
    )");
    EXPECT_TRUE(std::filesystem::is_empty(folder / "new"));
    EXPECT_EQ(Files::Read(folder / "ready/a.json"), RedLine());
    EXPECT_EQ(Files::Read(folder / "ready/c.json"), "older");
    EXPECT_EQ(log.Count("[DrawingTester] Удалён файл: "), 2);
    EXPECT_EQ(log.Count("[DrawingTester] Файлы закончились."), 1);
}

}  // namespace
}  // namespace quenrel
