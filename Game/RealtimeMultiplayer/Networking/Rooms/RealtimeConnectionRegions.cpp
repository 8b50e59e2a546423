// The half of RealtimeConnectionService that finds regions and moves between them.
#include <fmt/format.h>

#include "Engine/Base/Text.h"
#include "Game/RealtimeMultiplayer/Networking/Rooms/RealtimeConnectionService.h"

namespace quenrel {

namespace {

constexpr float kSecondsToSettle = 10, kSecondsToArrive = 12;

std::string Listed(const std::vector<std::string>& codes) { return fmt::format("regions=[{}]", fmt::join(codes, ",")); }

}  // namespace

// --- what is known ---------------------------------------------------------------------------------------------------

std::string RealtimeConnectionService::CurrentRegion() const {
    return _client.CloudRegion().empty() ? _client.FixedRegion : _client.CloudRegion();
}

std::string RealtimeConnectionService::CurrentRegionCode() const {
    // Without a '/' find gives npos and substr keeps the whole text: "eu/x" becomes "eu", and "eu"
    // stays as it is.
    return _client.CloudRegion().substr(0, _client.CloudRegion().find('/'));
}

std::string RealtimeConnectionService::ConnectedRegion() const {
    const ClientState state = _client.State();
    return state == ClientState::ConnectedToMaster || state == ClientState::JoinedLobby ? CurrentRegionShort() : "";
}

bool RealtimeConnectionService::IsInRegion(const std::string& region) const {
    // ConnectedRegion only answers outside a room, so in a room the client's own region is
    // compared instead. The region passed in must be normalized already, as SwitchRegionAsync does
    // it.
    return !region.empty() && region == (_client.InRoom() ? CurrentRegionShort() : ConnectedRegion());
}

std::string RealtimeConnectionService::ReadFreshBestRegion() {
    const std::string best = NormalizeRegionCode(_client.Regions.Best());
    // Only a known answer replaces the cache. An empty reading goes back to the caller as "not
    // known yet", while GetBestRegion can still offer the earlier one.
    if (!best.empty()) _cachedBestRegion = best;
    return best;
}

std::string RealtimeConnectionService::GetBestRegion() {
    ReadFreshBestRegion();
    return _cachedBestRegion;
}

void RealtimeConnectionService::HandleRegionListReceived() {
    std::vector<std::string> codes = GetAvailableRegions();
    for (std::string& code : codes) code = NormalizeRegionCode(code);
    const std::string current = CurrentRegionShort();
    LogInfo(fmt::format("[RTM] OnRegionListReceived {} current={} {}", Listed(codes), current, BuildConnSnapshot()));
    OnRegionsReady.Raise(codes, current);
}

// --- waiting for it --------------------------------------------------------------------------------------------------

Task<std::vector<std::string>> RealtimeConnectionService::WaitForRegionsAsync(float timeoutSeconds, CancelToken ct) {
    const auto areKnown = [this] { return !GetAvailableRegions().empty(); };
    if (!_networkingEnabled()) {
        LogWarning("[RTM] WaitForRegionsAsync aborted: networking disabled");
        co_return {};
    }
    if (areKnown()) {
        LogInfo("[RTM] WaitForRegionsAsync immediate success " + Listed(GetAvailableRegions()));
        co_return GetAvailableRegions();
    }
    LogInfo("[RTM] WaitForRegionsAsync no immediate regions, ensuring connection. " + BuildConnSnapshot());
    EnsureConnected();
    // EnsureConnected only starts the connection, so the list is asked for again each frame until
    // it has an entry or the time is up.
    if (co_await WaitUntilAsync(areKnown, timeoutSeconds, ct)) {
        LogInfo("[RTM] WaitForRegionsAsync success " + Listed(GetAvailableRegions()) + " " + BuildConnSnapshot());
        co_return GetAvailableRegions();
    }
    LogWarning(_networkingEnabled() ? "[RTM] WaitForRegionsAsync TIMEOUT " + BuildConnSnapshot()
                                    : "[RTM] WaitForRegionsAsync aborted during loop: networking disabled");
    co_return {};
}

Task<std::string> RealtimeConnectionService::WaitForBestRegionAsync(float timeoutSeconds, CancelToken ct) {
    // The check has a side effect the returns below rely on: when it is true, it has just put the
    // fresh region into _cachedBestRegion.
    const auto isKnown = [this] { return !ReadFreshBestRegion().empty(); };
    if (!_networkingEnabled()) co_return "";
    if (isKnown()) co_return _cachedBestRegion;
    EnsureConnected();
    if (co_await WaitUntilAsync(isKnown, timeoutSeconds, ct)) co_return _cachedBestRegion;
    if (!_networkingEnabled()) co_return "";
    // After a timeout the region we are connected to is the next best answer, then the cached one,
    // which may be empty too.
    co_return ConnectedRegion().empty() ? _cachedBestRegion : ConnectedRegion();
}

Task<std::string> RealtimeConnectionService::PingFreshBestRegionAsync(float timeoutSeconds, CancelToken ct) {
    if (!_networkingEnabled()) co_return "";
    EnsureConnected();
    Task<std::string> ping;
    // Runs once a frame and starts one ping at most, as soon as there are regions and no other
    // ping is running. Later frames only ask whether that ping is done. It holds ping by
    // reference, which works because this coroutine stays alive until the wait is over.
    const auto hasPinged = [&] {
        // A ping that is under way began before we were asked, so ours follows it.
        if (!ping && !GetAvailableRegions().empty() && !_client.Regions.IsPinging()) ping = _client.Regions.PingAsync();
        return ping && ping.IsDone();
    };
    co_return co_await WaitUntilAsync(hasPinged, timeoutSeconds, ct) ? ReadFreshBestRegion() : "";
}

Task<std::string> RealtimeConnectionService::WaitForConnectedRegionAsync(float timeoutSeconds, CancelToken ct) {
    if (!_networkingEnabled()) co_return "";
    EnsureConnected();
    // The outcome of the wait is ignored on purpose of the line below: even after a timeout, the
    // region the client reports is returned, if networking is still on.
    co_await WaitUntilAsync([this] { return !ConnectedRegion().empty(); }, timeoutSeconds, ct);
    co_return _networkingEnabled() ? CurrentRegionShort() : "";
}

// --- switching -------------------------------------------------------------------------------------------------------

Task<bool> RealtimeConnectionService::SwitchRegionAsync(std::string regionCode, CancelToken ct) {
    if (!_networkingEnabled()) co_return false;
    if (IsBlank(regionCode)) co_return true;
    // Taken before waiting for the gate, so that a newer request shows at once. If one switch
    // holds version 1 and another is asked for, the counter goes to 2; the first sees 1 != 2 at
    // its next check and returns false, which frees the gate for the second.
    const int version = ++_connOpVersion;
    const AsyncLock::Guard gate = co_await _connGate.Acquire(ct);
    const Task<bool> move = MoveToRegionAsync(NormalizeRegionCode(regionCode), version, ct);
    // Cancelling makes the waits inside the move throw. The switching flag therefore has to come
    // down here, before Result() is asked for, or it would stay up and hold off every later
    // EnsureConnected.
    if (!move.IsDone()) co_await WhenAny(move);  // however it ends
    // A region that was not reached may not be there at all, and the next plain connect must not go to it.
    if (std::exchange(_switchingRegion, false) && _client.IsDisconnected()) _targetRegion.clear();
    co_return move.Result();
}

Task<bool> RealtimeConnectionService::MoveToRegionAsync(std::string region, int version, CancelToken ct) {
    // A client on its way into the lobby is there in a moment, and may then be where it is wanted.
    const auto isSettled = [this] {
        return !IsConnectingOrDisconnecting(_client.State()) && _client.State() != ClientState::JoiningLobby;
    };
    if (version != _connOpVersion) co_return false;
    if (!isSettled() && !co_await WaitUntilAsync(isSettled, kSecondsToSettle, ct)) co_return false;
    // The wait may have lasted many frames, so the version is compared again before the shared
    // target and flag are touched.
    if (version != _connOpVersion) co_return false;

    // Must be up before Disconnect() below: it keeps HandleDisconnected from raising its event and
    // EnsureConnected from starting a connection of its own in between.
    _switchingRegion = true;
    // Both are set, since EnsureConnected copies the target over FixedRegion. This comes before
    // the check for being there already, so later plain connects go to this region as well.
    _client.FixedRegion = _targetRegion = region;
    if (IsInRegion(region)) co_return true;
    if (!_client.IsDisconnected()) {
        _client.Disconnect();
        if (!co_await WaitUntilAsync([this] { return _client.IsDisconnected(); }, kSecondsToSettle, ct))
            co_return false;
        // The .0 matters: 900 / 1000.0 is 0.9 s, while whole numbers would give 0 and no pause.
        co_await Delay(DisconnectSettleMs / 1000.0, ct);
    }
    // The last chance to stop before a new connection begins, after two waits in which a newer
    // request may have come.
    if (version != _connOpVersion || ct.IsCancelled()) co_return false;
    _client.Connect();
    co_return co_await WaitForActualRegionAsync(region, kSecondsToArrive, ct);
}

Task<bool> RealtimeConnectionService::WaitForActualRegionAsync(std::string region, float timeoutSeconds,
                                                               CancelToken ct) {
    // A disconnect ends the wait early, so a failed connect does not cost the full time; the
    // second test of IsDisconnected then tells it from an arrival. A client that ends up in
    // another region meets neither condition and runs into the timeout.
    const auto hasEnded = [&] { return IsInRegion(region) || _client.IsDisconnected(); };
    co_return co_await WaitUntilAsync(hasEnded, timeoutSeconds, ct) && !_client.IsDisconnected();
}

void RealtimeConnectionService::ClearTargetRegionIfNotSwitching() {
    // During a switch the target belongs to SwitchRegionAsync, which decides at its end whether to
    // keep it.
    if (!_switchingRegion) _targetRegion.clear();
}

}  // namespace quenrel
