#pragma once

#include "Game/Social/Cloud/IFirebaseCallable.h"
#include "Game/Social/Friends/IFriendsBackend.h"

namespace quenrel {

class FirebaseFriendsBackend : public IFriendsBackend, public Object {
public:
    explicit FirebaseFriendsBackend(IFirebaseCallable* callable) : _callable(callable) {}

    Task<FriendsBackendSnapshot> FetchSnapshotAsync(std::string myUid, CancelToken ct) override;
    Task<> UpdateMyPublicProfileAsync(std::string myUid, std::string displayName, CancelToken ct) override;
    Task<> TouchPresenceAsync(std::string myUid, CancelToken ct) override;
    Task<> SetCustomDisplayNameAsync(std::string myUid, std::string displayName, CancelToken ct) override;
    Task<std::vector<GameInviteBackendEntry>> FetchPendingGameInvitesAsync(std::string myUid, CancelToken ct) override;

    Result SendFriendRequestAsync(std::string myUid, std::string targetUid, CancelToken ct) override;
    Result CancelOutgoingRequestAsync(std::string myUid, std::string targetUid, CancelToken ct) override;
    Result AcceptIncomingRequestAsync(std::string myUid, std::string fromUid, CancelToken ct) override;
    Result DeclineIncomingRequestAsync(std::string myUid, std::string fromUid, CancelToken ct) override;
    Result RemoveFriendAsync(std::string myUid, std::string friendUid, CancelToken ct) override;
    Result BlockAsync(std::string myUid, std::string targetUid, CancelToken ct) override;
    Result UnblockAsync(std::string myUid, std::string targetUid, CancelToken ct) override;
    Result SendGameInviteAsync(std::string myUid, std::string friendUid, std::string inviteCode, std::string password,
                               std::string roomName, std::string drawingId, CancelToken ct) override;
    Result RespondGameInviteAsync(std::string myUid, std::string inviteId, GameInviteResponse response,
                                  CancelToken ct) override;

private:
    // The two refusals that mean something else for each function.
    struct Meaning {
        FriendsBackendError alreadyExists = FriendsBackendError::Unknown;
        FriendsBackendError notFound = FriendsBackendError::RequestNotFound;
    };

    Result CallOp(std::string function, nlohmann::json payload, Meaning meaning, CancelToken ct);

    IFirebaseCallable* _callable;
};

}  // namespace quenrel
