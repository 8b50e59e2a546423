// Sends calls while there is a room to send them to. What can't be sent is lost with a warning; nothing throws.
#pragma once

#include <functional>

#include "Game/RealtimeMultiplayer/Networking/Client/RoomClient.h"

namespace quenrel {

class RealtimeRpcSender {
public:
    RealtimeRpcSender(RoomClient& client, std::function<bool()> gate) : client(client), _gate(std::move(gate)) {}

    bool CanSendRoomRpc() const { return _gate(); }
    void SendJsonToOthers(std::string_view method, std::string json);  // too long a text is dropped, not cut
    void SendToOthers(std::string_view method, const std::vector<RoomValue>& arguments);

    int LocalNumber() const { return client.LocalPlayer().Number; }

    RoomClient& client;

private:
    std::function<bool()> _gate;
};

}  // namespace quenrel
