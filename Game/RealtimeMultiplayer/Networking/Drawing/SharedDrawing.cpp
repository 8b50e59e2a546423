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

// Of the stroke that an undo means.
std::optional<uint32_t> AsName(const std::vector<RoomValue>& arguments) {
    const int64_t* name = arguments.size() < 2 ? nullptr : std::get_if<int64_t>(&arguments[1]);
    return name && std::in_range<uint32_t>(*name) ? std::optional(static_cast<uint32_t>(*name)) : std::nullopt;
}

std::string IdOf(const RealtimePlayer& player) {
    const std::string id = PropertyText(player.CustomProperties, PlayerKeys::PlayerId);
    return id.size() <= kLongestPeerName ? id : "";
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
    PassOn(messages.OnBeginLineReceived, service.OnBeginLineReceived);
    PassOn(messages.OnAppendLineReceived, service.OnAppendLineReceived);
    PassOn(messages.OnEndLineReceived, service.OnEndLineReceived);
    PassOn(messages.OnRemoveLineReceived, service.OnRemoveLineReceived);
    PassOn(messages.OnFinalStrokeReceived, service.OnFinalStrokeReceived);
    strokes.OnStrokeReceived.Subscribe(this, &SharedDrawing::OnStrokeReceived);
    snapshots.OnSnapshotReceived.Subscribe(this, &SharedDrawing::OnSnapshotReceived);
    messages.OnDrawStatsReceived.Subscribe(this, &SharedDrawing::OnStatsReceived);
    plans.OnPlanReceived.Subscribe(this, &SharedDrawing::OnPlanReceived);
    PassOn(seats.Taken, service.OnSeatTaken);
    client.JoinedRoom.Subscribe(this, &SharedDrawing::OnJoinedRoom);
    client.LeftRoom.Subscribe(this, &SharedDrawing::OnLeftRoom);
    client.RoomPropertiesChanged.Subscribe(this, [this](const Properties&) { NoteBeginOfMatch(); });
    client.PlayerEntered.Subscribe(this, &SharedDrawing::Seat);
    client.PlayerPropertiesChanged.Subscribe(
        this, [this](const RealtimePlayer& player) { seats.Learn(player.ActorNumber, IdOf(player)); });
    client.PlayerLeft.Subscribe(this, [this](const RealtimePlayer& player) { seats.Leave(player.ActorNumber); });
}

// --- coming and going ------------------------------------------------------------------------------------------------

void SharedDrawing::OnJoinedRoom() {
    const RealtimeRoom& room = *sender.client.CurrentRoom();
    const bool isBack = room.Name == _roomName && seats.CanGoOnAs(sender.LocalActorNumber());
    if (isBack) {
        store.KeepWhatOthersDrew();  // our pen may have been lifted since
        Seat(sender.client.LocalPlayer());
    } else {
        store.Clear();
        seats.Open(room.MaxPlayers);
        _roomName = room.Name;
        _hasBegun = false;
    }
    // Friends who had left may be back too. They get their seats before anybody who is new.
    for (const bool isKnown : {true, false}) {
        for (const auto& [actor, player] : room.Players) {
            if (seats.Knows(IdOf(player)) == isKnown) Seat(player);
        }
    }
    NoteBeginOfMatch();
    RunSafe(UpdateWhileInRoom(), "Tending a room's transfers");
}

// Once, whatever is written into the room later. What was scribbled in the lobby is no part of the picture.
void SharedDrawing::NoteBeginOfMatch() {
    const RealtimeRoom* room = sender.client.CurrentRoom();
    if (_hasBegun || !room || !IsPropertyTrue(room->CustomProperties, RoomKeys::Go)) return;
    _hasBegun = true;
    seats.ForgetAbsent();
    store.Clear();
}

void SharedDrawing::Seat(const RealtimePlayer& player) {
    const std::string key = PropertyText(player.CustomProperties, PlayerKeys::ReturnKey);
    if (player.ActorNumber == sender.LocalActorNumber()) return seats.EnterSelf(player.ActorNumber, IdOf(player), key);
    seats.Enter(player.ActorNumber, IdOf(player), player.NickName, key);
}

// What has been seen stays, for a return into a room where nobody may be left who knows it.
void SharedDrawing::OnLeftRoom() {
    DropTransfers();
    store.KeepWhatOthersDrew();
    seats.LeaveAll();
}

Task<> SharedDrawing::UpdateWhileInRoom() {
    while (sender.client.InRoom()) {
        strokes.DropExpired();
        plans.DropExpired();
        snapshots.Update();
        co_await NextFrame{};
    }
}

void SharedDrawing::DropTransfers() {
    strokes.Clear();
    plans.Clear();
    snapshots.Clear();
}

void SharedDrawing::Clear() {
    DropTransfers();
    store.Clear();
    _roomName.clear();
}

// --- calls -------------------------------------------------------------------------------------------------------

void SharedDrawing::Receive(const RoomCall& call) {
    using namespace RealtimeCalls;
    if (call.Arguments.empty()) return;
    const int from = call.Sender->ActorNumber;
    const auto isOneOf = [&call](auto... methods) { return ((call.Method == methods) || ...); };
    if (isOneOf(BeginLine, FinalStroke, FinalStrokeChunk)) seats.BeginToDraw(from);
    if (!seats.Sits(from) && !isOneOf(DrawingSnapshotRequest, DrawingSnapshotChunk)) return;
    if (const std::string* json = std::get_if<std::string>(&call.Arguments.front())) {
        ReceiveText(call.Method, *json, from);
    } else {
        ReceiveNumbers(call.Method, call.Arguments, from);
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
    if (method == RemoveLine) return messages.HandleReceiveRemoveLine(*actor, AsName(arguments), from);
    if (method == DrawingSnapshotRequest) return snapshots.HandleReceiveSnapshotRequest(*actor, from);
    if (arguments.size() < 2) return;
    if (const auto emoji = AsInt(arguments[1]); emoji && method == Emoji) {
        messages.HandleReceiveEmoji(*actor, *emoji, from);
    } else if (const auto value = AsNumber(arguments[1]); value && method == Progress) {
        messages.HandleReceiveProgress(*actor, *value, from);
    }
}

// --- finished strokes --------------------------------------------------------------------------------------------

bool SharedDrawing::SendFinalStroke(FinalStrokeData stroke) {
    NoteBeginOfMatch();  // who starts it draws before the server has confirmed that
    if (stroke.actorNumber <= 0) stroke.actorNumber = sender.LocalActorNumber();
    if (IsBlank(stroke.playerId)) stroke.playerId = _service.GetLocalRealtimePlayerId();
    if (!IsSound(stroke)) return true;  // nobody would take it
    stroke = Optimizer::SimplifyFinalStroke(std::move(stroke));
    const bool isPainted = store.AddFinalStroke(stroke.actorNumber, stroke);
    strokes.Send(stroke);
    return isPainted;
}

void SharedDrawing::OnStrokeReceived(int actorNumber, const FinalStrokeData& received) {
    FinalStrokeData stroke = Optimizer::SimplifyFinalStroke(received);
    if (std::string id; IsBlank(stroke.playerId) && _service.TryGetPlayerRealtimeId(actorNumber, id)) {
        stroke.playerId = id.size() <= kLongestPeerName ? id : "";
    }
    const int revision = store.Revision();
    stroke.isPlain = !store.AddFinalStroke(actorNumber, stroke);
    // Pages show what is kept, and no second version of it.
    if (store.Revision() != revision) _service.OnFinalStrokeReceived.Raise(stroke);
}

void SharedDrawing::OnSnapshotReceived(const RealtimeDrawingSnapshotDto& snapshot) {
    if (!ApplySnapshot(snapshot)) return;
    if (_service.OnDrawingSnapshotApplied.HasSubscribers()) _service.OnDrawingSnapshotApplied.Raise(BuildSnapshot());
    for (const DrawStatsDTO& stats : snapshot.stats) {
        if (stats.actorNumber > 0) _service.OnDrawStatsReceived.Raise(stats);
    }
}

bool SharedDrawing::ApplySnapshot(const RealtimeDrawingSnapshotDto& snapshot) {
    for (const RealtimeFinalStrokeSnapshotItemDto& item : snapshot.strokes) {
        seats.Recall(item.actorNumber, item.stroke.playerId);
    }
    for (const auto& [actor, name] : snapshot.undone) {
        if (seats.IsLocal(actor)) continue;
        if (const auto taken = store.RemoveStroke(actor, name)) _service.OnRemoveLineReceived.Raise(actor, &*taken);
    }
    const bool isAnythingNew = store.ApplySnapshot(snapshot);
    for (const DrawStatsDTO& stats : snapshot.stats) seats.Finish(stats.actorNumber);
    return isAnythingNew;
}

// --- finished parts --------------------------------------------------------------------------------------------------

void SharedDrawing::SendPlan(int actorNumber, const FinalDrawingAnimationPlan* plan) {
    if (plan) store.KeepPlan(actorNumber, *plan);
    plans.Send(actorNumber, plan);
}

void SharedDrawing::OnPlanReceived(int actorNumber, const FinalDrawingAnimationPlan& plan) {
    store.KeepPlan(actorNumber, plan);
    _service.OnFinalAnimationPlanReceived.Raise(actorNumber, plan);
}

void SharedDrawing::OnStatsReceived(const DrawStatsDTO& stats) {
    seats.Finish(stats.actorNumber);
    _service.OnDrawStatsReceived.Raise(stats);
}

}  // namespace quenrel
