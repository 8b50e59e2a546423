// One game's connection to the rooms of one region.
//
//   client.Connect();                    // ConnectedToMaster
//   client.JoinRoom("Tigers", "1234");   // JoinedRoom or JoinRoomFailed
//   client.CallOthers("OnReceiveEmoji", {client.LocalPlayer().ActorNumber, 7});
//
// The state changes at once when something is asked for; what does not fit the state answers false and does nothing.
// Events come in the server's order and never inside a call. Their handlers may call anything here. A room or player
// that was handed out is good until the next frame, or until the room is left.
#pragma once

#include <memory>
#include <optional>

#include "Engine/Base/Event.h"
#include "Game/RealtimeMultiplayer/Networking/Client/ClientState.h"
#include "Game/RealtimeMultiplayer/Networking/Client/RealtimeRoom.h"

namespace quenrel {

class IGameServer;
class INetwork;

class RoomClient : public Object {
public:
    RoomClient(INetwork* network, IGameServer* server);

    ClientState State() const;
    bool InRoom() const { return State() == ClientState::Joined; }
    const RealtimeRoom* CurrentRoom() const;  // none unless InRoom()
    // Always there. Its name and properties are kept between rooms and go along into the next one.
    const RealtimePlayer& LocalPlayer() const;
    bool IsMasterClient() const;
    int64_t ServerTimestampMs() const;  // 0 before the first connection

    // Merged into our own copy at once; the event follows with the server's echo, whose order is final.
    bool SetRoomProperties(const Properties& changes);
    void SetLocalProperties(const Properties& changes);

    // Reliable and in order. They never throw: false outside a room, and with a warning for what can't be sent.
    bool CallOthers(std::string_view method, const std::vector<RoomValue>& arguments);
    bool CallMaster(std::string_view method, const std::vector<RoomValue>& arguments);
    bool CallPlayer(int actorNumber, std::string_view method, const std::vector<RoomValue>& arguments);

    Event<> JoinedRoom;  // also after creating it
    Event<> LeftRoom;    // once for every stay, however it ended
    Event<const RealtimePlayer&> PlayerEntered;
    Event<const RealtimePlayer&> PlayerLeft;
    Event<const Properties&> RoomPropertiesChanged;
    Event<const RealtimePlayer&> PlayerPropertiesChanged;
    Event<const RoomCall&> CallReceived;
};

}  // namespace quenrel
