// quenrel-server itself, started as an operator or the game would.
#include <gmock/gmock.h>
#include <sys/wait.h>

#include <csignal>

#include "Engine/Data/TemporaryFolder.h"
#include "Server/Shell/ClientTests.h"
#include "Server/Sockets/Listener.h"

namespace quenrel::server {
namespace {

using testing::HasSubstr;
using testing::StartsWith;

class Program {
public:
    explicit Program(const std::string& arguments) {
        const Path program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "quenrel-server";
        _output =
            popen(fmt::format("ulimit -Sn 32; echo $$; exec \"{}\" {} 2>&1", program.string(), arguments).c_str(), "r");
        _process = std::stoi(Line());
    }
    ~Program() {
        if (_output) End(SIGKILL);
    }

    std::string Line() {
        char line[1024];
        return fgets(line, sizeof line, _output) ? line : "";
    }
    int End(int signal = 0) {
        kill(_process, signal);
        const int status = pclose(std::exchange(_output, nullptr));
        return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
    }

private:
    FILE* _output;
    pid_t _process;
};

TEST(ProgramTest, SaysWhereItListensServesAndEndsInGoodOrder) {
    const TemporaryFolder folder;
    Program server("--listen 127.0.0.1:0 --region asia --region us=wss://us.example.org/v1/rooms/us --data " +
                   (folder / "new").string());
    const std::string line = server.Line();
    ASSERT_THAT(line, testing::MatchesRegex("listening on http://127.0.0.1:[0-9]+\n"));
    const auto port = static_cast<uint16_t>(std::stoi(line.substr(line.rfind(':') + 1)));

    std::vector<Client> callers;  // more than the open files that it was started with
    for (int i = 0; i < 50; ++i)
        EXPECT_THAT(callers.emplace_back(port).Ask(Get("/v1/regions")), HasSubstr("wss://us."));
    callers[0].Write(Get("/v1/push/next", "X-Device-Token: " + std::string(32, 'a') + "\r\n"));
    for (const char* elsewhere : {"/v1/rooms/eu", "/v1/rooms/us"})
        EXPECT_THAT(Client(port).Ask(Upgrade(elsewhere)), StartsWith("404"));
    Client player(port);
    EXPECT_EQ(player.Ask(Upgrade("/v1/rooms/asia?version=mp-v1")), "101 ");
    EXPECT_THAT(player.Hear(), HasSubstr(R"("region":"asia")"));

    EXPECT_EQ(server.End(SIGTERM), 0);
    EXPECT_THAT(player.Hear(), StartsWith("close 1001"));
}

TEST(ProgramTest, WhatKeepsItFromStartingIsOneLineAndExitCodeOne) {
    const Listener other("127.0.0.1", 0);
    const std::pair<std::string, std::string> cases[] = {
        {fmt::format("--listen 127.0.0.1:{}", other.Port()), "already in use"},
        {"--data /dev/null/data", "/dev/null/data"},
        {"--database 'postgresql://me:secret@/players?host=/nowhere'", "database"},
        {"--database=postgresql://me:secret@host", "--help"},
        {"--listen 7420", "HOST:PORT"},
        {"--listen 127.0.0.1:65536", "HOST:PORT"},
        {"--region a/b", "--region"},
        {"--region eu --region eu", "twice"},
        {"--data /dev/null/data --delete-player JQ-ABCDEF", "--data"},
        {"--data", "needs a value"},
    };
    for (const auto& [arguments, said] : cases) {
        Program server("--listen 127.0.0.1:0 " + arguments);
        ASSERT_THAT(server.Line(), testing::AllOf(HasSubstr(said), testing::Not(HasSubstr("secret"))));
        EXPECT_EQ(server.Line(), "") << arguments;
        EXPECT_EQ(server.End(), 1) << arguments;
    }
}

TEST(ProgramTest, WithoutAHomeItAsksWhereToKeepThePlayers) {
    unsetenv("HOME");
    Program server("--listen 127.0.0.1:0");
    ASSERT_THAT(server.Line(), HasSubstr("--data"));
    EXPECT_EQ(server.Line(), "");
    EXPECT_EQ(server.End(), 1);
}

}  // namespace
}  // namespace quenrel::server
