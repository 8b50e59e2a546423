#pragma once

#include "Game/Avatar/Layers/AvatarConfig.h"

namespace quenrel {

class IAuthService;

// The player's avatar between two starts, and whether the server has it too.
class IAvatarLocalStorage {
public:
    virtual ~IAvatarLocalStorage() = default;
    virtual std::optional<AvatarConfig> Load() = 0;  // none for one that is empty or can't be read
    virtual void Save(const AvatarConfig& config) = 0;
    virtual void Delete() = 0;
    virtual bool IsUploadedToServer() const = 0;
    virtual void SetUploadedToServer(bool uploaded) = 0;
};

class PrefsAvatarLocalStorage : public IAvatarLocalStorage {
public:
    // "Uploaded" counts for the account that is signed in: on another server the player has another.
    explicit PrefsAvatarLocalStorage(IAuthService* auth) : _auth(auth) {}

    std::optional<AvatarConfig> Load() override;
    void Save(const AvatarConfig& config) override;
    void Delete() override;
    bool IsUploadedToServer() const override;
    void SetUploadedToServer(bool uploaded) override;

private:
    IAuthService* _auth;
};

}  // namespace quenrel
