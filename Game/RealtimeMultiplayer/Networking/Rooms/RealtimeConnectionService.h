// When and where the room client connects. It keeps no state of the connection: the client's is the truth, and every
// wait asks it once a frame. With networking switched off, waits end at once with their negative answer.
#pragma once

#include "Engine/Async/AsyncLock.h"
#include "Game/RealtimeMultiplayer/Networking/Client/RoomClient.h"

namespace quenrel {

class RealtimeConnectionService : public Object {
public:
    static constexpr int DisconnectSettleMs = 900;  // between a disconnect and the next connection

    RealtimeConnectionService(RoomClient& client, std::function<bool()> networkingEnabled)
        : _client(client), _networkingEnabled(std::move(networkingEnabled)) {}

    Event<DisconnectCause> OnDisconnectedEvent;
    Event<const std::vector<std::string>&, const std::string&> OnRegionsReady;
    Event<> OnPublicRoomBrowserReadyToClear;

    // --- connecting and disconnecting --------------------------------------------------------------------------------
    // Starts to connect, to the target region or else the best one. A client that is connected stays where it is.
    void EnsureConnected(const std::string& regionOverride = {});
    Task<bool> EnsureJoinedLobbyAsync(CancelToken ct = {});  // within 10 s, connecting as often as it takes
    void Disconnect();                                       // after a switch that is under way, which it makes stale
    void HardDisconnect();                                   // at once; in a room it only leaves that
    void ResetAfterNetworkingDisabled();
    void OpenPublicRoomsBrowser();
    static bool IsConnectingOrDisconnecting(ClientState state);
    std::string BuildConnSnapshot() const;  // for the log

    void HandleConnectedToMaster();
    void HandleJoinedLobby(bool hasPendingRoomName);
    void HandleDisconnected(DisconnectCause cause);
    void HandleRegionListReceived();

    // --- regions -----------------------------------------------------------------------------------------------------
    std::string CurrentRegion() const;
    std::string CurrentRegionShort() const { return NormalizeRegionCode(_client.CloudRegion()); }
    std::string CurrentRegionCode() const;  // as the server spells it
    std::string ConnectedRegion() const;    // empty unless it is connected and in no room
    std::vector<std::string> GetAvailableRegions() const { return _client.Regions.Codes(); }
    std::string GetBestRegion();
    Task<std::vector<std::string>> WaitForRegionsAsync(float timeoutSeconds, CancelToken ct);
    Task<std::string> WaitForBestRegionAsync(float timeoutSeconds, CancelToken ct);
    Task<std::string> PingFreshBestRegionAsync(float timeoutSeconds, CancelToken ct);
    Task<std::string> WaitForConnectedRegionAsync(float timeoutSeconds, CancelToken ct);

    // One at a time, and false when a later switch or disconnect has overtaken it. Its disconnects raise no event.
    Task<bool> SwitchRegionAsync(std::string regionCode, CancelToken ct = {});
    bool IsSwitchingRegion() const { return _switchingRegion; }
    const std::string& TargetRegion() const { return _targetRegion; }  // of the last switch, unless that failed
    void ClearTargetRegionIfNotSwitching();

private:
    Task<> DisconnectAsync();
    Task<bool> MoveToRegionAsync(std::string region, int version, CancelToken ct);
    Task<bool> WaitForActualRegionAsync(std::string region, float timeoutSeconds, CancelToken ct);
    Task<bool> WaitUntilAsync(std::function<bool()> condition, float timeoutSeconds, CancelToken ct);
    bool IsInRegion(const std::string& region) const;
    std::string ReadFreshBestRegion();

    RoomClient& _client;
    std::function<bool()> _networkingEnabled;
    AsyncLock _connGate;     // held by a disconnect or a switch
    int _connOpVersion = 0;  // moves on with each of them that is asked for
    bool _switchingRegion = false;
    bool _wantLobbyOnly = false;  // to stay in the lobby for its list of rooms, with no room in mind
    bool _isRetrying = false;     // the attempt under way follows a disconnect that was reported already
    std::string _targetRegion;
    std::string _cachedBestRegion;
};

}  // namespace quenrel
