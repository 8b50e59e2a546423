#include "Engine/Services/SingleInstance.h"

#include <gmock/gmock.h>
#include <signal.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include "Engine/Base/Log.h"
#include "Engine/Data/TemporaryFolder.h"
#include "Engine/Testing/DiskWithoutLocks.h"

namespace quenrel {
namespace {

using testing::ElementsAre;

TEST(SingleInstanceTests, LaterStartsHandTheirLinksToTheFirst) {
    const LogCapture log;
    const TemporaryFolder folder, another;
    SingleInstance first(folder, "quenrel://its-own");
    ASSERT_TRUE(first.IsFirst());
    for (const std::string& link : {std::string("quenrel://join?pwd=a\nb"), std::string(), std::string(9000, 'x')}) {
        EXPECT_FALSE(SingleInstance(folder, link).IsFirst());
    }
    EXPECT_TRUE(SingleInstance(another, "quenrel://elsewhere").IsFirst());
    EXPECT_THAT(first.TakeLaterStarts(), ElementsAre("quenrel://join?pwd=a\nb", "", ""));
    EXPECT_TRUE(first.TakeLaterStarts().empty());
}

TEST(SingleInstanceTests, AGameThatIsEndingTakesNoLinkButKeepsTheFolder) {
    const TemporaryFolder folder;
    std::optional<SingleInstance> first(std::in_place, folder, "");
    first->StopListening();
    EXPECT_THROW(SingleInstance(folder, "", 0), std::runtime_error);
    first.reset();
    EXPECT_TRUE(SingleInstance(folder, "", 0).IsFirst());
}

TEST(SingleInstanceTests, AKilledGameLeavesNoLock) {
    const TemporaryFolder folder;
    const pid_t game = fork();
    if (game == 0) {
        const SingleInstance killed(folder, "");
        raise(SIGKILL);
    }
    waitpid(game, nullptr, 0);
    SingleInstance next(folder, "", 0);
    EXPECT_TRUE(next.IsFirst());
    EXPECT_FALSE(SingleInstance(folder, "link").IsFirst());
    EXPECT_THAT(next.TakeLaterStarts(), ElementsAre("link"));
}

TEST(SingleInstanceTests, ADiskWithoutLocksHasOneGameToo) {
    const DiskWithoutLocks disk;
    const TemporaryFolder folder;
    SingleInstance first(folder, "");
    EXPECT_TRUE(first.IsFirst());
    EXPECT_FALSE(SingleInstance(folder, "link").IsFirst());
    EXPECT_THAT(first.TakeLaterStarts(), ElementsAre("link"));
    first.StopListening();
    EXPECT_THROW(SingleInstance(folder, "", 0), std::runtime_error) << "it still saves";
}

TEST(SingleInstanceTests, TheFolderCanBeCopied) {
    const TemporaryFolder folder;
    ASSERT_EQ(mkfifo((folder / "game.pipe").c_str(), 0600), 0) << "as earlier releases did";
    const SingleInstance game(folder, "");
    for (const auto& entry : std::filesystem::directory_iterator(static_cast<const Path&>(folder))) {
        EXPECT_TRUE(entry.is_regular_file()) << entry.path();
    }
}

}  // namespace
}  // namespace quenrel
