/*
 * Declares the friends service: one object that holds the signed-in player's lists, their friend
 * code and the data stored on the device. The getters answer from memory, while the methods
 * returning a Task talk to the server or the storage and update that memory. Of the shared state,
 * _server and _local are the sources; the lists and the blocked set are derived from them and
 * replaced together. _myUid says which account they belong to, and HasNewAccount tells when it has
 * fallen behind the authentication service.
 */
#pragma once

#include "Game/Social/Cloud/IAuthService.h"
#include "Game/Social/Friends/IFriendCodeService.h"
#include "Game/Social/Friends/IFriendsBackend.h"
#include "Game/Social/Friends/IFriendsService.h"
#include "Game/Social/Friends/IFriendsStorage.h"

namespace quenrel {

class FriendsService : public IFriendsService, public Object {
public:
    // The four services are only borrowed: they are never deleted here and must outlive this
    // object and its running tasks.
    FriendsService(IAuthService* auth, IFriendCodeService* code, IFriendsBackend* backend, IFriendsStorage* storage)
        : _auth(auth), _code(code), _backend(backend), _storage(storage) {}

    bool IsInitialized() const override { return _isInitialized; }
    // Empty until this service knows of a sign-in; afterwards the current uid of the
    // authentication service, which may already differ from _myUid.
    std::string MyUid() const override { return _myUid.empty() ? "" : _auth->UserId(); }
    // Hides the old account's code even before FollowAccount has cleared it.
    std::string MyFriendCode() const override { return HasNewAccount() ? "" : _myFriendCode; }
    // This and the other lists are returned by reference and refilled in place by a refresh or a
    // local change, so don't hold on to elements or iterators across an await.
    const std::vector<FriendVM>& Friends() const override { return _friends; }
    const std::vector<RequestVM>& IncomingRequests() const override { return _incoming; }
    const std::vector<RequestVM>& OutgoingRequests() const override { return _outgoing; }
    const std::vector<BlockedVM>& BlockedUsers() const override { return _blockedUsers; }
    const std::set<std::string>& BlockedUids() const override { return _blocked; }
    bool IsBlocked(const std::string& uid) const override { return _blocked.contains(uid); }

    Task<> InitializeAsync(CancelToken ct) override;
    Task<> RefreshAsync(CancelToken ct) override;
    Task<> UpdateMyPublicProfileAsync(std::string displayName, CancelToken ct) override;
    Task<> TouchPresenceAsync(CancelToken ct) override;
    Task<> SetCustomDisplayNameAsync(std::string displayName, CancelToken ct) override;
    Task<std::string> GetOrCreateMyFriendCodeAsync(CancelToken ct) override;

    Task<FriendsOpResult> AddFriendByCodeAsync(std::string friendCode, CancelToken ct) override;
    Task<FriendsOpResult> CancelOutgoingAsync(std::string toUid, CancelToken ct) override;
    Task<FriendsOpResult> AcceptIncomingAsync(std::string fromUid, CancelToken ct) override;
    Task<FriendsOpResult> DeclineIncomingAsync(std::string fromUid, CancelToken ct) override;
    Task<FriendsOpResult> RemoveFriendAsync(std::string friendUid, CancelToken ct) override;
    Task<FriendsOpResult> BlockAsync(std::string uid, CancelToken ct) override;
    Task<FriendsOpResult> UnblockAsync(std::string uid, CancelToken ct) override;
    Task<> SetAliasAsync(std::string friendUid, std::string alias, CancelToken ct) override;
    Task<> SetFavoriteAsync(std::string friendUid, bool isFavorite, CancelToken ct) override;

    // The room's name comes before the drawing's id; both are strings, so the compiler won't
    // notice if they are swapped.
    Task<FriendsOpResult> SendGameInviteAsync(std::string friendUid, std::string inviteCode, std::string password,
                                              std::string roomName, std::string drawingId, CancelToken ct) override;
    Task<std::vector<GameInviteVM>> FetchPendingGameInvitesAsync(CancelToken ct) override;
    Task<FriendsOpResult> RespondGameInviteAsync(std::string inviteId, GameInviteResponse response,
                                                 CancelToken ct) override;

private:
    using LocalChange = std::function<void()>;

    // May leave _myUid empty, which callers have to check where it matters.
    Task<> EnsureMyUid(CancelToken ct);
    // A server that has lost its data gives a new account, in the middle of whichever call comes next.
    bool HasNewAccount() const { return MyUid() != _myUid; }
    void FollowAccount();  // forgets all that was the old one's
    Task<> EnsureLocalLoaded(CancelToken ct);
    // _local must be loaded, so call it only from a change run by PersistLocal.
    LocalFriendMeta& EnsureLocalMeta(const std::string& uid);
    Task<> PersistLocal(LocalChange change, CancelToken ct);
    // Waits for a change on the server; after a success the device's data and the lists follow it.
    Task<FriendsOpResult> Follow(IFriendsBackend::Result call, CancelToken ct, LocalChange change = {});
    void RebuildCaches();  // and tells of it

    IAuthService* _auth;
    IFriendCodeService* _code;
    IFriendsBackend* _backend;
    IFriendsStorage* _storage;

    bool _isInitialized = false;
    std::string _myUid;  // whose code and lists these are
    std::string _myFriendCode;
    // Empty until the file has been read, which differs from a file that holds nothing; saving
    // before that could wipe stored data.
    std::optional<LocalFriendsData> _local;
    FriendsBackendSnapshot _server;
    // Number of the latest refresh begun, and of the one whose answer is in _server; an answer is
    // taken only if its number is higher than the latter.
    int64_t _refreshesBegun = 0, _refreshShown = 0;  // answers may overtake each other

    std::vector<FriendVM> _friends;
    std::vector<RequestVM> _incoming, _outgoing;
    std::vector<BlockedVM> _blockedUsers;
    std::set<std::string> _blocked;
};

}  // namespace quenrel
