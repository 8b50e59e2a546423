/*
 * Read access to configuration values by key, where the caller brings the default for a key that
 * yields nothing. Reading is const and separate from fetching, which reports through callbacks.
 */
#pragma once

#include <functional>
#include <string>

namespace quenrel {

class IRemoteConfigService {
public:
    virtual ~IRemoteConfigService() = default;
    virtual int GetInt(const std::string& key, int defaultValue) const = 0;
    virtual float GetFloat(const std::string& key, float defaultValue) const = 0;
    virtual std::string GetString(const std::string& key, const std::string& defaultValue) const = 0;
    virtual void FetchConfigs(std::function<void()> onComplete, std::function<void(const std::string&)> onError) = 0;
};

}  // namespace quenrel
