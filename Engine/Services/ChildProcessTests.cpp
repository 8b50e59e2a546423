/*
 * Runs real shells to check the exchange of lines, the exit code, and that a child dies with its
 * parent.
 */
#include "Engine/Services/ChildProcess.h"

#include <gtest/gtest.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>

namespace quenrel {
namespace {

TEST(ChildProcessTest, HearsAndSpeaksInLines) {
    ChildProcess child("/bin/sh", {"-c", "read word; echo $word $0; exit 3", "again"});
    EXPECT_EQ(child.Pipe().TryReadLine(), std::nullopt);
    EXPECT_FALSE(child.Pipe().HasEnded());
    child.Pipe().WriteLine("hello");
    EXPECT_EQ(child.Pipe().ReadLine(), "hello again");
    EXPECT_EQ(child.Pipe().ReadLine(), std::nullopt);
    EXPECT_TRUE(child.Pipe().HasEnded());
    EXPECT_EQ(child.Wait(), 3);
    child.Pipe().WriteLine("nobody hears this, and no signal ends us");

    EXPECT_THROW(ChildProcess("/nowhere", {}), IoError);
}

TEST(ChildProcessTest, EndsWithAParentThatIsKilled) {
    int ends[2];
    ASSERT_EQ(socketpair(AF_UNIX, SOCK_STREAM, 0, ends), 0);
    const pid_t parent = fork();
    if (parent == 0) {
        dup2(ends[1], STDERR_FILENO);
        // The shell ignores gentler signals, and sleep closes its error output so that it can't
        // hold the socket open after the shell has died.
        const ChildProcess child("/bin/sh", {"-c", "trap '' TERM HUP; echo here >&2; sleep 5 2>&-; echo still >&2"});
        pause();
    }
    close(ends[1]);
    TextPipe said(ends[0]);
    EXPECT_EQ(said.ReadLine(), "here");
    kill(parent, SIGKILL);
    waitpid(parent, nullptr, 0);
    // A shell that had survived would say "still" here after its sleep, instead of the end of the
    // pipe.
    EXPECT_EQ(said.ReadLine(), std::nullopt);
}

}  // namespace
}  // namespace quenrel
