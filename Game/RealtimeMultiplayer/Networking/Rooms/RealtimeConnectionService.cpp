/*
 * Starts and ends the room client's connection, brings it into the lobby, and turns what the
 * client reports into events. _connGate lets region switches and DisconnectAsync run only one
 * after another, while _connOpVersion moves on at the moment of asking, so that a switch under way
 * notices it is stale. _switchingRegion makes EnsureConnected hold off and HandleDisconnected keep
 * quiet. Waits go through WaitUntilAsync, whose conditions may also do work, as in
 * EnsureJoinedLobbyAsync.
 */
#include "Game/RealtimeMultiplayer/Networking/Rooms/RealtimeConnectionService.h"

#include <fmt/format.h>

#include "Engine/Base/Enums.h"
#include "Engine/Base/Text.h"
#include "Engine/Base/Time.h"

namespace quenrel {

namespace {

constexpr float kSecondsForLobby = 10, kSecondsForDisconnect = 10;

const char* Said(bool flag) { return flag ? "True" : "False"; }

}  // namespace

bool RealtimeConnectionService::IsConnectingOrDisconnecting(ClientState state) {
    using enum ClientState;
    // JoiningLobby is not among them: EnsureConnected treats such a client as connected, and
    // MoveToRegionAsync tests for that state itself.
    return state == ConnectingToNameServer || state == ConnectingToMaster || state == Disconnecting;
}

std::string RealtimeConnectionService::BuildConnSnapshot() const {
    std::vector<std::string> enabled = GetAvailableRegions();
    for (std::string& code : enabled) code = NormalizeRegionCode(code);
    return fmt::format("state={} cloud={} fixed={} target={} switching={} wantLobby={} enabled=[{}] best={}",
                       EnumName(_client.State()), CurrentRegionShort(), NormalizeRegionCode(_client.FixedRegion),
                       NormalizeRegionCode(_targetRegion), Said(_switchingRegion), Said(_wantLobbyOnly),
                       enabled.empty() ? "<null>" : fmt::to_string(fmt::join(enabled, ",")),
                       NormalizeRegionCode(_client.Regions.Best()));
}

void RealtimeConnectionService::EnsureConnected(const std::string& regionOverride) {
    const auto log = [this](const std::string& what) {
        LogInfo(fmt::format("[RTM] EnsureConnected_MainThread {} {}", what, BuildConnSnapshot()));
    };
    if (!_networkingEnabled()) return LogWarning("[RTM] EnsureConnected_MainThread skipped: networking disabled");
    log("ENTER regionOverride=" + NormalizeRegionCode(regionOverride));
    // Nothing is queued here, and the override is not kept either. A caller that still needs the
    // connection has to ask again, as EnsureJoinedLobbyAsync does on each frame that finds the
    // client disconnected.
    if (IsConnectingOrDisconnecting(_client.State()) || _switchingRegion) {
        return LogInfo(fmt::format("[RTM] EnsureConnected_MainThread deferred due to state={} switching={}",
                                   EnumName(_client.State()), Said(_switchingRegion)));
    }
    // A blank override leaves the earlier target in force.
    if (!IsBlank(regionOverride)) _targetRegion = ToLowerInvariant(Trim(regionOverride));
    _client.FixedRegion = _targetRegion;
    log(fmt::format("after target resolve explicit={}", Said(!_targetRegion.empty())));
    if (!_client.IsDisconnected()) return log(_client.InRoom() ? "already in room" : "no action needed");
    // With no target the best region is open again, so an old answer must not serve as the
    // fallback in WaitForBestRegionAsync.
    if (_targetRegion.empty()) _cachedBestRegion.clear();
    log("calling ConnectUsingSettings");
    _client.Connect();
}

Task<bool> RealtimeConnectionService::EnsureJoinedLobbyAsync(CancelToken ct) {
    if (!_networkingEnabled()) {
        LogWarning("[RTM] EnsureJoinedLobbyAsync aborted: networking disabled");
        co_return false;
    }
    LogInfo("[RTM] EnsureJoinedLobbyAsync START");
    bool hasTried = false;
    // Takes one step per frame from whatever state the client is in: disconnected leads to
    // connecting, the master server to the lobby. States in between are left alone until they
    // change.
    const auto moveOn = [&] {
        if (_client.State() == ClientState::Disconnected) {
            LogWarning("[RTM] EnsureJoinedLobbyAsync saw disconnected, EnsureConnectedAsync. " + BuildConnSnapshot());
            EnsureConnected();
            // With hasTried set, the loss before this attempt has been through HandleDisconnected.
            // If the first attempt fails, that is reported; the second starts with _isRetrying up,
            // and its failure stays quiet.
            _isRetrying = hasTried && !_client.IsDisconnected();
        } else if (_client.State() == ClientState::ConnectedToMaster) {
            LogInfo("[RTM] EnsureJoinedLobbyAsync calling JoinLobby " + BuildConnSnapshot());
            _client.JoinLobby();
        }
        // A client that is just disconnecting does not count as tried, so the connect that follows
        // is a first attempt again.
        hasTried = !_client.IsDisconnected() && _client.State() != ClientState::Disconnecting;
        return _client.State() == ClientState::JoinedLobby;
    };
    const bool isInLobby = co_await WaitUntilAsync(moveOn, kSecondsForLobby, ct);
    if (isInLobby) {
        LogInfo("[RTM] EnsureJoinedLobbyAsync SUCCESS " + BuildConnSnapshot());
    } else if (_networkingEnabled()) {
        LogWarning("[RTM] EnsureJoinedLobbyAsync TIMEOUT " + BuildConnSnapshot());
    } else {
        LogWarning("[RTM] EnsureJoinedLobbyAsync aborted in loop: networking disabled");
    }
    co_return isInLobby;
}

Task<bool> RealtimeConnectionService::WaitUntilAsync(std::function<bool()> condition, float timeoutSeconds,
                                                     CancelToken ct) {
    for (const double start = Time::RealNow();; co_await NextFrame{}) {
        // Cancelling throws, while networking switched off and a timeout return false. The
        // condition is tested before the clock, so it runs at least once even with a timeout of 0,
        // and still counts if it comes true on the last frame.
        ct.ThrowIfCancelled();
        if (!_networkingEnabled()) co_return false;
        if (condition()) co_return true;
        if (Time::RealNow() - start > timeoutSeconds) co_return false;
    }
}

void RealtimeConnectionService::Disconnect() {
    // Raised here and not behind the gate, because a switch may be holding the gate and has to see
    // the change to give way.
    ++_connOpVersion;
    RunSafe(DisconnectAsync(), "Disconnecting from the rooms");
}

Task<> RealtimeConnectionService::DisconnectAsync() {
    const AsyncLock::Guard gate = co_await _connGate.Acquire();
    if (_client.IsDisconnected() || _client.State() == ClientState::Disconnecting) co_return;
    _client.Disconnect();
    co_await WaitUntilAsync([this] { return _client.State() != ClientState::Disconnecting; }, kSecondsForDisconnect,
                            {});
    // The gate is still held during this pause, so a waiting switch cannot connect before it is
    // over.
    co_await Delay(DisconnectSettleMs / 1000.0);
}

void RealtimeConnectionService::HardDisconnect() {
    if (_client.InRoom()) {
        _client.LeaveRoom();
    } else {
        _client.Disconnect();
    }
}

void RealtimeConnectionService::ResetAfterNetworkingDisabled() {
    // Makes a running switch stale. As its flag is lowered here too, SwitchRegionAsync leaves the
    // target alone when it ends.
    ++_connOpVersion;
    _targetRegion.clear();
    _wantLobbyOnly = _switchingRegion = false;
}

void RealtimeConnectionService::OpenPublicRoomsBrowser() {
    if (_networkingEnabled()) OnPublicRoomBrowserReadyToClear.Raise();
}

void RealtimeConnectionService::HandleConnectedToMaster() {
    LogInfo("[RTM] OnConnectedToMaster " + BuildConnSnapshot());
    // The retry has succeeded, so a disconnect from now on is news and has to be raised.
    _isRetrying = false;
    if (_wantLobbyOnly) _client.JoinLobby();
}

void RealtimeConnectionService::HandleJoinedLobby(bool hasPendingRoomName) {
    LogInfo("[RTM] OnJoinedLobby " + BuildConnSnapshot());
    if (_wantLobbyOnly && !hasPendingRoomName) OnPublicRoomBrowserReadyToClear.Raise();
}

void RealtimeConnectionService::HandleDisconnected(DisconnectCause cause) {
    LogWarning(fmt::format("[RTM] OnDisconnected cause={} switching={} {}", EnumName(cause), Said(_switchingRegion),
                           BuildConnSnapshot()));
    // The exchange comes first, so the flag is lowered whatever the cause. A disconnect the client
    // asked for itself is raised even during a retry.
    const bool isOldNews = std::exchange(_isRetrying, false) && cause != DisconnectCause::ByClient;
    // Returning before the reset below keeps _wantLobbyOnly, so HandleConnectedToMaster joins the
    // lobby again after the switch or retry.
    if (_switchingRegion || isOldNews) return;
    _wantLobbyOnly = false;
    OnDisconnectedEvent.Raise(cause);
}

}  // namespace quenrel
