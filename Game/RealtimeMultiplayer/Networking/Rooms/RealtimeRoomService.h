// Creates and joins rooms, and keeps the flags of a match in them. A request first brings the client to its region and
// into the lobby, and ends in one event. There is one at a time: a new one takes the place of the last.
#pragma once

#include "Game/RealtimeMultiplayer/Networking/Rooms/RealtimeConnectionService.h"

namespace quenrel {

class RealtimeRoomService : public Object {
public:
    enum class Started { Refused, Allowed };  // whether a join may lead into a match that is under way

    RealtimeRoomService(RoomClient& client, RealtimeConnectionService& connection,
                        std::function<bool()> networkingEnabled)
        : _client(client), _connection(connection), _networkingEnabled(std::move(networkingEnabled)) {}

    Event<> OnLocalPlayerJoinedRoomEvent;
    Event<const std::string&> OnWrongMessage;
    Event<const std::string&> OnInviteReady;
    Event<int16_t, const std::string&> OnJoinRoomFailedEvent;
    Event<int16_t, const std::string&> OnCreateRoomFailedEvent;
    Event<> OnRoomGoFlagChanged;

    void CreateRoom(const std::string& roomName, uint8_t maxPlayers, const std::string& password, bool isPublic,
                    const std::string& drawingId, bool forceSameDrawing);
    void JoinRoom(const std::string& roomName, const std::string& password, Started started,
                  const std::string& ticket = {});
    void JoinRoomByInvite(const std::string& invite, const std::string& password, Started started,
                          const std::string& ticket = {});
    bool HasPendingRoomName() const { return !_pending.roomName.empty(); }
    void ResetAfterNetworkingDisabled() { ClearPending(); }

    void StartMatch();
    void SetRoomGo(bool value);
    void SetLocalReady(bool ready);
    static bool IsPlayerReady(const RealtimePlayer* player);
    void ReopenRoom();
    void LeaveRoom();
    bool IsForceSameDrawingEnabled() const;
    bool TryGetForcedDrawingId(std::string& drawingId) const;
    std::string BuildInviteCode(const std::string& roomName, const std::string& password) const;

    void HandleJoinedRoom();
    void HandleJoinRoomFailed(RoomRefusal refusal, const std::string& message);
    void HandleCreateRoomFailed(RoomRefusal refusal, const std::string& message);
    void HandleRoomPropertiesUpdate(const Properties& changed);

private:
    struct Request {
        std::string roomName;
        std::string password;
        Started started = Started::Refused;
        std::string ticket = {};
        bool createMode = false;
        uint8_t maxPlayers = 0;
        bool isPublic = false;
        std::string drawingId = {};
        bool forceSameDrawing = false;
        bool operator==(const Request&) const = default;
    };

    void Begin(Request request);
    Task<> CreateRoomAsync(int request);
    Task<> JoinRoomAsync(int request);
    Task<> JoinRoomByInviteAsync(int request, std::string region);
    Task<bool> GoToRegionAsync(std::string region);
    void DoCreateRoom();
    void DoJoinRoom();
    void Fail(const Event<int16_t, const std::string&>& failed, const std::string& message, int16_t code = -1);
    void RefuseJoinedRoom(const std::string& message);
    void ClearPending();
    void ResetLocalTransientRoomProperties();

    RoomClient& _client;
    RealtimeConnectionService& _connection;
    std::function<bool()> _networkingEnabled;
    Request _pending;
    int _lastRequest = 0;  // the flow of an earlier one ends without a word, so that it can't spoil this one
};

}  // namespace quenrel
