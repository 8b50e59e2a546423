/*
 * Keeps the player's friends, requests and blocked users in step with the server, and joins them
 * with what is stored on the device, such as aliases and favourites. A change goes to the server
 * first; after a success Follow saves the local part and RefreshAsync fetches a new snapshot.
 * RebuildCaches derives the visible lists from that snapshot and the local data, then raises
 * FriendsChanged. Any wait can end with another account signed in, so methods call FollowAccount,
 * or compare uids, before they go on with _myUid.
 */
#include "Game/Social/Friends/FriendsService.h"

#include "Engine/Base/Text.h"
#include "Engine/Base/Time.h"

namespace quenrel {

namespace {

using enum FriendsError;

constexpr size_t kLongestName = 32;  // in 16-bit units

// PermissionDenied is shown as Blocked and InvalidArgument as InvalidCode; an error that isn't in
// the table becomes Unknown.
FriendsOpResult MapBackend(const FriendsBackendOpResult& result) {
    using Backend = FriendsBackendError;
    static const std::map<Backend, FriendsError> errors = {{Backend::NotSignedIn, NotSignedIn},
                                                           {Backend::InvalidArgument, InvalidCode},
                                                           {Backend::CodeNotFound, CodeNotFound},
                                                           {Backend::AlreadyFriends, AlreadyFriends},
                                                           {Backend::RequestAlreadySent, RequestAlreadySent},
                                                           {Backend::RequestNotFound, RequestNotFound},
                                                           {Backend::Blocked, Blocked},
                                                           {Backend::RateLimited, RateLimited},
                                                           {Backend::PermissionDenied, Blocked},
                                                           {Backend::NetworkError, NetworkError}};
    if (result.IsSuccess) return FriendsOpResult::Ok();
    return FriendsOpResult::Fail(errors.contains(result.Error) ? errors.at(result.Error) : Unknown);
}

std::string NormalizeDisplayName(std::string_view displayName) {
    std::string name;
    size_t length = 0;
    for (const char32_t letter : ToCodePoints(Trim(displayName))) {
        // Counts as UTF-16 does: a code point above 0xFFFF takes two units. After 31 letters an
        // emoji would make 33, so it is dropped whole, whereas an "ä" makes 32 and stays.
        length += letter > 0xFFFF ? 2 : 1;
        if (length > kLongestName) break;
        AppendUtf8(name, letter);
    }
    return name;
}

// Times known on this device win over the server's, and 0 means not known. The alias and the
// favourite mark come from the device alone; name, presence and avatar come from the server alone.
FriendVM Merge(const FriendBackendEntry& entry, const LocalFriendMeta& meta) {
    return {.Uid = entry.Uid,
            .DisplayName = entry.DisplayName,
            .Alias = meta.Alias,
            .IsFavorite = meta.IsFavorite,
            .AddedAtUnix = meta.AddedAtUnix > 0 ? meta.AddedAtUnix : entry.CreatedAtUnix,
            .LastPlayedAtUnix = meta.LastPlayedAtUnix > 0 ? meta.LastPlayedAtUnix : entry.LastPlayedAtUnix,
            .LastSeenUnix = entry.LastSeenUnix,
            .IsOnline = entry.IsOnline,
            .AvatarConfig = entry.AvatarConfig};
}

}  // namespace

// --- the lists -------------------------------------------------------------------------------------------------------

Task<> FriendsService::InitializeAsync(CancelToken ct) {
    // The flag is set in RefreshAsync, so after a failure the call can simply be repeated.
    if (_isInitialized) co_return;
    co_await EnsureMyUid(ct);
    if (IsBlank(_myUid)) throw std::runtime_error("EnsureSignedInAsync returned null or empty uid.");
    // Must come before the refresh, which reports the service as initialised only if the local
    // data is there.
    co_await EnsureLocalLoaded(ct);
    co_await RefreshAsync(ct);
}

Task<> FriendsService::RefreshAsync(CancelToken ct) {
    co_await EnsureMyUid(ct);
    // Numbered when it begins, not when it is answered, so that the later question wins whichever
    // answer arrives last.
    const int64_t refresh = ++_refreshesBegun;
    const std::string uid = _myUid;
    FriendsBackendSnapshot snapshot;
    try {
        snapshot = co_await _backend->FetchSnapshotAsync(uid, ct);
    } catch (...) {
        // If the account changed during the call, the failure concerns the old one and is
        // swallowed; the next line then asks again for the new account.
        if (uid == MyUid()) throw;
    }
    if (uid != MyUid()) co_return co_await RefreshAsync(ct);
    // With refreshes 2 and 3 under way and 3 answered first, the answer to 2 is discarded, since 2
    // is not above 3.
    if (refresh > _refreshShown) {
        _refreshShown = refresh;
        _server = std::move(snapshot);
    }
    _isInitialized = _local.has_value();  // before anybody hears of the first lists
    RebuildCaches();
}

// Rebuilds every list from _server and _local without asking the server, so it also serves after a
// purely local change. The blocked set has to be filled first, because the requests and friends
// below are filtered by it.
void FriendsService::RebuildCaches() {
    _blocked.clear();
    _blockedUsers.clear();
    for (const BlockBackendEntry& entry : _server.Blocked) {
        _blocked.insert(entry.Uid);
        _blockedUsers.push_back({entry.Uid, entry.DisplayName, entry.CreatedAtUnix});
    }

    const auto requests = [this](const std::vector<RequestBackendEntry>& entries, RequestDirection direction) {
        std::vector<RequestVM> list;
        for (const RequestBackendEntry& entry : entries) {
            if (!IsBlocked(entry.Uid)) list.push_back({entry.Uid, entry.DisplayName, entry.CreatedAtUnix, direction});
        }
        return list;
    };
    _incoming = requests(_server.Incoming, RequestDirection::Incoming);
    _outgoing = requests(_server.Outgoing, RequestDirection::Outgoing);

    // The uid comes last, so that namesakes don't swap rows from one refresh to the next.
    std::multimap<std::tuple<bool, bool, std::string, std::string_view>, FriendVM> inOrder;
    for (const FriendBackendEntry& entry : _server.Friends) {
        if (IsBlocked(entry.Uid)) continue;
        const bool isKnown = _local && _local->FriendMeta.contains(entry.Uid);
        // A friend without local data gets defaults here, and nothing is added to _local just for
        // showing the list.
        const LocalFriendMeta meta = isKnown ? _local->FriendMeta.at(entry.Uid) : LocalFriendMeta();
        // False sorts before true, hence the negations: favourites first, then those online, then
        // by name regardless of case. The key holds only a view of the uid, which is valid because
        // _server isn't touched while the map exists.
        inOrder.insert(
            {{!meta.IsFavorite, !entry.IsOnline, ToUpperInvariant(entry.DisplayName), entry.Uid}, Merge(entry, meta)});
    }
    _friends.clear();
    for (auto& [place, person] : inOrder) _friends.push_back(std::move(person));
    // Raised last, so that listeners find all lists complete.
    FriendsChanged.Raise();
}

// --- the player ------------------------------------------------------------------------------------------------------

Task<> FriendsService::EnsureMyUid(CancelToken ct) {
    // Signs in only while no uid is known; later calls merely check whether the account has
    // changed.
    if (_myUid.empty()) _myUid = co_await _auth->EnsureSignedInAsync(ct);
    FollowAccount();
}

// Takes over the new uid and drops the code and the snapshot of the old account. Listeners hear of
// empty lists at once, before any new snapshot arrives. _local stays, since it belongs to the
// device.
void FriendsService::FollowAccount() {
    if (!HasNewAccount()) return;
    _myUid = MyUid();
    _myFriendCode.clear();
    _server = {};
    RebuildCaches();
}

Task<> FriendsService::UpdateMyPublicProfileAsync(std::string displayName, CancelToken ct) {
    co_await EnsureMyUid(ct);
    co_await _backend->UpdateMyPublicProfileAsync(_myUid, NormalizeDisplayName(displayName), ct);
}

Task<> FriendsService::TouchPresenceAsync(CancelToken ct) {
    co_await EnsureMyUid(ct);
    co_await _backend->TouchPresenceAsync(_myUid, ct);
}

Task<> FriendsService::SetCustomDisplayNameAsync(std::string displayName, CancelToken ct) {
    if (!_isInitialized) throw std::runtime_error("Friends service is not initialized.");
    // The name is passed on as typed, without the trimming and the length limit of
    // UpdateMyPublicProfileAsync.
    co_await _backend->SetCustomDisplayNameAsync(MyUid(), displayName, ct);
}

Task<std::string> FriendsService::GetOrCreateMyFriendCodeAsync(CancelToken ct) {
    const std::string code = co_await _code->GetMyCodeAsync(ct);
    // Fetching the code may have signed the player in without this service knowing, so the uid is
    // taken over here.
    if (_myUid.empty()) _myUid = _auth->UserId();
    // Must come before the code is stored, because a change of account clears _myFriendCode.
    FollowAccount();
    co_return _myFriendCode = code;
}

// --- changes on the server -------------------------------------------------------------------------------------------

Task<FriendsOpResult> FriendsService::Follow(IFriendsBackend::Result call, CancelToken ct, LocalChange change) {
    // A refused change leaves the local data and the lists as they were.
    const FriendsOpResult result = MapBackend(co_await call);
    if (!result.IsSuccess) co_return result;
    // Saved with an empty token: the server has already made the change, so cancelling must no
    // longer keep the device from recording it.
    if (change) co_await PersistLocal(change, {});
    // From here on the change counts as done. A failed refresh is only logged and a cancelled one
    // passes silently; reporting either as an error would invite the player to repeat a change
    // that was made.
    try {
        co_await RefreshAsync(ct);
    } catch (const Cancelled&) {
    } catch (...) {
        LogWarning("[FriendsService] The change is made, but the lists could not be refreshed: " + Describe());
    }
    co_return result;
}

Task<FriendsOpResult> FriendsService::AddFriendByCodeAsync(std::string friendCode, CancelToken ct) {
    // This method doesn't sign in by itself; without a uid there would be nobody to send the
    // request from.
    if (_myUid.empty()) co_return FriendsOpResult::Fail(NotInitialized);
    if (IsBlank(friendCode)) co_return FriendsOpResult::Fail(InvalidCode);
    const FriendCodeResolveResult target = co_await _code->ResolveAsync(std::string(Trim(friendCode)), ct);
    // Resolving the code may have changed the account, and the checks below as well as the request
    // need the current uid.
    FollowAccount();
    if (!target.IsSuccess) {
        co_return FriendsOpResult::Fail(target.Error == FriendCodeResolveError::NotFound ? CodeNotFound : NetworkError);
    }
    if (target.TargetUid == _myUid) co_return FriendsOpResult::Fail(CannotAddSelf);
    // Checks only whom this player has blocked. Being blocked by the other side is reported by the
    // server.
    if (IsBlocked(target.TargetUid)) co_return FriendsOpResult::Fail(Blocked);
    co_return co_await Follow(_backend->SendFriendRequestAsync(_myUid, target.TargetUid, ct), ct);
}

Task<FriendsOpResult> FriendsService::CancelOutgoingAsync(std::string toUid, CancelToken ct) {
    return Follow(_backend->CancelOutgoingRequestAsync(_myUid, toUid, ct), ct);
}

Task<FriendsOpResult> FriendsService::AcceptIncomingAsync(std::string fromUid, CancelToken ct) {
    if (IsBlocked(fromUid)) return FromResult(FriendsOpResult::Fail(Blocked));
    // The lambda holds its own copy of the uid, because it runs after this function has returned.
    return Follow(_backend->AcceptIncomingRequestAsync(_myUid, fromUid, ct), ct,
                  [this, fromUid] { EnsureLocalMeta(fromUid); });
}

Task<FriendsOpResult> FriendsService::DeclineIncomingAsync(std::string fromUid, CancelToken ct) {
    return Follow(_backend->DeclineIncomingRequestAsync(_myUid, fromUid, ct), ct);
}

Task<FriendsOpResult> FriendsService::RemoveFriendAsync(std::string friendUid, CancelToken ct) {
    return Follow(_backend->RemoveFriendAsync(_myUid, friendUid, ct), ct);
}

Task<FriendsOpResult> FriendsService::BlockAsync(std::string uid, CancelToken ct) {
    if (uid.empty()) return FromResult(FriendsOpResult::Fail(Unknown));
    // _local can be used without a check here, since PersistLocal loads it before running the
    // change. IsBlocked doesn't read this set; it follows the server's list after the refresh.
    return Follow(_backend->BlockAsync(_myUid, uid, ct), ct, [this, uid] { _local->BlockedUids.insert(uid); });
}

Task<FriendsOpResult> FriendsService::UnblockAsync(std::string uid, CancelToken ct) {
    if (uid.empty()) return FromResult(FriendsOpResult::Fail(Unknown));
    return Follow(_backend->UnblockAsync(_myUid, uid, ct), ct, [this, uid] { _local->BlockedUids.erase(uid); });
}

// --- changes on this device ------------------------------------------------------------------------------------------

Task<> FriendsService::EnsureLocalLoaded(CancelToken ct) {
    if (_local) co_return;
    LocalFriendsData stored = co_await _storage->LoadAsync(ct);
    // Another caller may have loaded and changed the data during the wait; its copy is kept, or
    // that change would be lost.
    if (!_local) _local = std::move(stored);
}

LocalFriendMeta& FriendsService::EnsureLocalMeta(const std::string& uid) {
    // Existing data is left alone, so AddedAtUnix keeps the time of the first entry. Needs _local
    // to be loaded.
    return _local->FriendMeta.try_emplace(uid, LocalFriendMeta{.AddedAtUnix = WallClock::UnixSeconds()}).first->second;
}

// The file is read first, or a change before the initialisation would replace all that it holds.
Task<> FriendsService::PersistLocal(LocalChange change, CancelToken ct) {
    co_await EnsureLocalLoaded(ct);
    change();
    co_await _storage->SaveAsync(*_local, ct);
}

Task<> FriendsService::SetAliasAsync(std::string friendUid, std::string alias, CancelToken ct) {
    // Capturing by reference is enough here: the coroutine and its parameters live on until the
    // awaited PersistLocal is done.
    co_await PersistLocal([&] { EnsureLocalMeta(friendUid).Alias = Trim(alias); }, ct);
    RebuildCaches();
}

Task<> FriendsService::SetFavoriteAsync(std::string friendUid, bool isFavorite, CancelToken ct) {
    co_await PersistLocal([&] { EnsureLocalMeta(friendUid).IsFavorite = isFavorite; }, ct);
    RebuildCaches();
}

// --- invitations -----------------------------------------------------------------------------------------------------

Task<FriendsOpResult> FriendsService::SendGameInviteAsync(std::string friendUid, std::string inviteCode,
                                                          std::string password, std::string roomName,
                                                          std::string drawingId, CancelToken ct) {
    co_await EnsureMyUid(ct);
    if (_myUid.empty()) co_return FriendsOpResult::Fail(NotSignedIn);
    if (friendUid.empty() || inviteCode.empty()) co_return FriendsOpResult::Fail(InvalidCode);
    if (IsBlocked(friendUid)) co_return FriendsOpResult::Fail(Blocked);
    // An invitation alters none of the lists, so the result is returned without the refresh that
    // Follow would make.
    co_return MapBackend(
        co_await _backend->SendGameInviteAsync(_myUid, friendUid, inviteCode, password, roomName, drawingId, ct));
}

Task<std::vector<GameInviteVM>> FriendsService::FetchPendingGameInvitesAsync(CancelToken ct) {
    co_await EnsureMyUid(ct);
    std::vector<GameInviteVM> invites;
    if (!_myUid.empty()) invites = co_await _backend->FetchPendingGameInvitesAsync(_myUid, ct);
    // Goes by the blocked list of the last refresh shown.
    std::erase_if(invites, [this](const GameInviteVM& invite) { return IsBlocked(invite.FromUid); });
    co_return invites;
}

Task<FriendsOpResult> FriendsService::RespondGameInviteAsync(std::string inviteId, GameInviteResponse response,
                                                             CancelToken ct) {
    co_await EnsureMyUid(ct);
    if (_myUid.empty()) co_return FriendsOpResult::Fail(NotSignedIn);
    if (inviteId.empty()) co_return FriendsOpResult::Fail(InvalidCode);
    co_return MapBackend(co_await _backend->RespondGameInviteAsync(_myUid, inviteId, response, ct));
}

}  // namespace quenrel
