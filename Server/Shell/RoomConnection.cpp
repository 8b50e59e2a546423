#include "Server/Shell/RoomConnection.h"

namespace quenrel::server {

RoomConnection::RoomConnection(std::shared_ptr<Wire> wire, std::string address, Loop& loop, SharedRooms& rooms)
    : Connection(std::move(wire), std::move(address)), _loop(loop), _rooms(rooms), _heard(loop.Now()) {}

RoomConnection::~RoomConnection() { Leave(); }

Rooms::Admission RoomConnection::Enter(const Rooms::Origin& origin, std::string handshake) {
    _handshake = std::move(handshake);
    const Rooms::Admission admission =
        _rooms.Use(_loop.owedFlushes, [&](Rooms& rooms) { return rooms.Connect(origin, *this, _heard); });
    _id = admission.id;
    return admission;
}

void RoomConnection::OnBytes(std::string_view bytes) {
    _heard = _loop.Now();
    _pinged = false;
    try {
        while (!IsClosing()) {
            const std::optional<FrameReader::Frame> frame = _reader.Read(bytes);
            if (!frame) break;
            Take(*frame);
        }
        const int others = std::exchange(_reader.others, 0);
        if (others > 0) Tell([&](Rooms& rooms) { rooms.CountOthers(_id, others, _heard); });
    } catch (const FrameReader::Fault& fault) {
        End(fault.code, fault.reason);
    }
}

void RoomConnection::Take(const FrameReader::Frame& frame) {
    if (frame.opcode == Opcode::Text) {
        Tell([&](Rooms& rooms) { rooms.Receive(_id, frame.payload, _heard); });
    } else if (frame.opcode == Opcode::Ping) {
        SendControl(Opcode::Pong, frame.payload);
    } else if (frame.opcode == Opcode::Close) {
        OnEnd();
    }
}

void RoomConnection::Tell(auto work) {
    _rooms.Use(_loop.owedFlushes, work);
    if (_dismissed) BeginClosing(_heard, kGoneAfterSilence);
}

void RoomConnection::OnEnd() { End(CloseCode::Normal, "Goodbye"); }
void RoomConnection::OnStopping() { End(CloseCode::GoingAway, "The server is stopping"); }

void RoomConnection::CheckTime(UnixMillis now) {
    if (now - _heard >= kGoneAfterSilence) {
        End(CloseCode::GoingAway, "Silent for too long");
    } else if (now - _heard >= kPingAfterSilence && !std::exchange(_pinged, true)) {
        SendControl(Opcode::Ping, "");
    }
}

void RoomConnection::Leave() {
    if (_id) _rooms.Use(_loop.owedFlushes, [&](Rooms& rooms) { rooms.Disconnect(std::exchange(_id, 0), _loop.Now()); });
}

void RoomConnection::End(CloseCode code, std::string_view reason) {
    Leave();
    SendControl(Opcode::Close, ClosePayload(code, reason));
    BeginClosing(_loop.Now(), kGoneAfterSilence);
}

void RoomConnection::SendControl(Opcode opcode, std::string_view payload) {
    if (wire->Queue(FrameHead(opcode, payload.size()), payload)) _loop.owedFlushes.push_back(wire);
}

void RoomConnection::Send(std::string_view frame) {
    if (!_handshake.empty()) _rooms.Queue(wire, std::exchange(_handshake, {}), "");
    _rooms.Queue(wire, FrameHead(Opcode::Text, frame.size()), frame);
}

void RoomConnection::Close(CloseCode code, std::string_view reason) {
    const std::string payload = ClosePayload(code, reason);
    _rooms.Queue(wire, FrameHead(Opcode::Close, payload.size()), payload);
    wire->Finish();
    _dismissed = true;
}

}  // namespace quenrel::server
