#include "Server/Events/Events.h"

#include <fmt/format.h>

#include "Engine/Base/Time.h"
#include "Engine/Data/Json.h"
#include "Server/Storage/PrivateFiles.h"

namespace quenrel::server {

void RecordEvents(const Path& folder, const Player& sender, const Payload& batch, UnixSeconds now) {
    std::string lines;
    for (const Payload& event : batch.Objects("events")) {
        lines += fmt::format(R"({{"uid":"{}","name":{},"params":{},"time":{}}})", sender.uid,
                             ToJson(event.Text("name")), event.Object("params").Json(), event.Number("time"));
        lines += '\n';
    }
    const Date today = Date::From(kUnixEpochTicks + now * kTicksPerSecond);
    AppendLines(folder / fmt::format("{}-{:02}-{:02}.jsonl", today.year, today.month, today.day), lines);
}

}  // namespace quenrel::server
