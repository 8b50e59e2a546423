#include "Server/Events/Events.h"

#include <fmt/format.h>

#include "Engine/Base/Time.h"
#include "Engine/Data/Json.h"
#include "Server/Storage/PrivateFiles.h"

namespace quenrel::server {

namespace {

constexpr size_t kLongestReport = 1024;
constexpr uint64_t kBetweenChecks = 1 << 20;  // bytes

}  // namespace

void Events::Record(const Payload& batch, const Player& sender, const std::string& address, Limits& limits,
                    UnixMillis now) {
    std::string reports, others;
    for (const Payload& event : batch.Objects("events")) {
        const std::string& name = event.Text("name");
        const std::string line = fmt::format(R"({{"uid":"{}","name":{},"params":{},"time":{}}})", sender.uid,
                                             ToJson(name), event.Object("params").Json(), event.Number("time"));
        // Whoever floods the server with reports only adds to the other events.
        const bool isReport =
            name == "drawing_report" && line.size() <= kLongestReport && limits.reports.Admit(address, now);
        (isReport ? reports : others) += line + '\n';
    }
    Append(_reports, reports, now / kSecond);
    Append(_others, others, now / kSecond);
}

void Events::Append(Days& days, const std::string& lines, UnixSeconds now) {
    if (lines.empty()) return;
    const Date today = Date::From(kUnixEpochTicks + now * kTicksPerSecond);
    AppendLines(_folder / fmt::format("{}{}-{:02}-{:02}.jsonl", days.start, today.year, today.month, today.day), lines);
    days.unchecked += lines.size();
    if (days.unchecked < kBetweenChecks) return;
    days.unchecked = 0;
    DropOldest(days);
}

void Events::DropOldest(const Days& days) const {
    std::map<std::string, uint64_t> sizes;  // by date
    uint64_t all = 0;
    std::error_code gone;  // the operator may be clearing up
    for (const auto& entry : std::filesystem::directory_iterator(_folder, gone)) {
        const std::string name = entry.path().filename();
        const uint64_t size = entry.file_size(gone);
        const bool isOne = name.starts_with(days.start) && std::isdigit(name[days.start.size()]);
        if (!gone && isOne) all += sizes[name] = size;
    }
    for (auto day = sizes.begin(); all > days.most; all -= day->second, ++day) Files::Delete(_folder / day->first);
}

}  // namespace quenrel::server
