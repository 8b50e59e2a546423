// Stand-ins for what is not built yet: they answer as if there were nothing, at once and without a word.
#pragma once

#include "Game/Social/Friends/IFriendCodeService.h"
#include "Game/Social/Friends/IFriendsBackend.h"
#include "Game/Social/Friends/IFriendsService.h"
#include "Game/Social/Friends/IFriendsStorage.h"
#include "Game/Social/Friends/IGameInviteService.h"
#include "Game/Social/Inbox/IGameInviteInboxController.h"
#include "Game/Social/Inbox/IPushTokenService.h"

namespace quenrel {

class AbsentFriendCodeService : public IFriendCodeService {
public:
    Task<std::string> GetMyCodeAsync(CancelToken) override { return FromResult(std::string()); }
    Task<FriendCodeResolveResult> ResolveAsync(std::string, CancelToken) override {
        return FromResult(FriendCodeResolveResult{false, {}, {}, FriendCodeResolveError::NetworkError});
    }
};

class AbsentFriendsBackend : public IFriendsBackend {
public:
    Task<FriendsBackendSnapshot> FetchSnapshotAsync(std::string, CancelToken) override {
        return FromResult(FriendsBackendSnapshot());
    }
    Task<> UpdateMyPublicProfileAsync(std::string, std::string, CancelToken) override { return CompletedTask(); }
    Task<> TouchPresenceAsync(std::string, CancelToken) override { return CompletedTask(); }
    Task<> SetCustomDisplayNameAsync(std::string, std::string, CancelToken) override { return CompletedTask(); }
    Result SendFriendRequestAsync(std::string, std::string, CancelToken) override { return Unreachable(); }
    Result CancelOutgoingRequestAsync(std::string, std::string, CancelToken) override { return Unreachable(); }
    Result AcceptIncomingRequestAsync(std::string, std::string, CancelToken) override { return Unreachable(); }
    Result DeclineIncomingRequestAsync(std::string, std::string, CancelToken) override { return Unreachable(); }
    Result RemoveFriendAsync(std::string, std::string, CancelToken) override { return Unreachable(); }
    Result BlockAsync(std::string, std::string, CancelToken) override { return Unreachable(); }
    Result UnblockAsync(std::string, std::string, CancelToken) override { return Unreachable(); }
    Result SendGameInviteAsync(std::string, std::string, std::string, std::string, std::string, std::string,
                               CancelToken) override {
        return Unreachable();
    }
    Result RespondGameInviteAsync(std::string, std::string, GameInviteResponse, CancelToken) override {
        return Unreachable();
    }
    Task<std::vector<GameInviteVM>> FetchPendingGameInvitesAsync(std::string, CancelToken) override {
        return FromResult(std::vector<GameInviteVM>());
    }

private:
    static Result Unreachable() {
        return FromResult(FriendsBackendOpResult::Fail(FriendsBackendError::NetworkError, {}));
    }
};

class AbsentFriendsStorage : public IFriendsStorage {
public:
    Task<LocalFriendsData> LoadAsync(CancelToken) override { return FromResult(LocalFriendsData()); }
    Task<> SaveAsync(LocalFriendsData, CancelToken) override { return CompletedTask(); }
};

class AbsentFriendsService : public IFriendsService {
public:
    bool IsInitialized() const override { return false; }
    std::string MyUid() const override { return {}; }
    std::string MyFriendCode() const override { return {}; }
    const std::vector<FriendVM>& Friends() const override { return _friends; }
    const std::vector<RequestVM>& IncomingRequests() const override { return _requests; }
    const std::vector<RequestVM>& OutgoingRequests() const override { return _requests; }
    const std::vector<BlockedVM>& BlockedUsers() const override { return _blocked; }
    bool IsBlocked(const std::string&) const override { return false; }
    Task<> InitializeAsync(CancelToken) override { return CompletedTask(); }
    Task<> RefreshAsync(CancelToken) override { return CompletedTask(); }
    Task<> UpdateMyPublicProfileAsync(std::string, CancelToken) override { return CompletedTask(); }
    Task<> TouchPresenceAsync(CancelToken) override { return CompletedTask(); }
    Task<std::string> GetOrCreateMyFriendCodeAsync(CancelToken) override { return FromResult(std::string()); }
    Task<FriendsOpResult> AddFriendByCodeAsync(std::string, CancelToken) override { return Unreachable(); }
    Task<FriendsOpResult> CancelOutgoingAsync(std::string, CancelToken) override { return Unreachable(); }
    Task<FriendsOpResult> AcceptIncomingAsync(std::string, CancelToken) override { return Unreachable(); }
    Task<FriendsOpResult> DeclineIncomingAsync(std::string, CancelToken) override { return Unreachable(); }
    Task<> SetCustomDisplayNameAsync(std::string, CancelToken) override { return CompletedTask(); }
    Task<FriendsOpResult> RemoveFriendAsync(std::string, CancelToken) override { return Unreachable(); }
    Task<> SetAliasAsync(std::string, std::string, CancelToken) override { return CompletedTask(); }
    Task<> SetFavoriteAsync(std::string, bool, CancelToken) override { return CompletedTask(); }
    Task<FriendsOpResult> BlockAsync(std::string, CancelToken) override { return Unreachable(); }
    Task<FriendsOpResult> UnblockAsync(std::string, CancelToken) override { return Unreachable(); }
    Task<FriendsOpResult> SendGameInviteAsync(std::string, std::string, std::string, std::string, std::string,
                                              CancelToken) override {
        return Unreachable();
    }
    Task<FriendsOpResult> RespondGameInviteAsync(std::string, GameInviteResponse, CancelToken) override {
        return Unreachable();
    }
    Task<std::vector<GameInviteVM>> FetchPendingGameInvitesAsync(CancelToken) override {
        return FromResult(std::vector<GameInviteVM>());
    }
    const std::set<std::string>& BlockedUids() const override { return _blockedUids; }

private:
    std::set<std::string> _blockedUids;
    static Task<FriendsOpResult> Unreachable() { return FromResult(FriendsOpResult::Fail(FriendsError::NetworkError)); }

    std::vector<FriendVM> _friends;
    std::vector<RequestVM> _requests;
    std::vector<BlockedVM> _blocked;
};

class AbsentGameInviteService : public IGameInviteService {
public:
    bool IsInitialized() const override { return false; }
    std::string MyUid() const override { return {}; }
    Task<> InitializeAsync(CancelToken) override { return CompletedTask(); }
    Task<GameInviteOpResult> SendGameInviteAsync(std::string, std::string, std::string, std::string, std::string,
                                                 CancelToken) override {
        return Unreachable();
    }
    Task<std::vector<GameInviteVM>> FetchPendingGameInvitesAsync(CancelToken) override {
        return FromResult(std::vector<GameInviteVM>());
    }
    Task<GameInviteOpResult> RespondGameInviteAsync(std::string, bool, CancelToken) override { return Unreachable(); }

private:
    static Task<GameInviteOpResult> Unreachable() {
        return FromResult(GameInviteOpResult::Fail(GameInviteError::NetworkError, {}));
    }
};

class AbsentGameInviteInboxController : public IGameInviteInboxController {
public:
    void Start() override {}
    void Stop() override {}
    void SetPollingAllowed(bool) override {}
    void BoostPolling() override {}
};

class AbsentPushTokenService : public IPushTokenService {
public:
    bool IsInitialized() const override { return false; }
    Task<> InitializeAsync(bool, CancelToken) override { return CompletedTask(); }
    Task<> RegisterCurrentTokenAsync(bool, CancelToken) override { return CompletedTask(); }
    Task<> UnregisterCurrentTokenAsync(CancelToken) override { return CompletedTask(); }
};

}  // namespace quenrel
