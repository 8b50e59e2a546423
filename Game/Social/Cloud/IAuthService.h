#pragma once

#include <string>

#include "Engine/Async/Cancel.h"

namespace quenrel {

// Signs the player in without a name or password.
class IAuthService {
public:
    virtual ~IAuthService() = default;
    virtual bool IsSignedIn() const = 0;
    virtual std::string UserId() const = 0;  // empty when not signed in
    virtual Task<std::string> EnsureSignedInAsync(CancelToken ct) = 0;
};

class IRealtimePlayerIdentityService {
public:
    virtual ~IRealtimePlayerIdentityService() = default;
    virtual std::string PlayerId() = 0;
    virtual Task<> InitializeAsync(CancelToken ct) = 0;
};

}  // namespace quenrel
