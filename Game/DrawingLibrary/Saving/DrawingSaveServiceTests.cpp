#include "Game/DrawingLibrary/Saving/DrawingSaveService.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <mutex>
#include <random>
#include <regex>
#include <thread>

#include "Engine/Base/Random.h"
#include "Engine/Graphics/Texture.h"
#include "Engine/Testing/AwayDisk.h"
#include "Engine/Testing/FullDisk.h"
#include "Game/DrawingLibrary/Records/JsonConvertor.h"
#include "Game/DrawingLibrary/Saving/IImageGenerator.h"
#include "Game/Infrastructure/Assets/IPathProvider.h"
#include "Game/Testing/NewPlayer.h"

namespace quenrel {
namespace {

using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

class FakeImages : public IImageGenerator {
public:
    std::function<Task<std::shared_ptr<Texture>>()> preview = [] {
        return FromResult(Texture::From(Bitmap(256, 256, {255, 255, 255, 255})));
    };
    Task<std::shared_ptr<Texture>> GeneratePreviewAsync(std::vector<std::shared_ptr<DrawnLine>>, bool,
                                                        CancelToken) override {
        return preview();
    }
    Task<std::string> GenerateImageForShareAsync(std::vector<std::shared_ptr<DrawnLine>>, bool, CancelToken) override {
        return FromResult(std::string());
    }
    void Initialize(IPathProvider*) override {}
};

struct OneFolder : IPathProvider {
    explicit OneFolder(Path folder) : folder(std::move(folder)) {}
    void Initialize() override {}
    const Path& PersistentDataPath() const override { return folder; }
    const Path& TemporaryCachePath() const override { return folder; }
    Path folder;
};

// One start of the game, as far as the sketchbook is concerned.
struct Sketchbook {
    explicit Sketchbook(Path folder = Files::DataFolder()) : paths(std::move(folder)) { store.Initialize(); }
    Task<bool> Save(const std::string& title, CancelToken ct = {}, const std::string& id = "") {
        DrawingData drawing;
        drawing.Lines.resize(2);
        drawing.Lines[0].Points.assign(3, {1.0f / 3, -0.12345f, 12});
        drawing.Lines[1] = drawing.Lines[0];
        drawing.Lines[1].IsDeleted = true;
        drawing.Lines[1].DeletedBy = DeletionReason::Undo;
        return store.SaveDrawingAsync(title, std::move(drawing), {nullptr}, SavedDuration::OfSeconds(90), 0.75f, true,
                                      ct, id);
    }
    std::vector<std::string> Titles() const {
        std::vector<std::string> titles;
        for (const DrawingMetadata& drawing : store.GetSavedDrawings()) titles.push_back(drawing.Title.value_or(""));
        return titles;
    }
    FakeImages images;
    OneFolder paths;
    DrawingSaveService store{&images, &paths};
};

class DrawingSaveServiceTest : public NewPlayer {
protected:
    std::vector<std::string> FileNames() const {
        std::vector<std::string> names;
        for (const auto& entry : std::filesystem::directory_iterator(static_cast<const Path&>(folder))) {
            names.push_back(entry.path().filename());
        }
        return names;
    }
    auto CountFilesWith(const std::string& content) const {
        return std::ranges::count(FileNames(), content,
                                  [this](const std::string& name) { return Files::Read(folder / name); });
    }
};

TEST_F(DrawingSaveServiceTest, ASavedDrawingIsThereAtTheNextStart) {
    std::string id;
    {
        Sketchbook sketchbook;
        EXPECT_TRUE(Await(sketchbook.Save("Lion")));
        EXPECT_TRUE(Await(sketchbook.Save("Cat")));
        id = sketchbook.store.GetSavedDrawings()[0].Id;
    }
    Sketchbook sketchbook;
    EXPECT_THAT(sketchbook.Titles(), ElementsAre("Cat", "Lion"));
    const std::string lion = sketchbook.store.GetSavedDrawings()[1].Id;
    EXPECT_THAT(FileNames(), UnorderedElementsAre("drawing_list.json", "drawing_list.json.bak", id + ".json",
                                                  id + "_preview.png", lion + ".json", lion + "_preview.png"));

    const std::optional<FullDrawingData> drawing = sketchbook.store.LoadDrawing(id);
    ASSERT_TRUE(drawing);
    EXPECT_EQ(drawing->Metadata.DrawingDuration, SavedDuration::OfSeconds(90));
    EXPECT_TRUE(drawing->Data.Neon);
    EXPECT_EQ(drawing->Data.Lines[0].Points[0], Vec3(0.3333f, -0.1234f, 12));
    EXPECT_EQ(drawing->Data.Lines[1].DeletedBy, DeletionReason::Undo);
    EXPECT_FALSE(std::regex_search(Files::Read(folder / (id + ".json")), std::regex("\\.\\d{5}")));
    const auto preview = DecodePng(Files::Read(folder / (id + "_preview.png")));
    ASSERT_TRUE(preview);
    EXPECT_EQ(preview->width, 256);
}

TEST_F(DrawingSaveServiceTest, ADrawingSavedAgainUnderItsIdIsListedOnceAtEveryMoment) {
    Sketchbook sketchbook;
    const Task<bool> draft = sketchbook.Save("draft", {}, "match");
    EXPECT_TRUE(Await(sketchbook.Save("whole", {}, "match")));
    EXPECT_THAT(sketchbook.Titles(), ElementsAre("whole"));
    const auto listed = DrawingListFile(Files::DataFolder()).Load();
    ASSERT_EQ(listed.size(), 1u) << "the game may end now";
    EXPECT_EQ(listed[0].Title, "whole");

    sketchbook.images.preview = [] { return FromResult(std::shared_ptr<Texture>()); };
    EXPECT_FALSE(Await(sketchbook.Save("failed", {}, "match")));
    EXPECT_EQ(sketchbook.store.LoadDrawing("match").value().Metadata.Title, "whole");
    EXPECT_THAT(FileNames(), UnorderedElementsAre("drawing_list.json", "drawing_list.json.bak", listed[0].FileName,
                                                  listed[0].PreviewFileName));
}

TEST_F(DrawingSaveServiceTest, WhatCannotBeSavedLeavesNoTraceAndTellsTheCaller) {
    Sketchbook sketchbook;
    EXPECT_THROW(Await(sketchbook.store.SaveDrawingAsync("", {}, {}, {}, 0, false, {})), std::invalid_argument);

    const LogCapture log;
    const auto works = sketchbook.images.preview;
    sketchbook.images.preview = [] { return FromResult(std::shared_ptr<Texture>()); };
    EXPECT_FALSE(Await(sketchbook.Save("no picture")));
    sketchbook.images.preview = []() -> Task<std::shared_ptr<Texture>> { throw std::runtime_error("no memory"); };
    EXPECT_FALSE(Await(sketchbook.Save("failed picture")));
    EXPECT_EQ(log.Count("no memory"), 1);
    {
        const FullDisk disk(100);
        EXPECT_FALSE(Await(sketchbook.Save("no room for the strokes")));
    }
    const FullDisk disk(5000);
    sketchbook.images.preview = [] {
        Bitmap noise(64, 64);
        for (Rgba8& pixel : noise.pixels) pixel = Rgba8::From({Random::Value(), Random::Value(), Random::Value()});
        return FromResult(Texture::From(std::move(noise)));
    };
    EXPECT_FALSE(Await(sketchbook.Save("no room for the picture")));
    sketchbook.images.preview = works;
    EXPECT_FALSE(Await(sketchbook.Save("no room for the list" + std::string(5000, '!'))));
    EXPECT_THAT(sketchbook.Titles(), IsEmpty());
    EXPECT_THAT(FileNames(), IsEmpty());
    EXPECT_TRUE(Await(sketchbook.Save("There is room again")));
}

TEST_F(DrawingSaveServiceTest, LeavingEndsASaveThatWaitsForItsPicture) {
    Sketchbook sketchbook;
    const CompletionSource<std::shared_ptr<Texture>> picture;
    sketchbook.images.preview = [&] { return picture.GetTask(); };
    const CancelSource leaving;
    const Task<bool> first = sketchbook.Save("first", leaving.Token());
    const Task<bool> second = sketchbook.Save("second");
    loop.StepFor(1);
    EXPECT_FALSE(first.IsDone());
    leaving.Cancel();
    picture.TrySetResult(Texture::From(Bitmap(1, 1)));
    EXPECT_TRUE(Await(second));
    EXPECT_TRUE(first.IsCancelled());
    EXPECT_THAT(sketchbook.Titles(), ElementsAre("second"));
    EXPECT_EQ(FileNames().size(), 3u);
}

TEST_F(DrawingSaveServiceTest, TheGameMayEndWhileADiskIsStillBusyWithADrawing) {
    for (const char* title : {"draft", "whole"}) {
        Sketchbook sketchbook;
        const Task<bool> save = sketchbook.Save(title, {}, "match");
        Scheduler::Reset();
        EXPECT_THAT(Sketchbook().Titles(), ElementsAre(title));
    }
}

TEST_F(DrawingSaveServiceTest, DrawingsAreDeletedAlsoWhileAnotherIsSaved) {
    Sketchbook sketchbook;
    Await(sketchbook.Save("old"));
    Await(sketchbook.Save("older ones stay"));
    const std::string old = sketchbook.store.GetSavedDrawings()[1].Id;
    const Task<bool> save = sketchbook.Save("new");
    sketchbook.store.DeleteDrawing(old);
    EXPECT_THAT(sketchbook.Titles(), ElementsAre("older ones stay"));
    EXPECT_TRUE(Await(save));
    loop.StepFor(0.1);
    EXPECT_FALSE(sketchbook.store.TryGetDrawingMetadata(old));
    EXPECT_FALSE(Files::Exists(folder / (old + ".json")));
    EXPECT_FALSE(Files::Exists(folder / (old + "_preview.png")));
    EXPECT_THAT(Sketchbook().Titles(), ElementsAre("new", "older ones stay"));
}

TEST_F(DrawingSaveServiceTest, AnUnreadableListIsKeptForGood) {
    const std::string damaged = R"({"FormatVersion":2,"Drawings":[{"Id")";
    Files::WriteAtomically(folder / "drawing_list.json", damaged);
    const LogCapture log;
    {
        Sketchbook twice;
    }
    Sketchbook sketchbook;
    EXPECT_EQ(log.Count("Loading metadata failed: "), 2);
    EXPECT_THAT(sketchbook.Titles(), IsEmpty());
    for (const char* title : {"a", "b", "c"}) EXPECT_TRUE(Await(sketchbook.Save(title)));
    EXPECT_EQ(CountFilesWith(damaged), 1);
}

TEST_F(DrawingSaveServiceTest, AnUnreadableListIsKeptOnAFullDiskToo) {
    const std::string damaged(200, '?');
    Files::WriteAtomically(folder / "drawing_list.json", damaged);
    const LogCapture log;
    std::optional<FullDisk> disk(std::in_place, 100);
    Sketchbook sketchbook;
    disk.reset();
    for (const char* title : {"a", "b"}) EXPECT_TRUE(Await(sketchbook.Save(title)));
    EXPECT_EQ(CountFilesWith(damaged), 1);
}

TEST_F(DrawingSaveServiceTest, TheBackupServesInPlaceOfAListThatIsLost) {
    const LogCapture log;
    const std::optional<std::string> remains[] = {R"({"Drawings":[{"Id")", "", "null", "{}", std::nullopt};
    for (const std::optional<std::string>& rest : remains) {
        SCOPED_TRACE(rest.value_or("no file"));
        const TemporaryFolder player;
        Sketchbook before(player);
        for (const char* title : {"first", "deleted", "last"}) Await(before.Save(title));
        before.store.DeleteDrawing(before.store.GetSavedDrawings()[1].Id);
        loop.StepFor(0.1);
        const std::string backup = Files::Read(player / "drawing_list.json.bak");
        rest ? Files::WriteAtomically(player / "drawing_list.json", *rest)
             : Files::Delete(player / "drawing_list.json");

        Sketchbook after(player);
        EXPECT_THAT(after.Titles(), UnorderedElementsAre("last", "first"));
        EXPECT_TRUE(Await(after.Save("new")));
        EXPECT_EQ(Files::Read(player / "drawing_list.json.bak"), backup);
        EXPECT_THAT(Sketchbook(player).Titles(), UnorderedElementsAre("new", "last", "first"));
    }
}

TEST_F(DrawingSaveServiceTest, DrawingsThatAreWholeOutliveTheirLists) {
    const LogCapture log;
    const struct {
        std::optional<std::string> list, backup;  // none: as it was
        std::vector<std::string> titles;
    } cases[] = {
        {"?", {}, {"", "old", "oldest"}},  // the files of the newest don't know its title
        {"?", "?", {"", "", ""}},
        {"", "", {"", "", ""}},
        {"?", R"({"Drawings":[]})", {"", "", ""}},
        {{}, "?", {"new", "old", "oldest"}},
    };
    for (const auto& [list, backup, titles] : cases) {
        SCOPED_TRACE(list.value_or("sound") + ", " + backup.value_or("sound"));
        const TemporaryFolder player;
        std::vector<std::string> previews;
        {
            Sketchbook before(player);
            for (const char* title : {"oldest", "old", "removed", "new"}) {
                Await(before.Save(title));
                usleep(10'000);  // files tell their times no better than that
            }
            before.store.DeleteDrawing(before.store.GetSavedDrawings()[1].Id);
            loop.StepFor(0.1);
            // As if "new" had come last.
            std::vector<DrawingMetadata> drawings = before.store.GetSavedDrawings();
            for (const DrawingMetadata& drawing : drawings) previews.push_back(drawing.PreviewFileName);
            drawings.erase(drawings.begin());
            Files::WriteAtomically(player / "drawing_list.json.bak",
                                   JsonConvertor::SerializeObject(DrawingCollection{2, drawings}));
        }
        if (list) Files::WriteAtomically(player / "drawing_list.json", *list);
        if (backup) Files::WriteAtomically(player / "drawing_list.json.bak", *backup);
        // Neither of these is whole.
        Files::WriteAtomically(player / "a_preview.png", Files::Read(player / previews[0]));
        Files::WriteAtomically(player / "b_preview.png", "?");
        Files::WriteAtomically(player / "b.json", R"({"Lines":[{}]})");

        Sketchbook after(player);
        EXPECT_THAT(after.Titles(), ElementsAreArray(titles));
        std::vector<std::string> found;
        for (const DrawingMetadata& drawing : after.store.GetSavedDrawings()) {
            found.push_back(drawing.PreviewFileName);
            EXPECT_TRUE(after.store.LoadDrawing(drawing.Id));
        }
        EXPECT_EQ(found, previews) << "the newest first";
        after.store.DeleteDrawing(after.store.GetSavedDrawings()[0].Id);
        loop.StepFor(0.1);
        EXPECT_EQ(Sketchbook(player).Titles().size(), 2u);
    }
}

TEST_F(DrawingSaveServiceTest, AnOldListHidesNothingAndBringsNothingBack) {
    Sketchbook player;
    for (const char* title : {"removed", "cut short", "old"}) Await(player.Save(title));
    const std::vector<DrawingMetadata> drawings = player.store.GetSavedDrawings();
    const std::string old = Files::Read(folder / "drawing_list.json");
    for (const char* title : {"new", "newest"}) Await(player.Save(title));
    player.store.DeleteDrawing(drawings[2].Id);
    loop.StepFor(0.1);
    for (const std::string& file : {drawings[1].FileName, drawings[1].PreviewFileName}) {
        Files::Delete(folder / file);  // as by a game that was killed before it wrote the list
    }
    Files::WriteAtomically(folder / "drawing_list.json", old);

    EXPECT_THAT(Sketchbook().Titles(), ElementsAre("", "", "old")) << "the newer ones' files don't know their titles";
    const auto listed = JsonConvertor::DeserializeObject<DrawingCollection>(Files::Read(folder / "drawing_list.json"));
    EXPECT_EQ(listed.Drawings.size(), 3u) << "the next start needn't read them again";
}

TEST_F(DrawingSaveServiceTest, ADeletedDrawingStaysAwayThoughAFileOfItCannotGo) {
    const LogCapture log;
    Sketchbook player;
    for (const char* title : {"removed", "kept"}) Await(player.Save(title));
    const DrawingMetadata removed = player.store.GetSavedDrawings()[1];
    Files::Delete(folder / removed.FileName);
    std::filesystem::create_directory(folder / removed.FileName);  // which deleting a file doesn't delete
    player.store.DeleteDrawing(removed.Id);
    loop.StepFor(0.1);
    EXPECT_EQ(log.Count("Failed to delete"), 1);
    EXPECT_THAT(Sketchbook().Titles(), ElementsAre("kept"));
}

TEST_F(DrawingSaveServiceTest, GamesOnOneFolderLeaveEachOthersDrawingsAlone) {
    Await(Sketchbook().Save("removed"));
    Sketchbook here, there;
    Await(here.Save("from here"));
    Await(there.Save("from there"));
    here.store.DeleteDrawing(here.store.GetSavedDrawings()[1].Id);
    loop.StepFor(0.1);
    Await(there.Save("new"));
    EXPECT_THAT(Sketchbook().Titles(), ElementsAre("new", "from there", "from here"));
}

TEST_F(DrawingSaveServiceTest, ADrawingThatAnotherStartFindsUnlistedIsListedOnce) {
    Sketchbook saving;
    Await(saving.Save("draft", {}, "match"));
    Files::Delete(folder / "drawing_list.json");  // as if it were about to be written
    EXPECT_THAT(Sketchbook().Titles(), ElementsAre(""));
    Await(saving.Save("whole", {}, "match"));
    EXPECT_THAT(Sketchbook().Titles(), ElementsAre("whole"));
}

TEST_F(DrawingSaveServiceTest, ADiskThatIsAwayAtTheStartLosesNoDrawing) {
    const LogCapture log;
    for (const char* title : {"first", "second"}) Await(Sketchbook().Save(title));
    std::optional<AwayDisk> disk(folder);
    Sketchbook sketchbook;
    EXPECT_FALSE(Await(sketchbook.Save("too early")));
    disk.reset();
    EXPECT_TRUE(Await(sketchbook.Save("third")));
    EXPECT_THAT(Sketchbook().Titles(), ElementsAre("third", "second", "first"));
}

TEST_F(DrawingSaveServiceTest, ABadEntryIsMendedOrGone) {
    {
        Sketchbook sketchbook;
        for (const char* title : {"good", "bad", "too"}) Await(sketchbook.Save(title));
    }
    std::string list = Files::Read(folder / "drawing_list.json");
    const size_t bad = list.find("0.75", list.find("\"bad\""));
    list.replace(bad, 4, "\"high\"").insert(list.find('[') + 1, R"(null, 7, {}, {"Id":"a","Title":"no files"},
        {"Id":"b","CreatedAt":"2024-05-01T10:00:00+99:99"},)");
    Files::WriteAtomically(folder / "drawing_list.json", list);
    const LogCapture log;
    Sketchbook sketchbook;
    EXPECT_THAT(sketchbook.Titles(), ElementsAre("too", "bad", "good"));
    EXPECT_TRUE(Await(sketchbook.Save("new")));
    EXPECT_THAT(Sketchbook().Titles(), ElementsAre("new", "too", "bad", "good"));
    EXPECT_EQ(CountFilesWith(list), 1) << "kept for mending, and not as the backup";
}

TEST_F(DrawingSaveServiceTest, WhatAKillLeftHalfWrittenIsCleared) {
    for (const char* name : {"a.json.tmp", "busy.json.tmp"}) Files::WriteAtomically(folder / name, "{");
    const int busy = open((folder / "busy.json.tmp").c_str(), O_WRONLY);
    flock(busy, LOCK_EX);
    const Sketchbook sketchbook;
    close(busy);
    EXPECT_THAT(FileNames(), ElementsAre("busy.json.tmp"));
}

TEST_F(DrawingSaveServiceTest, NamesInTheListNeverLeadOutOfTheFolder) {
    const TemporaryFolder elsewhere;
    const Path letter = elsewhere / "letter.json";
    Files::WriteAtomically(letter, "{}");
    const DrawingCollection list{2, {{.Id = "a", .FileName = letter, .PreviewFileName = letter}, {.Id = "no files"}}};
    Files::WriteAtomically(folder / "drawing_list.json", JsonConvertor::SerializeObject(list));
    const LogCapture log;
    Sketchbook sketchbook;
    EXPECT_FALSE(sketchbook.store.LoadDrawing("a"));
    for (const char* id : {"a", "no files"}) sketchbook.store.DeleteDrawing(id);
    loop.StepFor(0.1);
    EXPECT_EQ(log.Count("Failed to delete"), 0);
    EXPECT_THAT(Sketchbook().Titles(), IsEmpty());
    EXPECT_TRUE(Files::Exists(letter));
}

TEST_F(DrawingSaveServiceTest, ListsOfTheFirstFormatLoseTheFoldersOfTheirPreviews) {
    for (const char* file : {"a.json", "b.json"}) Files::WriteAtomically(folder / file, "{}");
    Files::WriteAtomically(folder / "drawing_list.json", R"({"Drawings":[
        {"Id":"a","FileName":"a.json","PreviewFileName":"/data/files/a_preview.png",
         "CreatedAt":"2024-05-01T10:00:00+02:00"},
        {"Id":"b","FileName":"b.json","PreviewFileName":"C:\\files\\b_preview.png",
         "CreatedAt":"2024-05-01T09:30:00+01:00"}]})");
    const std::vector<DrawingMetadata> drawings = Sketchbook().store.GetSavedDrawings();
    EXPECT_EQ(drawings[0].PreviewFileName, "b_preview.png") << "the newer one, though its clock showed less";
    EXPECT_EQ(drawings[1].PreviewFileName, "a_preview.png");
    EXPECT_THAT(Files::Read(folder / "drawing_list.json"), testing::HasSubstr("\"FormatVersion\":2"));
}

// Plays the victim of the next test: saves one drawing after the other, and notes how many there are, until it is
// killed.
TEST(DrawingSaveServiceVictim, DISABLED_SavesWithoutEnd) {
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    const Path folder = std::getenv("QUENREL_VICTIM");
    FrameLoop loop;
    Sketchbook sketchbook(folder);
    for (size_t count = sketchbook.Titles().size() + 1;; ++count) {
        const Task<bool> save = sketchbook.Save("Lion");
        loop.StepUntil([&] { return save.IsDone(); });
        ASSERT_TRUE(save.Result());
        Files::WriteAtomically(folder / "saved", std::to_string(count), Survives::Kill);
    }
}

// How many drawings it had in its sketchbook at least; 0 when it ended by itself.
size_t SaveUntilKilled(const Path& folder, unsigned microseconds) {
    Files::Delete(folder / "saved");
    const pid_t victim = fork();
    if (victim == 0) {
        setenv("QUENREL_VICTIM", folder.c_str(), 1);
        execl("/proc/self/exe", "victim", "--gtest_also_run_disabled_tests", "--gtest_filter=DrawingSaveServiceVictim*",
              "--gtest_brief=1", nullptr);
        _exit(1);
    }
    for (; !Files::Exists(folder / "saved"); usleep(500)) {
        if (waitpid(victim, nullptr, WNOHANG) != 0) return 0;
    }
    usleep(microseconds);
    kill(victim, SIGKILL);
    waitpid(victim, nullptr, 0);
    return std::stoul(Files::Read(folder / "saved"));
}

std::mutex gOpening;  // a sketchbook: objects are for one thread at a time

// Each start finds the folder as the last kill has left it.
void KillAgainAndAgain(int kills, unsigned seed) {
    const TemporaryFolder folder;
    std::mt19937 random(seed);
    size_t listed = 0;
    for (int i = 0; i < kills; ++i) {
        const size_t saved = SaveUntilKilled(folder, std::uniform_int_distribution<unsigned>(0, 20'000)(random));
        ASSERT_GT(saved, listed);
        const std::lock_guard alone(gOpening);
        Sketchbook next(folder);
        std::vector<DrawingMetadata> entries = next.store.GetSavedDrawings();
        ASSERT_GE(entries.size(), saved);
        const size_t opened = std::exchange(listed, entries.size());
        if (i + 1 < kills) entries.resize(listed - opened);  // the new ones; at the end all of them once more
        for (const DrawingMetadata& entry : entries) {
            const std::optional<FullDrawingData> drawing = next.store.LoadDrawing(entry.Id);
            ASSERT_TRUE(drawing);
            EXPECT_EQ(drawing->Data.Lines.size(), 2u);
            EXPECT_TRUE(DecodePng(Files::Read(folder / entry.PreviewFileName)));
        }
    }
}

TEST(DrawingSaveServiceKills, CostAtMostTheDrawingBeingSaved) {
    constexpr int kKills = 200, kAtOnce = 8;
    std::vector<std::jthread> killers;
    for (unsigned seed = 0; seed < kAtOnce; ++seed) killers.emplace_back(KillAgainAndAgain, kKills / kAtOnce, seed);
}

}  // namespace
}  // namespace quenrel
