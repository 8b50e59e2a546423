/*
 * Starts another program with one end of a socket pair as its standard input and output, and
 * exchanges lines with it through the other end. The constructor prepares everything before the
 * fork, and Become then turns the copy into the program. Wait collects the exit code once and
 * keeps it; the destructor kills a child not yet waited for.
 */
#include "Engine/Services/ChildProcess.h"

#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <system_error>
#include <thread>

namespace quenrel {

namespace {

// Between fork and exec: nothing here may allocate or lock.
[[noreturn]] void Become(char* const* command, int socket, pid_t parent) {
    // The kernel now kills us when the parent ends, but not if it ended before this call;
    // comparing getppid() with the parent's id catches that.
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    if (getppid() == parent && dup2(socket, STDIN_FILENO) >= 0 && dup2(socket, STDOUT_FILENO) >= 0) {
        close_range(STDERR_FILENO + 1, ~0U, 0);
        execv(command[0], command);
    }
    _exit(127);
}

int WaitFor(pid_t id) {
    int status = 0;
    while (waitpid(id, &status, 0) < 0 && errno == EINTR) {
    }
    // A child ended by SIGKILL, which is 9, gives 137.
    return WIFSIGNALED(status) ? 128 + WTERMSIG(status) : WEXITSTATUS(status);
}

}  // namespace

TextPipe::~TextPipe() { close(_socket); }

void TextPipe::WriteLine(std::string line) {
    line += '\n';
    for (std::string_view rest = line; !rest.empty();) {
        const ssize_t count = send(_socket, rest.data(), rest.size(), MSG_NOSIGNAL);
        if (count < 0 && errno != EINTR) return;
        if (count > 0) rest.remove_prefix(static_cast<size_t>(count));
    }
}

std::optional<std::string> TextPipe::Read(bool waits) {
    size_t end = _unread.find('\n');
    while (end == std::string::npos) {
        char piece[16 << 10];
        const ssize_t count = recv(_socket, piece, sizeof piece, waits ? 0 : MSG_DONTWAIT);
        if (count < 0 && errno == EINTR) continue;
        if (count <= 0) {
            // EAGAIN only means that nothing has come yet, so the pipe stays open.
            _hasEnded = count == 0 || errno != EAGAIN;
            return std::nullopt;
        }
        const size_t searched = _unread.size();
        // The older text has no line break, so only the new piece is searched.
        end = _unread.append(piece, static_cast<size_t>(count)).find('\n', searched);
    }
    std::string line = _unread.substr(0, end);
    _unread.erase(0, end + 1);
    return line;
}

ChildProcess::ChildProcess(const Path& program, const std::vector<std::string>& arguments) {
    const auto failure = [&] {
        return IoError("Can't start " + program.string() + ": " + std::generic_category().message(errno));
    };
    std::vector<char*> command = {const_cast<char*>(program.c_str())};
    for (const std::string& argument : arguments) command.push_back(const_cast<char*>(argument.c_str()));
    command.push_back(nullptr);

    int ends[2];
    if (access(program.c_str(), X_OK) != 0 || socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends) != 0) {
        throw failure();
    }
    _pipe.emplace(ends[0]);
    // Closes our copy of the child's end on leaving; while it was open, reading would never show
    // that the child has gone.
    const TextPipe theirs(ends[1]);
    const pid_t parent = getpid();
    _id = fork();
    if (_id == 0) Become(command.data(), ends[1], parent);
    if (_id < 0) throw failure();
}

ChildProcess::~ChildProcess() {
    if (_exitCode) return;
    Kill();
    // Somebody has to collect the dead child, or it stays a zombie; the thread does so without
    // holding us up.
    std::thread(WaitFor, _id).detach();
}

void ChildProcess::Kill() {
    // Once it has been waited for, its id may belong to another process.
    if (!_exitCode) kill(_id, SIGKILL);
}

int ChildProcess::Wait() {
    if (!_exitCode) _exitCode = WaitFor(_id);
    return *_exitCode;
}

Path ChildProcess::OwnProgram() { return std::filesystem::read_symlink("/proc/self/exe"); }

}  // namespace quenrel
