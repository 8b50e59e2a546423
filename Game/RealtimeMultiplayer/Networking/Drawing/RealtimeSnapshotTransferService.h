// Who comes back has missed what the others drew, and the others what was drawn into the broken connection. So both
// ask, and are told all of it anew: by the player who drew it, since nobody else is believed about who is here, and of
// who is away by the master.
#pragma once

#include "Game/RealtimeMultiplayer/Networking/Drawing/Chunks.h"
#include "Game/RealtimeMultiplayer/Networking/Drawing/RealtimeDrawingStateStore.h"
#include "Game/RealtimeMultiplayer/Networking/Drawing/RealtimeRpcSender.h"

namespace quenrel {

class RealtimeSnapshotTransferService {
public:
    static constexpr size_t SafeChunkChars = 200;
    static constexpr int kMostChunks = 16'384;  // 60 strokes have about 800
    static constexpr float SnapshotRequestCooldownSeconds = 15;

    RealtimeSnapshotTransferService(RealtimeRpcSender& sender, const RealtimeDrawingStateStore& store)
        : _sender(sender), _store(store) {}

    void Ask(int player);  // what is known of their drawing may be out of date
    bool IsMissing() const;
    void HandleReceiveSnapshotChunk(std::string_view json, const RealtimePlayer& sender);
    Event<const RealtimeDrawingSnapshotDto&> OnSnapshotReceived;  // without what wasn't sound

    void HandleReceiveSnapshotRequest(int player, const RealtimePlayer& sender);  // answered by the next Update

    void Update();  // once a frame
    void DropFrom(int player) { _incoming.DropFrom(player); }
    void Clear();

private:
    static constexpr int kEverybody = 0;
    static constexpr double kSecondsBetweenAnswers = 10;  // to one seat, about one player
    // The server shuts out whoever floods it, so nobody may get us to do that.
    static constexpr double kChunksAtOnce = 5000, kChunksASecond = 350;

    struct Question {
        bool isOpen = false;
        int actor = -1;  // who was asked
        double askedAt = -999;
    };
    struct Answer {
        int actor = 0;  // who gets it; 0 once it has left
        double askedAt = 0, sentAt = -999;
    };

    int ActorToAsk(const RealtimePlayer& player) const;
    void AskIfDue(int player, Question& question);
    void AnswerIfDue();
    bool MayTellOf(int player) const;
    bool IsDue(int player, const Answer& answer) const;
    void Tell(int actor, int player);

    RealtimeRpcSender& _sender;
    const RealtimeDrawingStateStore& _store;

    std::map<int, Question> _questions;  // by the player whose drawing it is
    ChunkAccumulator _incoming{kMostChunks};

    std::map<std::pair<int, int>, Answer> _answers;  // by the seat that asked, and whose drawing it wants
    TransferTicks _ticks;
    double _allowance = kChunksAtOnce;
};

}  // namespace quenrel
