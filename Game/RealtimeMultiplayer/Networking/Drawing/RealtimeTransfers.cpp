#include "Game/RealtimeMultiplayer/Networking/Drawing/RealtimeTransfers.h"

#include <fmt/format.h>

#include "Game/GuidedDrawing/FinalAnimation/FinalDrawingAnimationPlan.h"
#include "Game/RealtimeMultiplayer/Networking/Drawing/PeerRecords.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeChunks.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeFinalStrokeTrafficOptimizer.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeProtocol.h"

namespace quenrel {

namespace {

bool IsALine(const FinalStrokeData& stroke) { return RealtimeFinalStrokeTrafficOptimizer::GetPointCount(stroke) >= 2; }

}  // namespace

ChunkedTransfer::ChunkedTransfer(RealtimeRpcSender& sender, const char* what, const char* method)
    : _sender(sender),
      _what(what),
      _method(method),
      _parseComplaint(fmt::format("[RTM] Failed to parse {} chunk: ", what)) {}

void ChunkedTransfer::SendText(int actorNumber, std::string_view record) {
    if (!_sender.CanSendRoomRpc()) return;
    const RealtimeFinalStrokeChunkDto chunk{.actorNumber = actorNumber,
                                            .transferId = fmt::format("{}_{}", actorNumber, _ticks.Next())};
    for (std::string& text : WriteChunks(chunk, record, SafeChunkChars)) {
        if (!_sender.client.CallOthers(_method, {std::move(text)})) {
            return LogWarning(fmt::format("[RTM] {} chunk send failed: the client refused it", _what));
        }
    }
}

std::string ChunkedTransfer::TakeChunk(std::string_view json, int sender) {
    auto chunk = ReadPeerRecord<RealtimeFinalStrokeChunkDto>(json, _parseComplaint);
    if (!chunk || chunk->actorNumber != sender) return {};
    return _incoming.Add(sender, std::move(*chunk)).value_or("");
}

// --- strokes -----------------------------------------------------------------------------------------------------

RealtimeFinalStrokeTransfer::RealtimeFinalStrokeTransfer(RealtimeRpcSender& sender)
    : ChunkedTransfer(sender, "FinalStroke", RealtimeCalls::FinalStrokeChunk) {}

void RealtimeFinalStrokeTransfer::Send(const FinalStrokeData& stroke) {
    if (stroke.actorNumber > 0 && IsALine(stroke)) SendText(stroke.actorNumber, ToJson(stroke));
}

void RealtimeFinalStrokeTransfer::HandleReceiveChunk(std::string_view json, int sender) {
    auto stroke =
        ReadPeerRecord<FinalStrokeData>(TakeChunk(json, sender), "[RTM] Failed to rebuild FinalStroke from chunks: ");
    if (!stroke || (stroke->actorNumber > 0 && stroke->actorNumber != sender)) return;
    stroke->actorNumber = sender;
    if (IsALine(*stroke) && IsSound(*stroke)) OnStrokeReceived.Raise(sender, *stroke);
}

// --- plans -------------------------------------------------------------------------------------------------------

RealtimeFinalAnimationPlanTransfer::RealtimeFinalAnimationPlanTransfer(RealtimeRpcSender& sender)
    : ChunkedTransfer(sender, "FinalAnimationPlan", RealtimeCalls::FinalAnimationPlanChunk) {}

void RealtimeFinalAnimationPlanTransfer::Send(int actorNumber, const FinalDrawingAnimationPlan* plan) {
    if (plan) SendText(actorNumber, ToJson(*plan));
}

void RealtimeFinalAnimationPlanTransfer::HandleReceiveChunk(std::string_view json, int sender) {
    const auto plan = ReadPeerRecord<FinalDrawingAnimationPlan>(
        TakeChunk(json, sender), "[RTM] Failed to rebuild FinalAnimationPlan from chunks: ");
    if (plan && IsSound(*plan)) OnPlanReceived.Raise(sender, *plan);
}

}  // namespace quenrel
