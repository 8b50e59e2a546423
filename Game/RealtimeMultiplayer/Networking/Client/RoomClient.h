// One game's connection to the rooms of one region. It opens nothing until it is told to connect.
//
//   client.Connect();                    // ConnectedToMaster
//   client.JoinRoom("Tigers", "1234");   // JoinedRoom or JoinRoomFailed
//   client.CallOthers("OnReceiveEmoji", {client.LocalPlayer().ActorNumber, 7});
//
// The state changes at once when something is asked for; what does not fit the state does nothing. Events come in the
// server's order and never inside a call. Their handlers may call anything here: a room or player that was handed out
// stays good until the next event.
#pragma once

#include "Game/RealtimeMultiplayer/Networking/Client/ClientState.h"
#include "Game/RealtimeMultiplayer/Networking/Client/RealtimeRoom.h"
#include "Game/RealtimeMultiplayer/Networking/Client/RegionDirectory.h"
#include "Game/RealtimeMultiplayer/Networking/Client/RoomPropertySizes.h"

namespace quenrel {

struct ServerFrame;

class RoomClient : public Object {
public:
    RoomClient(INetwork* network, IGameServer* server) : Regions(network, server), _network(network) {}

    std::string FixedRegion;  // where Connect goes; empty for the quickest
    RegionDirectory Regions;

    ClientState State() const { return _state; }
    bool IsDisconnected() const { return _state == ClientState::Initial || _state == ClientState::Disconnected; }
    const std::string& CloudRegion() const { return _cloudRegion; }  // where it was last connected
    int64_t ServerTimestampMs() const;                               // 0 before the first connection

    void Connect();  // fails no sooner than a second later, so that whoever tries again at once makes no storm
    void Disconnect();
    void JoinLobby();
    void CreateRoom(const std::string& name, const RoomOptions& options);
    // Not into a room that has any of the properties in `unless`: nobody there hears of the attempt.
    void JoinRoom(const std::string& name, const std::string& password, const std::string& ticket = {},
                  const Properties& unless = {});
    void LeaveRoom();

    bool InRoom() const { return _state == ClientState::Joined; }
    const RealtimeRoom* CurrentRoom() const { return InRoom() ? &*_room : nullptr; }
    bool IsMasterClient() const { return InRoom() && _room->MasterActor == _local.ActorNumber; }
    // Always there. Its name and properties are kept between rooms and go along into the next one; its own number and
    // seat are those of the last room.
    const RealtimePlayer& LocalPlayer() const { return _local; }
    // Of the last room, and a secret: whoever shows it there is this player. Only a return gives the same one again.
    const std::string& Ticket() const { return _ticket; }
    void SetNickName(std::string name) { _local.NickName = std::move(name); }

    // Merged into our own copy at once; the event follows with the server's echo, whose order is final.
    bool SetRoomProperties(const Properties& changes);  // false outside a room, and in one that is too full for them
    bool BeginMatch(const Properties& changes = {});    // both arrive, or neither, if the line is dying
    void SetLocalProperties(const Properties& changes);
    void ForgetLocalProperty(const std::string& key);  // in our own copy only
    void SetRoomDoors(bool isOpen, bool isVisible);
    void FinishPart();  // nobody new gets our seat from here on

    // Reliable and in order. They never throw: false outside a room, and with a warning for what can't be sent.
    bool CallOthers(std::string_view method, const std::vector<RoomValue>& arguments);
    bool CallMaster(std::string_view method, const std::vector<RoomValue>& arguments);
    bool CallPlayer(int actorNumber, std::string_view method, const std::vector<RoomValue>& arguments);

    Event<> RegionListReceived;
    Event<> ConnectedToMaster;  // also after leaving a room
    Event<DisconnectCause> Disconnected;
    Event<> JoinedLobby;
    Event<const std::vector<LobbyRoom>&> RoomListUpdated;  // always the whole list
    Event<RoomRefusal, const std::string&> CreateRoomFailed;
    Event<RoomRefusal, const std::string&> JoinRoomFailed;  // both also after a Disconnected that came first
    Event<> JoinedRoom;                                     // also after creating it
    Event<> LeftRoom;                            // once for every stay; after Disconnected when that ended it
    Event<const RealtimePlayer&> PlayerEntered;  // also who is back before the room has missed them
    Event<const RealtimePlayer&> PlayerLeft;
    Event<> MatchBegun;  // once for every room
    Event<const Properties&> RoomPropertiesChanged;
    Event<const RealtimePlayer&> PlayerPropertiesChanged;
    Event<const RoomCall&> CallReceived;

private:
    Task<> ConnectAsync(CancelToken ct);
    Task<DisconnectCause> TryConnectAsync(CancelToken ct);
    void OnChannelEnded(const ChannelEnd& end);
    void HangUp();
    void EndConnection(DisconnectCause cause);

    bool Send(std::string frame);
    bool ChangeRoom(const Properties& changes, bool beginsMatch);
    void Knock(std::string frame, bool isCreating);
    bool Call(const RoomValue& to, std::string_view method, const std::vector<RoomValue>& arguments);
    void ShowLocalPropertiesInRoom();

    void OnFrame(const std::string& text);
    void HearOutsideRoom(ServerFrame& frame);
    void HearInRoom(ServerFrame& frame);
    void EnterRoom(ServerFrame& joined);
    void Refuse(RoomRefusal refusal, const std::string& message);

    INetwork* _network;
    ClientState _state = ClientState::Initial;
    std::unique_ptr<Channel> _channel;
    CancelSource _attempt;                       // to connect
    CompletionSource<DisconnectCause> _welcome;  // None when it came
    std::string _wantedRegion, _cloudRegion;
    std::optional<double> _serverAheadMs;

    RealtimePlayer _local;
    std::string _ticket;
    std::optional<RealtimeRoom> _room;  // until LeftRoom is raised
    RoomPropertySizes _roomSizes;
    ClientState _stateBeforeKnock = ClientState::ConnectedToMaster;
    bool _isCreating = false;
};

}  // namespace quenrel
