// Another program, which lives no longer than this object and no longer than we do, however we end.
// Its standard input and output lead to us; its errors go where ours go. Main thread only.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Data/Files.h"

namespace quenrel {

// Lines of text over a connected socket, which it owns.
class TextPipe {
public:
    explicit TextPipe(int socket) : _socket(socket) {}
    ~TextPipe();
    TextPipe(const TextPipe&) = delete;

    void WriteLine(std::string line);                             // lost when the other side has gone
    std::optional<std::string> ReadLine() { return Read(true); }  // none once the other side has gone
    std::optional<std::string> TryReadLine() { return Read(false); }
    bool HasEnded() const { return _hasEnded; }  // as far as reading has shown

private:
    std::optional<std::string> Read(bool waits);

    int _socket;
    std::string _unread;
    bool _hasEnded = false;
};

class ChildProcess {
public:
    // Throws IoError. A program that is there but can't run ends at once.
    ChildProcess(const Path& program, const std::vector<std::string>& arguments);
    ~ChildProcess();  // kills it, and doesn't wait

    TextPipe& Pipe() { return *_pipe; }
    void Kill();
    int Wait();  // its exit code, or 128 and the signal that ended it

    static Path OwnProgram();

private:
    int _id = 0;
    std::optional<TextPipe> _pipe;
    std::optional<int> _exitCode;
};

}  // namespace quenrel
