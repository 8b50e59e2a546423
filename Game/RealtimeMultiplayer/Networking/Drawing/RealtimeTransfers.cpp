/*
 * Carries finished strokes and animation plans between players as JSON cut into chunks. Sending
 * turns a record into text and calls the others once per chunk. Receiving gathers a sender's
 * chunks until the text is whole, then reads it, checks it and raises an event. Strokes can also
 * arrive whole, and take the same last step.
 */
#include "Game/RealtimeMultiplayer/Networking/Drawing/RealtimeTransfers.h"

#include <fmt/format.h>

#include "Game/RealtimeMultiplayer/Networking/Drawing/PeerRecords.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeChunks.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeProtocol.h"

namespace quenrel {

ChunkedTransfer::ChunkedTransfer(RealtimeRpcSender& sender, const char* what, const char* method)
    : _sender(sender),
      _what(what),
      _method(method),
      _parseComplaint(fmt::format("[RTM] Failed to parse {} chunk: ", what)) {}

void ChunkedTransfer::SendText(std::string_view record) {
    if (!_sender.CanSendRoomRpc()) return;
    const int self = _sender.LocalNumber();
    // The id joins the sender's number and a tick, as in "2_17" for player 2, so that chunks of
    // one record aren't mixed with those of the next.
    const RealtimeFinalStrokeChunkDto chunk{.actorNumber = self,
                                            .transferId = fmt::format("{}_{}", self, _ticks.Next())};
    for (std::string& text : WriteChunks(chunk, record, SafeChunkChars)) {
        if (!_sender.client.CallOthers(_method, {std::move(text)})) {
            // One refused chunk leaves a hole that no later one fills, so the rest isn't sent.
            return LogWarning(fmt::format("[RTM] {} chunk send failed: the client refused it", _what));
        }
    }
}

std::string ChunkedTransfer::TakeChunk(std::string_view json, int sender) {
    auto chunk = ReadPeerRecord<RealtimeFinalStrokeChunkDto>(json, _parseComplaint);
    // A chunk that names another player is dropped before it is gathered, so it can't get into
    // that player's transfers.
    if (!chunk || chunk->actorNumber != sender) return {};
    return _incoming.Add(sender, std::move(*chunk)).value_or("");
}

// --- strokes -----------------------------------------------------------------------------------------------------

RealtimeFinalStrokeTransfer::RealtimeFinalStrokeTransfer(RealtimeRpcSender& sender)
    : ChunkedTransfer(sender, "FinalStroke", RealtimeCalls::FinalStrokeChunk) {}

void RealtimeFinalStrokeTransfer::HandleReceiveWhole(std::string_view json, int sender) {
    const auto stroke = ReadOwn<FinalStrokeData>(json, sender, "[RTM] Failed to rebuild FinalStroke: ");
    if (stroke) OnStrokeReceived.Raise(sender, *stroke);
}

// --- plans -------------------------------------------------------------------------------------------------------

RealtimeFinalAnimationPlanTransfer::RealtimeFinalAnimationPlanTransfer(RealtimeRpcSender& sender)
    : ChunkedTransfer(sender, "FinalAnimationPlan", RealtimeCalls::FinalAnimationPlanChunk) {}

void RealtimeFinalAnimationPlanTransfer::HandleReceiveChunk(std::string_view json, int sender) {
    const auto plan = ReadPeerRecord<FinalDrawingAnimationPlan>(
        TakeChunk(json, sender), "[RTM] Failed to rebuild FinalAnimationPlan from chunks: ");
    // Soundness is a matter of the whole plan, so it is checked here and not chunk by chunk.
    if (plan && IsSound(*plan)) OnPlanReceived.Raise(sender, *plan);
}

}  // namespace quenrel
