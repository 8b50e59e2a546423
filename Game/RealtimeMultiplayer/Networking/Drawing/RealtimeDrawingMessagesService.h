// The small, frequent messages of a match. Outside a room, sending does nothing at all. A message that speaks for
// another player than its `sender` is dropped. Stats, undo and finished strokes also reach the store.
#pragma once

#include <span>

#include "Engine/Base/Color.h"
#include "Engine/Base/Math.h"
#include "Game/RealtimeMultiplayer/Networking/Drawing/RealtimeDrawingStateStore.h"
#include "Game/RealtimeMultiplayer/Networking/Drawing/RealtimeRpcSender.h"

namespace quenrel {

enum class LineDrawnType;

class RealtimeDrawingMessagesService {
public:
    RealtimeDrawingMessagesService(RealtimeRpcSender& sender, RealtimeDrawingStateStore& store)
        : _rpcSender(sender), _stateStore(store) {}

    void SendEmoji(int emojiId);
    void SendProgress(float value);
    void SendDrawStats(DrawStatsDTO stats);
    void SendBeginLine(Vec3 point, float width, Color color, const std::string& sortingLayer, int sortingOrder,
                       int stepIndex, LineDrawnType lineType);
    void SendAppendLine(std::span<const float> xs, std::span<const float> ys);  // a few points: it must fit one call
    void SendEndLine();
    void SendRemoveLine();
    std::vector<bool> wasKept;  // each stroke that we drew since we came; if not, nobody else has it

    void HandleReceiveEmoji(int player, int emojiId, int sender);
    void HandleReceiveProgress(int player, double value, int sender);
    void HandleReceiveDrawStats(std::string_view json, int sender);
    void HandleReceiveBeginLine(std::string_view json, int sender);
    void HandleReceiveAppendLine(std::string_view json, int sender);
    void HandleReceiveEndLine(int player, int sender);
    void HandleReceiveRemoveLine(int player, std::optional<uint32_t> stroke, int sender);

    Event<int, int> OnEmojiReceived;
    Event<int, float> OnProgressReceived;
    Event<const DrawStatsDTO&> OnDrawStatsReceived;
    Event<const BeginLineData&> OnBeginLineReceived;
    Event<const AppendLineData&> OnAppendLineReceived;
    Event<int> OnEndLineReceived;
    Event<int, const FinalStrokeData*> OnRemoveLineReceived;  // with the finished stroke that it takes, if there is one

private:
    RealtimeRpcSender& _rpcSender;
    RealtimeDrawingStateStore& _stateStore;
};

}  // namespace quenrel
