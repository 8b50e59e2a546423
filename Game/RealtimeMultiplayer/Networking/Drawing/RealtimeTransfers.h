// Finished strokes and animation plans go to all others in chunks. A transfer that stops is never taken up again.
#pragma once

#include "Game/DrawScripts/Strokes/FinalStrokeData.h"
#include "Game/GuidedDrawing/FinalAnimation/FinalDrawingAnimationPlan.h"
#include "Game/RealtimeMultiplayer/Networking/Drawing/Chunks.h"
#include "Game/RealtimeMultiplayer/Networking/Drawing/RealtimeRpcSender.h"

namespace quenrel {

// What the two kinds share: a player's text on its way to the others.
class ChunkedTransfer {
public:
    static constexpr size_t SafeChunkChars = 160;
    static constexpr int kMostChunks = 4096;  // a stroke of 500 points has 65

    void DropExpired() { _incoming.DropExpired(); }
    void Clear() { _incoming.Clear(); }

protected:
    ChunkedTransfer(RealtimeRpcSender& sender, const char* what, const char* method);

    void SendText(std::string_view record);
    std::string TakeChunk(std::string_view json, int sender);  // empty until a transfer is whole

private:
    RealtimeRpcSender& _sender;
    const char* _what;  // in warnings
    const char* _method;
    const std::string _parseComplaint;
    TransferTicks _ticks;
    ChunkAccumulator _incoming{kMostChunks};
};

class RealtimeFinalStrokeTransfer : public ChunkedTransfer {
public:
    explicit RealtimeFinalStrokeTransfer(RealtimeRpcSender& sender);

    void Send(const FinalStrokeData& stroke) { SendText(ToJson(stroke)); }
    void HandleReceiveChunk(std::string_view json, int sender) { HandleReceiveWhole(TakeChunk(json, sender), sender); }
    void HandleReceiveWhole(std::string_view json, int sender);  // from a game that doesn't send it in chunks

    Event<int, const FinalStrokeData&> OnStrokeReceived;  // sound, and the sender's own
};

class RealtimeFinalAnimationPlanTransfer : public ChunkedTransfer {
public:
    explicit RealtimeFinalAnimationPlanTransfer(RealtimeRpcSender& sender);

    void Send(const FinalDrawingAnimationPlan& plan) { SendText(ToJson(plan)); }
    void HandleReceiveChunk(std::string_view json, int sender);

    Event<int, const FinalDrawingAnimationPlan&> OnPlanReceived;
};

}  // namespace quenrel
