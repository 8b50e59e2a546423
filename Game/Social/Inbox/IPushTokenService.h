#pragma once

#include "Engine/Async/Cancel.h"

namespace quenrel {

class IPushTokenService {
public:
    virtual ~IPushTokenService() = default;
    virtual bool IsInitialized() const = 0;
    virtual Task<> InitializeAsync(bool requestPermission, CancelToken ct) = 0;
    virtual Task<> RegisterCurrentTokenAsync(bool force, CancelToken ct) = 0;
    virtual Task<> UnregisterCurrentTokenAsync(CancelToken ct) = 0;
};

}  // namespace quenrel
