/*
 * Queues events as finished JSON and posts them in batches. Log starts SendAll when none is
 * running, and _isSending keeps it to a single sender until the queue is empty. A batch is tried
 * until IsDoneWith accepts the answer, so later events wait behind it.
 */
#include "Game/Services/Analytics/ServerAnalytics.h"

#include <algorithm>

#include "Engine/Base/Time.h"
#include "Engine/Data/JsonWriter.h"
#include "Game/Social/Cloud/IGameServer.h"

namespace quenrel {

namespace {

void WriteEvent(std::string& text, const std::string& name, const std::vector<AnalyticsParam>& params) {
    JsonWriter out(text, {});
    out.Begin('{');
    out.Key("name");
    out.Text(name);
    out.Key("params");
    out.Begin('{');
    for (const auto& [key, value] : params) {
        out.AnyKey(key);
        if (const auto* words = std::get_if<std::string>(&value)) out.Text(*words);
        if (const auto* whole = std::get_if<int64_t>(&value)) out.Integer(*whole);
        if (const auto* number = std::get_if<double>(&value)) out.Number(*number);
    }
    out.End('}');
    out.Key("time");
    // Taken when the event is logged, so a long wait in the queue doesn't shift it.
    out.Integer(WallClock::UnixSeconds());
    out.End('}');
}

}  // namespace

void ServerAnalytics::Log(const std::string& name, std::vector<AnalyticsParam> params) {
    if (!_mayStore) return;
    // When 500 are waiting, the oldest makes room for the new one.
    if (_waiting.size() == kMostWaiting) _waiting.pop_front();
    WriteEvent(_waiting.emplace_back(), name, params);
    if (!std::exchange(_isSending, true)) RunSafe(SendAll(), "Sending events");
}

Task<> ServerAnalytics::SendAll() {
    co_await RealSeconds{kGatherSeconds};
    while (!_waiting.empty()) {
        std::string batch;
        for (size_t i = 0; i < kLargestBatch && !_waiting.empty(); ++i, _waiting.pop_front()) {
            batch += (i > 0 ? "," : "") + _waiting.front();
        }
        for (float pause = kGatherSeconds; !co_await IsDoneWith("{\"events\":[" + batch + "]}");) {
            // The waits after failures are 4, 8, 16, 32, 64 and then 120 seconds; each new batch
            // starts over.
            pause = std::min(pause * 2, kLongestPause);
            co_await RealSeconds{pause};
        }
        // A full batch follows at once; fewer events wait for company.
        if (_waiting.size() < kLargestBatch) co_await RealSeconds{kGatherSeconds};
    }
    _isSending = false;
}

// Also when the server refuses it for good, or it would hold up all behind it.
Task<bool> ServerAnalytics::IsDoneWith(std::string body) {
    try {
        const HttpAnswer answer =
            co_await _server->SendAsPlayerAsync({.method = "POST", .url = "/v1/events", .body = std::move(body)}, {});
        // A 400 counts as done and the batch is dropped, while 401, 429 and 500 upwards are tried
        // again.
        co_return answer.status < 500 && answer.status != 401 && answer.status != 429;
    } catch (...) {
        co_return false;
    }
}

}  // namespace quenrel
