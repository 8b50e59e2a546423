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
    static FriendCodeResolveResult Success(std::string targetUid, std::string displayName) {
        return {true, std::move(targetUid), std::move(displayName)};
    }
    static FriendCodeResolveResult Fail(FriendCodeResolveError error) { return {false, {}, {}, error}; }
};

class IFriendCodeService {
public:
    virtual ~IFriendCodeService() = default;
    virtual Task<std::string> GetMyCodeAsync(CancelToken ct) = 0;
    // Whose code this is. Throws only when signing in fails.
    virtual Task<FriendCodeResolveResult> ResolveAsync(std::string code, CancelToken ct) = 0;
};

}  // namespace quenrel
