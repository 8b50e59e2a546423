/*
 * Writes log lines to standard error, or into the innermost LogCapture while one lives. The level
 * functions all go through LogAccess::Write, which holds one mutex for the capture pointer, the
 * captured lines and the memory of recent complaints. Further helpers turn exceptions and types
 * into readable text for such lines.
 */
#include "Engine/Base/Log.h"

#include <cxxabi.h>

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <memory>
#include <mutex>

namespace quenrel {

namespace {

std::mutex gMutex;
LogCapture* gCapture = nullptr;

// What goes wrong in every frame would bury everything else: the same complaint is written once in ten seconds.
bool IsNews(LogLevel level, std::string_view text) {
    // Info and Debug lines are never held back.
    if (level < LogLevel::Warning) return true;
    using Clock = std::chrono::steady_clock;
    constexpr std::chrono::seconds kPause{10};
    constexpr size_t kMostRemembered = 1000;
    static std::map<std::string, Clock::time_point, std::less<>> written;
    const auto now = Clock::now();
    const auto last = written.find(text);
    // A line held back doesn't renew the time, so a steady complaint shows up again every ten
    // seconds.
    if (last != written.end() && now - last->second < kPause) return false;
    // Keeps texts that differ each time, say by a number, from filling memory; the price is that a
    // recent complaint may be written again early.
    if (written.size() >= kMostRemembered) written.clear();
    written.insert_or_assign(std::string(text), now);
    return true;
}

}  // namespace

struct LogAccess {
    static void Write(LogLevel level, std::string_view text) {
        const std::lock_guard lock(gMutex);
        // A capture gets each line, repeats included, so that tests can count them.
        if (gCapture) {
            gCapture->_lines.push_back({level, std::string(text)});
            return;
        }
        if (!IsNews(level, text)) return;
        const char* prefix = level == LogLevel::Error ? "error: " : level == LogLevel::Warning ? "warning: " : "";
        // A string_view need not end in a zero, hence the explicit length.
        std::fprintf(stderr, "%s%.*s\n", prefix, static_cast<int>(text.size()), text.data());
    }
};

void LogInfo(std::string_view text) { LogAccess::Write(LogLevel::Info, text); }
void LogWarning(std::string_view text) { LogAccess::Write(LogLevel::Warning, text); }
void LogError(std::string_view text) { LogAccess::Write(LogLevel::Error, text); }

// Rethrowing is the standard way to get at the type inside an exception_ptr.
std::string Describe(std::exception_ptr error) {
    try {
        if (error) std::rethrow_exception(error);
        return "no error";
    } catch (const std::exception& e) {
        return e.what();
    } catch (...) {
        return "unknown error";
    }
}

void LogException(std::string_view doing, std::exception_ptr error) {
    LogError(std::string(doing) + ": " + Describe(error));
}

// The demangled name comes from malloc, so free releases it. If demangling fails, the raw name is
// used.
std::string TypeName(std::type_index type) {
    int status = 0;
    const std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status),
                                                           &std::free);
    const std::string text = status == 0 ? name.get() : type.name();
    const std::string_view prefix = "quenrel::";
    return text.starts_with(prefix) ? text.substr(prefix.size()) : text;
}

LogCapture::LogCapture() {
    const std::lock_guard lock(gMutex);
    // Captures nest: each remembers the one before it and puts it back, so they must end in
    // reverse order.
    _outer = gCapture;
    gCapture = this;
}

LogCapture::~LogCapture() {
    const std::lock_guard lock(gMutex);
    gCapture = _outer;
}

std::vector<LogCapture::Line> LogCapture::Lines() const {
    const std::lock_guard lock(gMutex);
    return _lines;
}

int LogCapture::Count(std::string_view text) const {
    const std::lock_guard lock(gMutex);
    int count = 0;
    for (const Line& line : _lines) count += line.text.find(text) != std::string::npos;
    return count;
}

}  // namespace quenrel
