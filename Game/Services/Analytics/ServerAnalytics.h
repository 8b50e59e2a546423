// Sends events to the game's server, several at a time. While it is away the newest few hundred wait in memory. The end
// of the game waits for nothing: what hasn't gone by then is lost.
#pragma once

#include <deque>

#include "Engine/Services/AnalyticsSink.h"

namespace quenrel {

class IGameServer;

class ServerAnalytics : public IAnalyticsSink {
public:
    static constexpr size_t kLargestBatch = 50, kMostWaiting = 500;
    static constexpr float kGatherSeconds = 2, kLongestPause = 120;

    explicit ServerAnalytics(IGameServer* server) : _server(server) {}

    Task<std::string> CheckDependencies() override { return FromResult(std::string(kAvailable)); }
    void Log(const std::string& name, std::vector<AnalyticsParam> params) override;
    // Our server keeps nothing for adverts, whatever is granted, and takes no crash reports.
    void SetConsent(const AnalyticsConsent& consent) override { _mayStore = consent.analyticsStorage; }
    void ReportUncaughtAsFatal() override {}

private:
    Task<> SendAll();
    Task<bool> IsDoneWith(std::string body);

    IGameServer* _server;
    std::deque<std::string> _waiting;  // as JSON, the oldest first
    bool _isSending = false;
    bool _mayStore = true;
};

}  // namespace quenrel
