// A returning player asks the master for all that has been drawn, and gets it in chunks.
#pragma once

#include <deque>

#include "Game/RealtimeMultiplayer/Networking/Drawing/Chunks.h"
#include "Game/RealtimeMultiplayer/Networking/Drawing/RealtimeDrawingStateStore.h"
#include "Game/RealtimeMultiplayer/Networking/Drawing/RealtimeRpcSender.h"

namespace quenrel {

class RealtimeSnapshotTransferService {
public:
    static constexpr size_t SafeChunkChars = 200;
    static constexpr int kMostChunks = 65'536;  // 240 strokes have about 3,000
    static constexpr float SnapshotRequestCooldownSeconds = 15;

    RealtimeSnapshotTransferService(RealtimeRpcSender& sender, const RealtimeDrawingStateStore& store)
        : _sender(sender), _store(store) {}

    // Within the cooldown of this room's last request it leaves when that is over. A master who goes without having
    // answered is followed by the next.
    void RequestSnapshotFromMaster();
    bool IsMissing() const { return _isSnapshotMissing && !_sender.client.IsMasterClient(); }
    // They count only while our request is open, and only from the player who was asked or the present master.
    void HandleReceiveSnapshotChunk(std::string_view json, int sender);
    Event<const RealtimeDrawingSnapshotDto&> OnSnapshotReceived;  // without the strokes and stats that weren't sound

    void HandleReceiveSnapshotRequest(int requesterActor, int sender);  // answered by the next Update

    void Update();  // once a frame
    void Clear();

private:
    // The server shuts out whoever floods it, so nobody may get the master to do that. The snapshots of a real match
    // leave at once; what goes beyond them trickles.
    static constexpr double kChunksAtOnce = 10'000, kChunksASecond = 350;

    struct Answer {
        std::optional<double> writtenAt;
        std::deque<std::string> unsent;
    };

    void AskIfDue();
    std::deque<std::string> WriteSnapshotFor(int targetActorNumber);
    void SendSnapshotTo(int targetActorNumber, Answer& answer);

    RealtimeRpcSender& _sender;
    const RealtimeDrawingStateStore& _store;

    bool _isSnapshotMissing = false;
    int _askedActor = 0;  // 0 while no request is open
    double _lastSnapshotRequestTime = -999;
    std::string _lastSnapshotRequestRoomName;
    ChunkAccumulator _incoming{kMostChunks};

    std::map<int, Answer> _answers;  // by the actor who asked
    TransferTicks _ticks;
    double _allowance = kChunksAtOnce;
};

}  // namespace quenrel
