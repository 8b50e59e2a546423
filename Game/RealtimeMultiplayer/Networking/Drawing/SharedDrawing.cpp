#include "Game/RealtimeMultiplayer/Networking/Drawing/SharedDrawing.h"

#include "Engine/Base/Text.h"
#include "Game/RealtimeMultiplayer/Networking/Drawing/PeerRecords.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/IRealtimeMultiplayerService.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeFinalStrokeTrafficOptimizer.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeProtocol.h"

namespace quenrel {

namespace {

using Optimizer = RealtimeFinalStrokeTrafficOptimizer;

std::optional<int> AsInt(const RoomValue& value) {
    const int64_t* number = std::get_if<int64_t>(&value);
    return number && std::in_range<int>(*number) ? std::optional(static_cast<int>(*number)) : std::nullopt;
}

std::optional<double> AsNumber(const RoomValue& value) {
    if (const double* number = std::get_if<double>(&value)) return *number;
    return AsInt(value);
}

template <class... Args>
void PassOn(Event<Args...>& from, Event<Args...>& to) {
    from.Subscribe(&to, [&to](Args... args) { to.Raise(args...); });
}

}  // namespace

SharedDrawing::SharedDrawing(IRealtimeMultiplayerService& service, RoomClient& client,
                             std::function<bool()> canSendRoomRpc)
    : sender(client, std::move(canSendRoomRpc)), _service(service) {
    PassOn(messages.OnEmojiReceived, service.OnEmojiReceived);
    PassOn(messages.OnProgressReceived, service.OnProgressReceived);
    PassOn(messages.OnDrawStatsReceived, service.OnDrawStatsReceived);
    PassOn(messages.OnBeginLineReceived, service.OnBeginLineReceived);
    PassOn(messages.OnAppendLineReceived, service.OnAppendLineReceived);
    PassOn(messages.OnEndLineReceived, service.OnEndLineReceived);
    PassOn(messages.OnRemoveLineReceived, service.OnRemoveLineReceived);
    PassOn(messages.OnFinalStrokeReceived, service.OnFinalStrokeReceived);
    PassOn(plans.OnPlanReceived, service.OnFinalAnimationPlanReceived);
    strokes.OnStrokeReceived.Subscribe(this, &SharedDrawing::OnStrokeReceived);
    snapshots.OnSnapshotReceived.Subscribe(this, &SharedDrawing::OnSnapshotReceived);
    client.JoinedRoom.Subscribe(this, [this] { RunSafe(UpdateWhileInRoom(), "Tending a room's transfers"); });
}

Task<> SharedDrawing::UpdateWhileInRoom() {
    while (sender.client.InRoom()) {
        strokes.DropExpired();
        plans.DropExpired();
        snapshots.Update();
        co_await NextFrame{};
    }
}

void SharedDrawing::Clear() {
    strokes.Clear();
    plans.Clear();
    snapshots.Clear();
    store.Clear();
}

// --- calls -------------------------------------------------------------------------------------------------------

void SharedDrawing::Receive(const RoomCall& call) {
    if (call.Arguments.empty()) return;
    if (const std::string* json = std::get_if<std::string>(&call.Arguments.front())) {
        ReceiveText(call.Method, *json, call.Sender->ActorNumber);
    } else {
        ReceiveNumbers(call.Method, call.Arguments, call.Sender->ActorNumber);
    }
}

void SharedDrawing::ReceiveText(std::string_view method, std::string_view json, int from) {
    using namespace RealtimeCalls;
    if (method == FinalStroke) return messages.HandleReceiveFinalStroke(json, from);  // the one that has no limit
    if (json.size() > RealtimeLimits::MaxRpcBytes) return;
    if (method == AppendLine) return messages.HandleReceiveAppendLine(json, from);
    if (method == BeginLine) return messages.HandleReceiveBeginLine(json, from);
    if (method == DrawStats) return messages.HandleReceiveDrawStats(json, from);
    if (method == FinalStrokeChunk) return strokes.HandleReceiveChunk(json, from);
    if (method == FinalAnimationPlanChunk) return plans.HandleReceiveChunk(json, from);
    if (method == DrawingSnapshotChunk) return snapshots.HandleReceiveSnapshotChunk(json, from);
}

void SharedDrawing::ReceiveNumbers(std::string_view method, const std::vector<RoomValue>& arguments, int from) {
    using namespace RealtimeCalls;
    const std::optional<int> actor = AsInt(arguments.front());
    if (!actor) return;
    if (method == EndLine) return messages.HandleReceiveEndLine(*actor, from);
    if (method == RemoveLine) return messages.HandleReceiveRemoveLine(*actor, from);
    if (method == DrawingSnapshotRequest) return snapshots.HandleReceiveSnapshotRequest(*actor, from);
    if (arguments.size() < 2) return;
    if (const auto emoji = AsInt(arguments[1]); emoji && method == Emoji) {
        messages.HandleReceiveEmoji(*actor, *emoji, from);
    } else if (const auto value = AsNumber(arguments[1]); value && method == Progress) {
        messages.HandleReceiveProgress(*actor, *value, from);
    }
}

// --- finished strokes --------------------------------------------------------------------------------------------

void SharedDrawing::SendFinalStroke(FinalStrokeData stroke) {
    if (stroke.actorNumber <= 0) stroke.actorNumber = sender.LocalActorNumber();
    if (IsBlank(stroke.playerId)) stroke.playerId = _service.GetLocalRealtimePlayerId();
    if (!IsSound(stroke)) return;  // nobody would take it
    stroke = Optimizer::SimplifyFinalStroke(std::move(stroke));
    store.AddFinalStroke(stroke.actorNumber, stroke);
    strokes.Send(stroke);
}

void SharedDrawing::OnStrokeReceived(int actorNumber, const FinalStrokeData& received) {
    FinalStrokeData stroke = Optimizer::SimplifyFinalStroke(received);
    if (std::string id; IsBlank(stroke.playerId) && _service.TryGetPlayerRealtimeId(actorNumber, id)) {
        stroke.playerId = id.size() <= kLongestPeerName ? id : "";
    }
    store.AddFinalStroke(actorNumber, stroke);
    _service.OnFinalStrokeReceived.Raise(stroke);
}

void SharedDrawing::OnSnapshotReceived(const RealtimeDrawingSnapshotDto& snapshot) {
    if (!store.ApplySnapshot(snapshot)) return;
    if (_service.OnDrawingSnapshotApplied.HasSubscribers()) _service.OnDrawingSnapshotApplied.Raise(BuildSnapshot());
    for (const DrawStatsDTO& stats : snapshot.stats) {
        if (stats.actorNumber > 0) _service.OnDrawStatsReceived.Raise(stats);
    }
}

}  // namespace quenrel
