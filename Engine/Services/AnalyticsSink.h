// Where the counts of what is used go. Main thread only; no call waits for the network.
#pragma once

#include <cstdint>
#include <string>
#include <variant>
#include <vector>

#include "Engine/Async/Task.h"

namespace quenrel {

struct AnalyticsParam {
    std::string key;
    std::variant<std::string, int64_t, double> value;
    bool operator==(const AnalyticsParam&) const = default;
};

// As it is until somebody says otherwise.
struct AnalyticsConsent {
    bool analyticsStorage = true;
    bool adStorage = false, adUserData = false, adPersonalization = false;
    bool operator==(const AnalyticsConsent&) const = default;
};

class IAnalyticsSink {
public:
    static constexpr const char* kAvailable = "Available";

    virtual ~IAnalyticsSink() = default;
    virtual Task<std::string> CheckDependencies() = 0;  // kAvailable, or the name of what is wrong
    virtual void Log(const std::string& name, std::vector<AnalyticsParam> params) = 0;
    virtual void SetConsent(const AnalyticsConsent& consent) = 0;
    virtual void ReportUncaughtAsFatal() = 0;  // for a back end that collects crashes
};

}  // namespace quenrel
