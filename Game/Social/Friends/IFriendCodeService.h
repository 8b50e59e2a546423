#pragma once

#include <string>

#include "Engine/Async/Cancel.h"

namespace quenrel {

enum class FriendCodeResolveError { None, EmptyOrInvalidFormat, NotFound, RateLimited, NetworkError, Unknown };

struct FriendCodeResolveResult {
    bool IsSuccess = false;
    std::string TargetUid;
    std::string DisplayName;
    FriendCodeResolveError Error = FriendCodeResolveError::None;
};

class IFriendCodeService {
public:
    virtual ~IFriendCodeService() = default;
    virtual Task<std::string> GetMyCodeAsync(CancelToken ct) = 0;
    virtual Task<FriendCodeResolveResult> ResolveAsync(std::string code, CancelToken ct) = 0;
};

}  // namespace quenrel
