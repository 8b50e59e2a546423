#include "Engine/Data/Preferences.h"

#include <fcntl.h>
#include <gmock/gmock.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <fstream>
#include <random>
#include <thread>

#include "Engine/Async/Workers.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/TemporaryFolder.h"
#include "Engine/Testing/AwayDisk.h"

namespace quenrel {
namespace {

class PreferencesTest : public testing::Test {
protected:
    PreferencesTest() { Use(_folder); }
    ~PreferencesTest() override {
        FinishBackgroundWork();
        Files::UseFolders("", "");
    }
    static void Use(const Path& folder) {
        Files::UseFolders(folder, folder);
        Preferences::Open();
    }
    TemporaryFolder _folder;
};

TEST_F(PreferencesTest, KeepBothKindsAcrossStarts) {
    Preferences::SetInt("count", -7);
    Preferences::SetText("name", "Zoë \"Z\"\n");
    Preferences::SetText("gone", "x");
    Preferences::Delete("gone");
    Preferences::Save();
    Preferences::SetInt("unsaved", 1);
    Preferences::Open();
    EXPECT_EQ(Preferences::GetInt("count"), -7);
    EXPECT_EQ(Preferences::GetText("name"), "Zoë \"Z\"\n");
    EXPECT_EQ(Preferences::GetInt("name", 3), 3) << "of the other kind";
    EXPECT_FALSE(Preferences::Has("gone"));
    EXPECT_FALSE(Preferences::Has("unsaved"));
}

TEST_F(PreferencesTest, AFileCutInHalfIsPutAsideAndTheCopyTaken) {
    Preferences::SetInt("count", 5);
    Preferences::SetText("name", "Tom");
    Preferences::Save();
    FinishBackgroundWork();
    const std::string whole = Files::Read(_folder / "preferences.json");
    const std::string half = whole.substr(0, whole.size() / 2);
    Files::WriteAtomically(_folder / "preferences.json", half);

    LogCapture log;
    Preferences::Open();
    EXPECT_EQ(Preferences::GetInt("count"), 5);
    EXPECT_EQ(log.Count("preferences.json is damaged"), 1);
    EXPECT_EQ(Files::Read(_folder / "preferences.damaged.json"), half);
    Preferences::Save();
    EXPECT_EQ(Files::Read(_folder / "preferences.json"), whole);
}

TEST_F(PreferencesTest, ADiskThatIsAwayAtTheStartKeepsWhatItHas) {
    const LogCapture log;
    Preferences::SetInt("count", 5);
    Preferences::Save();
    FinishBackgroundWork();
    for (const bool isMounted : {true, false}) {
        {
            const AwayDisk disk(_folder, isMounted);
            Preferences::Open();
        }
        EXPECT_TRUE(Preferences::AreAway());
        Preferences::SetInt("count", 1);
        Preferences::Save();
        FinishBackgroundWork();
        EXPECT_EQ(Preferences::GetInt("count"), 1) << "in this run";
        Preferences::Open();
        EXPECT_EQ(Preferences::GetInt("count"), 5);
        EXPECT_FALSE(Preferences::AreAway());
    }
}

TEST_F(PreferencesTest, TheCopyServesForAFileThatCannotBeRead) {
    const LogCapture log;
    Preferences::SetInt("count", 5);
    Preferences::Save();
    FinishBackgroundWork();
    const AwayDisk damagedPart(_folder / "preferences.json");
    Preferences::Open();
    EXPECT_EQ(Preferences::GetInt("count"), 5);
    Preferences::SetInt("count", 6);
    Preferences::Save();
    Preferences::Open();
    EXPECT_EQ(Preferences::GetInt("count"), 6);
}

TEST_F(PreferencesTest, AFailedSaveIsTriedAgain) {
    const Path folder = _folder / "later";
    Use(folder);
    std::filesystem::remove(folder);
    Files::WriteAtomically(folder, "a file is in the way of the folder");
    Preferences::SetInt("count", 1);
    {
        LogCapture log;
        Preferences::Save();
        EXPECT_EQ(log.Count(folder.string()), 1);
    }
    Files::Delete(folder);
    Preferences::Save();
    Preferences::Open();
    EXPECT_EQ(Preferences::GetInt("count"), 1);
}

// What the killed process does: it saves without a pause and notes down what is safe.
[[noreturn]] void SaveForEver(const Path& folder) {
    Files::UseFolders(folder, folder);
    Preferences::Open();
    std::ofstream saved(folder / "saved", std::ios::app);
    for (int i = Preferences::GetInt("count") + 1;; ++i) {
        Preferences::SetInt("count", i);
        Preferences::SetText("text", std::string(20'000, static_cast<char>('a' + i % 26)));
        Preferences::Save();
        saved << i << std::endl;
    }
}

TEST_F(PreferencesTest, SurviveAKillAtAnyMoment) {
    constexpr const char* kFolder = "QUENREL_SAVE_FOR_EVER";
    if (const char* folder = std::getenv(kFolder)) SaveForEver(folder);

    setenv(kFolder, static_cast<const Path&>(_folder).c_str(), 1);
    std::mt19937 random(3);
    const auto lastSaved = [&] {
        std::ifstream lines(_folder / "saved");
        int last = 0;
        for (int line; lines >> line;) last = line;
        return last;
    };
    int saved = 0;
    for (int round = 0; round < 15; ++round) {
        pid_t process;
        const char* arguments[] = {"test", "--gtest_filter=PreferencesTest.SurviveAKillAtAnyMoment", nullptr};
        posix_spawn_file_actions_t quiet;
        posix_spawn_file_actions_init(&quiet);
        posix_spawn_file_actions_addopen(&quiet, STDOUT_FILENO, "/dev/null", O_WRONLY, 0);
        ASSERT_EQ(posix_spawn(&process, "/proc/self/exe", &quiet, nullptr, const_cast<char**>(arguments), environ), 0);
        posix_spawn_file_actions_destroy(&quiet);
        // However long a busy machine takes to start it, it is killed in the middle of its work.
        for (int waited = 0; lastSaved() == saved && waited < 30'000; ++waited) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        std::this_thread::sleep_for(std::chrono::microseconds(random() % 10'000));
        kill(process, SIGKILL);
        waitpid(process, nullptr, 0);

        ASSERT_GT(lastSaved(), saved);
        saved = lastSaved();
        LogCapture log;
        Preferences::Open();
        const int count = Preferences::GetInt("count");
        ASSERT_THAT(log.Lines(), testing::IsEmpty());
        ASSERT_GE(count, saved);
        ASSERT_EQ(Preferences::GetText("text"), std::string(20'000, static_cast<char>('a' + count % 26)));
    }
    unsetenv(kFolder);
}

}  // namespace
}  // namespace quenrel
