// A PostgreSQL of the tests' own: in a temporary folder, on a Unix socket, and gone with the program.
// It takes seconds to make, so the suites that use it begin with "PostgresTogether" and share one.
#pragma once

#include <grp.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <thread>

#include "Engine/Data/Files.h"
#include "Server/Storage/Database.h"

namespace quenrel::server {

// For what other processes do in their own time. False after a minute.
inline bool Eventually(const std::function<bool()>& holds) {
    for (int i = 0; i < 6000; ++i) {
        if (holds()) return true;
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    return false;
}

class TestPostgres {
public:
    // Running, and without any table.
    static TestPostgres& Emptied() {
        static TestPostgres cluster;
        cluster.Start();
        const auto database = OpenPostgres(cluster.Url());
        for (const Sql empties : {Sql("DROP SCHEMA public CASCADE"), Sql("CREATE SCHEMA public")})
            database->Run(empties);
        return cluster;
    }

    std::string Url() const { return "postgresql:///postgres?user=quenrel&port=5432&host=" + _folder; }

    void Start() {
        if (_process) return;
        _process = Spawn("postgres", {"-F", "-k", _folder, "-p5432", "--listen_addresses=", "--shared_buffers=16MB",
                                      "--dynamic_shared_memory_type=mmap"});
        const auto answers = [&] {
            try {
                return OpenPostgres(Url()) != nullptr;
            } catch (const DatabaseError&) {
                return false;
            }
        };
        if (!Eventually(answers)) Fail();
    }

    void Stop() {  // as by a crash
        if (!_process) return;
        kill(_process, SIGQUIT);
        waitpid(std::exchange(_process, 0), nullptr, 0);
    }

private:
    static constexpr uid_t kNobody = 65534;  // PostgreSQL refuses to run as root

    TestPostgres() {
        if (!mkdtemp(_folder.data()) || (geteuid() == 0 && chown(_folder.c_str(), kNobody, kNobody) != 0)) Fail();
        int status = 0;
        waitpid(Spawn("initdb", {"--username=quenrel", "--auth=trust", "--encoding=UTF8", "--no-locale", "--no-sync"}),
                &status, 0);
        if (status != 0) Fail();
    }

    ~TestPostgres() {
        Stop();
        std::filesystem::remove_all(_folder);
    }

    [[noreturn]] void Fail() const {
        throw std::runtime_error("PostgreSQL doesn't start: " + Files::TryRead(_folder + "/log").value_or(""));
    }

    pid_t Spawn(const std::string& program, std::vector<std::string> arguments) const {
        const char* start = "exec \"$(pg_config --bindir)/$0\" \"$@\"";
        arguments.insert(arguments.begin(), {"/bin/sh", "-c", start, program, "-D", "cluster"});
        std::vector<char*> pointers;
        for (std::string& argument : arguments) pointers.push_back(argument.data());
        pointers.push_back(nullptr);
        const pid_t parent = getpid();
        std::fflush(nullptr);
        const pid_t child = fork();
        if (child < 0) Fail();
        if (child > 0) return child;

        if (geteuid() == 0 && (setgroups(0, nullptr) || setgid(kNobody) || setuid(kNobody))) _exit(1);
        prctl(PR_SET_PDEATHSIG, SIGQUIT);  // only now: a change of user clears it
        if (getppid() == parent && chdir(_folder.c_str()) == 0 && freopen("log", "a", stdout) && dup2(1, 2) == 2) {
            execv(pointers[0], pointers.data());
        }
        _exit(1);
    }

    std::string _folder = "/tmp/quenrel-postgres-XXXXXX";  // a test's sandbox is too short-lived, and closed to nobody
    pid_t _process = 0;
};

}  // namespace quenrel::server
