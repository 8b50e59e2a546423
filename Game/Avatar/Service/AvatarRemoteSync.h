// The server keeps a copy of the avatar, for the player's friends to see.
#pragma once

#include "Engine/Async/Cancel.h"
#include "Game/Avatar/Layers/AvatarConfig.h"

namespace quenrel {

class IAuthService;
class IFirebaseCallable;

class IAvatarRemoteSyncService {
public:
    virtual ~IAvatarRemoteSyncService() = default;
    // True when the server took it. Every failure is false, and only a cancellation is passed on.
    virtual Task<bool> TryUploadAvatarAsync(AvatarConfig config, CancelToken ct) = 0;
};

class CloudAvatarRemoteSyncService : public IAvatarRemoteSyncService {
public:
    static constexpr const char* FunctionName = "avatar_saveCurrent";

    CloudAvatarRemoteSyncService(IAuthService* auth, IFirebaseCallable* callable) : _auth(auth), _callable(callable) {}
    Task<bool> TryUploadAvatarAsync(AvatarConfig config, CancelToken ct) override;
    static std::string BuildAvatarJson(const AvatarConfig& config);

private:
    IAuthService* _auth;
    IFirebaseCallable* _callable;
};

// For a game without a server.
class NullAvatarRemoteSyncService : public IAvatarRemoteSyncService {
public:
    Task<bool> TryUploadAvatarAsync(AvatarConfig, CancelToken ct) override {
        ct.ThrowIfCancelled();
        return FromResult(false);
    }
};

}  // namespace quenrel
