#include <gmock/gmock.h>

#include "Engine/Platform/FrameLoop.h"
#include "Engine/Scene/Node.h"
#include "Engine/Testing/FullDisk.h"
#include "Game/Tools/Downloads/FirebaseDownloader.h"

namespace quenrel {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

constexpr const char* kRecord = R"({"PlayerName":"Zoë","Accuracy":0.75})";

TEST(ModerationCacheTests, NoNameLeadsOutOfItsFolder) {
    LocalModerationCache cache;
    EXPECT_EQ(cache.GetStableFileName("abc"), "E71FA2190541574B.json");
    EXPECT_EQ(cache.Fnv1A64("😀"), ((0xCBF29CE484222325 ^ 0xD83D) * 0x100000001B3 ^ 0xDE00) * 0x100000001B3);
    EXPECT_THAT(cache.GetStableFileName("a.b/c.JSON"), testing::EndsWith(".JSON"));
    for (const std::string& name : {std::string("../../x.json"), std::string("/etc/x"), std::string("a/.."),
                                    std::string("a.\\..\\x"), std::string("a.j\0n", 5), "a." + std::string(300, 'x')}) {
        cache.SaveJson(name, "{}");
        EXPECT_THAT(cache.GetLocalPath(name).lexically_relative(cache.JsonRootPath).string(),
                    testing::MatchesRegex("[0-9A-F]{16}\\.json"));
    }
    EXPECT_THROW(cache.SaveJson(" ", "{}"), std::invalid_argument);
    EXPECT_EQ(std::filesystem::status(cache.RootPath).permissions(), std::filesystem::perms::owner_all);
}

TEST(ModerationCacheTests, NoNameLeadsToWhatAnotherHolds) {
    LocalModerationCache cache;
    const std::string nice = "p/JP0oE3N9NTp225.json", rude = "p/Bj33YYA1AXBXO7.json";  // made to share a file
    ASSERT_EQ(cache.GetLocalPath(nice), cache.GetLocalPath(rude));
    cache.SaveJson(nice, "nice");
    EXPECT_FALSE(cache.HasJson(rude));
    cache.SaveJson(rude, "rude");
    EXPECT_FALSE(cache.HasJson(nice));
}

TEST(ModerationCacheTests, TheNextRunFindsWhatIsThereInItsFirstOrder) {
    LocalModerationCache cache;
    for (const char* name : {"p/b.json", "p/a.json", "p/gone.json", "p/deleted.json"}) cache.SaveJson(name, "broken");
    cache.SaveJson("p/b.json", kRecord);
    EXPECT_TRUE(cache.DeleteJson("p/deleted.json"));
    Files::Delete(cache.GetLocalPath("p/gone.json"));
    const std::string manifest = Files::Read(cache.ManifestPath);
    EXPECT_FALSE(cache.DeleteJson("p/gone.json"));
    EXPECT_EQ(Files::Read(cache.ManifestPath), manifest);
    EXPECT_THAT(manifest, StartsWith("\xEF\xBB\xBF{"));
    EXPECT_THAT(manifest, HasSubstr("\"jsonLength\": 36"));

    const ModerationItems items = LocalModerationCache().LoadCachedItems({});
    ASSERT_EQ(items.size(), 2u);
    EXPECT_EQ(items[0].Id, "b");
    EXPECT_EQ(items[0].JsonText, kRecord);
    EXPECT_EQ(items[0].PlayerName, "Zoë");
    EXPECT_EQ(items[1].Status, ModerationStatus::Pending);
    EXPECT_TRUE(items[1].Quality->HasFlag(DrawingQualityFlag::ParseError));

    cache.ClearAll();
    EXPECT_FALSE(cache.HasJson("p/b.json"));
}

TEST(ModerationCacheTests, ADamagedManifestAndAFullDiskLeaveNoHalfFile) {
    const LogCapture log;
    Files::WriteAtomically(LocalModerationCache().ManifestPath, "{\"items\":[{");
    LocalModerationCache cache;
    EXPECT_EQ(log.Count("Failed to read manifest"), 1);
    const FullDisk disk(50000);
    EXPECT_THROW(cache.SaveJson("a.json", std::string(100'000, ' ')), IoError);
    EXPECT_TRUE(std::filesystem::is_empty(cache.JsonRootPath));
}

// Answers by the end of an address, and what it doesn't know with 404.
struct Canned : INetwork {
    Task<HttpAnswer> Send(HttpRequest request, CancelToken giveUp) override {
        asked.push_back(request.url);
        lastToken = giveUp;
        if (isSilent) return silence.GetTask();
        for (const auto& [end, body] : answers) {
            if (request.url.ends_with(end)) return FromResult(HttpAnswer{200, body});
        }
        return FromResult(HttpAnswer{.status = 404});
    }
    std::unique_ptr<ILine> Connect(std::string, Listener) override { return nullptr; }

    std::map<std::string, std::string> answers;
    std::vector<std::string> asked;
    bool isSilent = false;
    CompletionSource<HttpAnswer> silence;
    CancelToken lastToken;
};

class DownloaderTests : public testing::Test {
protected:
    DownloaderTests() {
        downloader.Construct(&network, std::make_unique<FixedServerAddress>("http://s"));
        downloader.SetFolderPrefix("p");
        downloader.OnError.Subscribe(this, [this](const std::string& text) { errors.push_back(text); });
        downloader.OnItemsLoaded.Subscribe(this, [this](const ModerationItems& items) { loaded = items; });
    }
    void Load(double seconds = 2) {
        loaded.reset();
        network.asked.clear();
        downloader.DownloadAllListedOrLoadList();
        loop.StepFor(seconds);
    }

    const LogCapture log;
    Canned network;
    FrameLoop loop;
    FirebaseDownloader& downloader = Node::Create("Downloader").Add<FirebaseDownloader>();
    std::vector<std::string> errors;
    std::optional<ModerationItems> loaded;
};

TEST_F(DownloaderTests, APrefixIsTakenHoweverItWasTyped) {
    EXPECT_EQ(downloader.NormalizePrefix(" \\player_drawings//A\\B "), "player_drawings/A/B/");
    EXPECT_EQ(downloader.NormalizePrefix("///"), "/");
    EXPECT_EQ(downloader.NormalizePrefix("  "), "");
}

TEST_F(DownloaderTests, FollowsPagesUpToItsLimitAndGoesOnPastBadFiles) {
    network.answers = {
        {"alt=json", R"({"items":7,"nextPageToken":"a/b"})"},
        {"pageToken=a%2Fb", R"({"nextPageToken":"more","items":[{"name":"p/lost.json"},{"name":"p/x.json.bak"},{},
            {"name":"p/a.json\nApproved p/unseen.json"},
            {"name":"p/empty.json"},{"name":"p/bad.json"},{"name":"p/good.JSON"},{"name":"p/late.json"}]})"},
        {"empty.json?alt=media", " "},
        {"bad.json?alt=media", "{"},
        {"good.JSON?alt=media", kRecord}};
    downloader.settings.maxFilesToDownload = 4;
    Load();
    EXPECT_THAT(downloader.LastListedPaths(), ElementsAre("p/lost.json", "p/empty.json", "p/bad.json", "p/good.JSON"));
    EXPECT_EQ(network.asked.size(), 2u + 4);
    ASSERT_EQ(loaded.value().size(), 2u);
    EXPECT_EQ(loaded->at(0).Status, ModerationStatus::Error);
    EXPECT_EQ(loaded->at(1).Status, ModerationStatus::Pending);
    EXPECT_EQ(loaded->at(1).Accuracy, 0.75f);

    Load();
    EXPECT_THAT(network.asked, ElementsAre("http://s/v0/b/quenrel/o/p%2Flost.json?alt=media"));
    downloader.settings.skipAlreadyCached = false;
    Load();
    EXPECT_EQ(network.asked.size(), 4u);
}

TEST_F(DownloaderTests, AFailedListingIsOnlyAnErrorAndIsNotTakenForAWholeOne) {
    network.answers = {{"alt=json", R"({"items":[{"name":"p/a.json"}],"nextPageToken":"t"})"}, {"=t", "<html>"}};
    Load();
    EXPECT_THAT(errors, ElementsAre(HasSubstr("Failed to parse file list JSON: ")));
    EXPECT_FALSE(loaded);

    network.isSilent = true;
    Load(11);
    EXPECT_THAT(errors.back(), HasSubstr("Failed to get file list: "));
    EXPECT_FALSE(loaded);

    network.isSilent = false;
    network.answers = {{"alt=json", "{}"}};
    Load();
    EXPECT_TRUE(loaded.value().empty());
    EXPECT_EQ(log.Count("No JSON files found at: p/"), 1);
}

TEST_F(DownloaderTests, ANewOperationGivesUpTheOneThatRuns) {
    network.isSilent = true;
    Load();
    const CancelToken first = network.lastToken;
    network.isSilent = false;
    network.answers = {{"alt=media", kRecord}};
    downloader.DownloadSelected({"", "p/a.json"});
    loop.StepFor(11);
    EXPECT_TRUE(first.IsCancelled());
    EXPECT_EQ(loaded.value().size(), 1u);
    EXPECT_TRUE(errors.empty());
}

}  // namespace
}  // namespace quenrel
