// For tests: adverts, consent, analytics and a store that do only what the test says, when it says so.
#pragma once

#include "Engine/Services/AdMediation.h"
#include "Engine/Services/AnalyticsSink.h"
#include "Engine/Services/StoreReview.h"

namespace quenrel {

// The test raises the events.
struct ScriptedAdverts : IAdMediation {
    bool isLoaded = true, isBroken = false;
    int starts = 0, shows = 0, dismissals = 0;

    void Initialize(const std::string&) override { Count(starts); }
    bool IsLoaded() const override { return isLoaded; }
    void Show() override { Count(shows); }
    void Dismiss() override { Count(dismissals); }

private:
    // The check comes first, so a call that throws isn't counted: a broken Show() leaves `shows`
    // as it was.
    void Count(int& calls) const {
        if (isBroken) throw std::runtime_error("out of order");
        ++calls;
    }
};

struct ScriptedConsent : IConsentPlatform {
    Status status = Status::Unknown;

    // Does nothing by itself; the answer comes when the test calls Report().
    void RequestUpdate() override {}
    Status GetStatus() const override { return status; }
    // The status changes before the event is raised, so a handler that asks GetStatus() gets the
    // new one.
    void Report(Status now) {
        status = now;
        Updated.Raise();
    }
};

struct ScriptedAnalytics : IAnalyticsSink {
    // Read when CheckDependencies() is called, so a test that wants another answer sets it before
    // that.
    std::string status = kAvailable;
    std::vector<std::pair<std::string, std::vector<AnalyticsParam>>> events;
    std::vector<AnalyticsConsent> consents;
    bool uncaughtIsFatal = false;

    Task<std::string> CheckDependencies() override { return FromResult(status); }
    void Log(const std::string& name, std::vector<AnalyticsParam> params) override {
        events.emplace_back(name, std::move(params));
    }
    void SetConsent(const AnalyticsConsent& consent) override { consents.push_back(consent); }
    void ReportUncaughtAsFatal() override { uncaughtIsFatal = true; }
};

struct ScriptedStoreReview : IStoreReview {
    CompletionSource<std::string> request;  // the latest
    int launches = 0;

    bool IsAvailable() const override { return true; }
    // Each call replaces the source. The test must therefore complete `request` after the call,
    // not before; a task from an earlier call no longer belongs to it.
    Task<std::string> RequestFlow() override { return (request = {}).GetTask(); }
    // Counted and finished at once, whatever the string says.
    Task<> LaunchFlow(const std::string&) override {
        ++launches;
        return CompletedTask();
    }
};

}  // namespace quenrel
