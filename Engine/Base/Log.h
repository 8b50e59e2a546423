// The engine log: one line each, to standard error. Of complaints that repeat themselves only some are written.
#pragma once

#include <exception>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

namespace quenrel {

// The engine's own lines are of the three in the middle.
enum class LogLevel { Debug, Info, Warning, Error, Fatal };

void LogInfo(std::string_view text);
void LogWarning(std::string_view text);
void LogError(std::string_view text);
// One error line: what was being done, then the exception's own text.
void LogException(std::string_view doing, std::exception_ptr error = std::current_exception());
// The text of an exception, "unknown error" for anything that isn't a std::exception.
std::string Describe(std::exception_ptr error = std::current_exception());
// A class's name as the code has it, to say in a log line where something happened: TypeName(typeid(*this)).
std::string TypeName(std::type_index type);

// Keeps the log's lines while it lives (and keeps them off the terminal): for tests and for the robot.
class LogCapture {
public:
    struct Line {
        LogLevel level;
        std::string text;
    };

    LogCapture();
    ~LogCapture();
    LogCapture(const LogCapture&) = delete;
    LogCapture& operator=(const LogCapture&) = delete;

    std::vector<Line> Lines() const;
    // How many lines contain this text.
    int Count(std::string_view text) const;

private:
    friend struct LogAccess;
    std::vector<Line> _lines;
    LogCapture* _outer;
};

}  // namespace quenrel
