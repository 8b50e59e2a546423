/*
 * Answers configuration lookups from a fixed map that is filled when the object is built and never
 * changes. The number getters share that map and fall back to the caller's default for an unknown
 * key. Fetching only reports success, so values can be read before it.
 */
#pragma once

#include <map>

#include "Game/Services/Device/IRemoteConfigService.h"

namespace quenrel {

// The values are built in, and all whole numbers; there is nothing to fetch.
class RemoteConfigService : public IRemoteConfigService {
public:
    static constexpr const char* KeyStartAdThreshold = "StartAdThreshold";
    static constexpr const char* KeyCompletionAdDrawingsCountThreshold = "CompletionAdDrawingsCountThreshold";
    static constexpr const char* KeyInterstitialAdDrawingsThreshold = "InterstitialAdDrawingsThreshold";
    static constexpr const char* KeyInterstitialAdDisplayDelaySeconds = "InterstitialAdDisplayDelaySeconds";
    static constexpr const char* KeyInterstitialAdCooldownMinutes = "InterstitialAdCooldownMinutes";

    int GetInt(const std::string& key, int defaultValue) const override {
        return _values.contains(key) ? _values.at(key) : defaultValue;
    }
    float GetFloat(const std::string& key, float defaultValue) const override {
        return _values.contains(key) ? static_cast<float>(_values.at(key)) : defaultValue;
    }
    // Even a known key gives the default: "StartAdThreshold" with "x" yields "x", not "1".
    std::string GetString(const std::string&, const std::string& defaultValue) const override { return defaultValue; }
    void FetchConfigs(std::function<void()> onComplete, std::function<void(const std::string&)>) override {
        // Runs before FetchConfigs returns, so a caller must be ready for it by then. An empty
        // callback is skipped, and the error callback is never used.
        if (onComplete) onComplete();
    }

private:
    // Keys are case-sensitive. A key declared above but left out here would silently give the
    // caller's default.
    const std::map<std::string, int> _values = {
        {KeyStartAdThreshold, 1},
        {KeyCompletionAdDrawingsCountThreshold, 3},
        {KeyInterstitialAdDrawingsThreshold, 3},
        {KeyInterstitialAdDisplayDelaySeconds, 2},
        {KeyInterstitialAdCooldownMinutes, 2},
    };
};

}  // namespace quenrel
