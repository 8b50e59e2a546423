// A player's WebSocket: carries frames to the rooms and back, and notices when the player has fallen silent.
#pragma once

#include "Server/Shell/SharedRooms.h"
#include "Server/Shell/WebSocket.h"

namespace quenrel::server {

class RoomConnection final : public Connection, IRoomsPeer {
public:
    RoomConnection(std::shared_ptr<Wire> wire, std::string address, Loop& loop, SharedRooms& rooms);
    ~RoomConnection() override;

    // Sends the handshake and the welcome. Nothing is sent to whom the rooms don't admit.
    Rooms::Admission Enter(const Rooms::Origin& origin, std::string handshake);

    void OnBytes(std::string_view bytes) override;
    void OnEnd() override;
    void OnStopping() override;

private:
    void CheckTime(UnixMillis now) override;
    void Take(const FrameReader::Frame& frame);
    void Tell(auto work);  // the rooms, which may close us for it
    void Leave();
    void End(CloseCode code, std::string_view reason);
    void SendControl(Opcode opcode, std::string_view payload);

    // From the rooms, under their lock and on any thread.
    void Send(std::string_view frame) override;
    void Close(CloseCode code, std::string_view reason) override;

    Loop& _loop;
    SharedRooms& _rooms;
    Rooms::ConnectionId _id = 0;
    std::string _handshake;  // goes before the first frame
    std::atomic<bool> _dismissed = false;
    FrameReader _reader;
    UnixMillis _heard;
    bool _pinged = false;
};

}  // namespace quenrel::server
