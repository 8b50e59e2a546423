// The small, frequent messages of a match. Outside a room, sending does nothing at all. A message that speaks for
// another actor than its `sender` is dropped. Stats, undo and finished strokes also reach the store.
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
    void SendBeginLine(Vec3 point, float width, Color color, int actorNumber, const std::string& sortingLayer,
                       int sortingOrder, int stepIndex, LineDrawnType lineType);
    void SendAppendLine(std::span<const float> xs, std::span<const float> ys);  // a few points: it must fit one call
    void SendEndLine(int actorNumber);
    void SendRemoveLine(int actorNumber);
    void RepeatOwnUndos();

    void HandleReceiveEmoji(int actorNumber, int emojiId, int sender);
    void HandleReceiveProgress(int actorNumber, double value, int sender);
    void HandleReceiveDrawStats(std::string_view json, int sender);
    void HandleReceiveBeginLine(std::string_view json, int sender);
    void HandleReceiveAppendLine(std::string_view json, int sender);
    void HandleReceiveEndLine(int actorNumber, int sender);
    void HandleReceiveRemoveLine(int actorNumber, std::optional<uint32_t> stroke, int sender);
    void HandleReceiveFinalStroke(std::string_view json, int sender);  // from a game that doesn't send it in chunks

    // The first int is the actor. In the three records of RealtimeMessages.h it may be 0.
    Event<int, int> OnEmojiReceived;
    Event<int, float> OnProgressReceived;
    Event<const DrawStatsDTO&> OnDrawStatsReceived;
    Event<const BeginLineData&> OnBeginLineReceived;
    Event<const AppendLineData&> OnAppendLineReceived;
    Event<int> OnEndLineReceived;
    Event<int, const FinalStrokeData*> OnRemoveLineReceived;  // with the finished stroke that it takes, if there is one
    Event<const FinalStrokeData&> OnFinalStrokeReceived;

private:
    RealtimeRpcSender& _rpcSender;
    RealtimeDrawingStateStore& _stateStore;
};

}  // namespace quenrel
