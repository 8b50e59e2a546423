/*
 * Ties one player's copy of the shared picture to the room. Calls of other players are sorted by
 * the type of their first argument and by method name, go through the message, stroke, plan or
 * snapshot handlers, and end as events of the service. Finished strokes, plans and snapshots pass
 * through the store on their way, so that what is shown, sent on and told again later comes from
 * one place. Joining decides whether the store still belongs to this stay, and a loop then tends
 * the transfers until the room is left.
 */
#include "Game/RealtimeMultiplayer/Networking/Drawing/SharedDrawing.h"

#include "Engine/Base/Text.h"
#include "Game/RealtimeMultiplayer/Networking/Drawing/PeerRecords.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/IRealtimeMultiplayerService.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeFinalStrokeTrafficOptimizer.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeProtocol.h"

namespace quenrel {

namespace {

using Optimizer = RealtimeFinalStrokeTrafficOptimizer;

// A number that doesn't fit is refused, not cut: 2^32 + 3 would otherwise turn into 3 and pass for
// that player.
std::optional<int> AsInt(const RoomValue& value) {
    const int64_t* number = std::get_if<int64_t>(&value);
    return number && std::in_range<int>(*number) ? std::optional(static_cast<int>(*number)) : std::nullopt;
}

std::optional<double> AsNumber(const RoomValue& value) {
    if (const double* number = std::get_if<double>(&value)) return *number;
    // A whole number is as good as a fraction here: 1 becomes 1.0. What is neither gives nothing.
    return AsInt(value);
}

// Of the stroke that an undo means.
std::optional<uint32_t> AsName(const std::vector<RoomValue>& arguments) {
    // An undo may come with the player's number alone; then it names no stroke, and the handler is
    // told so by an empty optional.
    const int64_t* name = arguments.size() < 2 ? nullptr : std::get_if<int64_t>(&arguments[1]);
    return name && std::in_range<uint32_t>(*name) ? std::optional(static_cast<uint32_t>(*name)) : std::nullopt;
}

template <class... Args>
void PassOn(Event<Args...>& from, Event<Args...>& to) {
    // The target is captured by reference, so it must live as long as the source may raise. Its
    // address also serves as the subscriber.
    from.Subscribe(&to, [&to](Args... args) { to.Raise(args...); });
}

}  // namespace

// The sender and the store are declared before the services that hold references to them, so they
// are built first. The handlers are subscribed once all of these exist.
SharedDrawing::SharedDrawing(IRealtimeMultiplayerService& service, RoomClient& client,
                             std::function<bool()> canSendRoomRpc)
    : sender(client, std::move(canSendRoomRpc)), _service(service) {
    PassOn(messages.OnEmojiReceived, service.OnEmojiReceived);
    PassOn(messages.OnProgressReceived, service.OnProgressReceived);
    PassOn(messages.OnBeginLineReceived, service.OnBeginLineReceived);
    PassOn(messages.OnAppendLineReceived, service.OnAppendLineReceived);
    PassOn(messages.OnEndLineReceived, service.OnEndLineReceived);
    PassOn(messages.OnRemoveLineReceived, service.OnRemoveLineReceived);
    PassOn(messages.OnDrawStatsReceived, service.OnDrawStatsReceived);
    // The handler takes its own copy of the stroke, because it writes the player's id into it.
    strokes.OnStrokeReceived.Subscribe(
        this, [this](int player, const FinalStrokeData& stroke) { OnStrokeReceived(player, stroke); });
    snapshots.OnSnapshotReceived.Subscribe(
        this, [this](const RealtimeDrawingSnapshotDto& snapshot) { OnSnapshotReceived(snapshot); });
    plans.OnPlanReceived.Subscribe(this, &SharedDrawing::OnPlanReceived);
    client.JoinedRoom.Subscribe(this, &SharedDrawing::OnJoinedRoom);
    client.LeftRoom.Subscribe(this, &SharedDrawing::DropTransfers);  // what was drawn stays, for a return
    client.PlayerEntered.Subscribe(this, &SharedDrawing::OnPlayerEntered);
    client.PlayerLeft.Subscribe(this, &SharedDrawing::OnPlayerLeft);
    client.MatchBegun.Subscribe(this, &SharedDrawing::Begin);
}

// --- coming and going ------------------------------------------------------------------------------------------------

void SharedDrawing::OnJoinedRoom() {
    const RealtimeRoom& room = *sender.client.CurrentRoom();
    const std::string& ticket = sender.client.Ticket();
    // It began without us; or only here, when the start went into a dead line.
    const bool isAnotherMatch = room.HasBegun != _hasBegun;
    // Only a stay with the same ticket, and a match in the same state as before, goes on with the
    // old picture. Without a ticket nothing proves that it is the same stay, so the store starts
    // empty, with only the local player opened.
    if (ticket.empty() || ticket != _ticket || isAnotherMatch) {
        store.Clear();
        store.Open(sender.LocalNumber());
        _ticket = ticket;
        _hasBegun = room.HasBegun;
    }
    messages.wasKept.clear();  // the page is made anew from the store
    ForgetWhoHasNoSeat();
    // Before the match there is nothing to catch up on, since its beginning empties the store
    // anyway.
    if (_hasBegun) {
        for (const auto& [_, player] : room.Players) {
            if (player.Number != sender.LocalNumber()) snapshots.Ask(player.Number);
        }
        // Those who are away can't answer for themselves, but their strokes still belong to the
        // picture, so they are asked about too.
        for (const auto& [number, _] : room.Away) snapshots.Ask(number);
    }
    // Nobody waits for this loop; it ends by itself once the room is left.
    RunSafe(UpdateWhileInRoom(), "Tending a room's transfers");
}

void SharedDrawing::OnPlayerEntered(const RealtimePlayer& player) {
    DropTransfersFrom(player.Number);  // the room may not have missed them
    ForgetWhoHasNoSeat();
    // Somebody new has the same value in both numbers. Who returns keeps the old Number under a
    // new ActorNumber: Tom comes back as actor 4 but is still player 2, so his strokes stay and
    // are asked for anew.
    if (player.Number == player.ActorNumber) {
        store.Open(player.Number);
    } else if (_hasBegun) {
        snapshots.Ask(player.Number);
    }
}

void SharedDrawing::OnPlayerLeft(const RealtimePlayer& player) {
    DropTransfersFrom(player.Number);
    ForgetWhoHasNoSeat();
}

// Each seat has its owner's strokes and one guest's at most. So everybody has the same, and it costs nothing if
// somebody comes again and again.
void SharedDrawing::ForgetWhoHasNoSeat() {
    for (const int player : store.Players()) {
        if (sender.client.CurrentRoom()->FindMember(player)) continue;
        store.Forget(player);
        // A snapshot without strokes tells the pages to empty this player's part; forgetting it in
        // the store alone would leave it on the screen.
        _service.OnDrawingSnapshotApplied.Raise({.ownerActorNumber = player});
    }
}

void SharedDrawing::Begin() {
    // Only the first call empties the store. The local player may begin by drawing, and the
    // server's confirmation comes afterwards; a second emptying would lose that first stroke.
    // Outside a room the match is only marked as begun.
    if (std::exchange(_hasBegun, true) || !sender.client.InRoom()) return;
    store.Clear();
    for (const auto& [_, player] : sender.client.CurrentRoom()->Players) store.Open(player.Number);
}

Task<> SharedDrawing::UpdateWhileInRoom() {
    while (sender.client.InRoom()) {
        strokes.DropExpired();
        plans.DropExpired();
        // Requests are only noted when they arrive; the answers go out from here, so without this
        // call nobody would be told anything.
        snapshots.Update();
        co_await NextFrame{};
    }
}

void SharedDrawing::DropTransfers() {
    strokes.Clear();
    plans.Clear();
    snapshots.Clear();
}

// What broke off is never taken up again, and would pile up if somebody comes again and again.
void SharedDrawing::DropTransfersFrom(int player) {
    strokes.DropFrom(player);
    plans.DropFrom(player);
    snapshots.DropFrom(player);
}

void SharedDrawing::Clear() {
    DropTransfers();
    store.Clear();
    // Without a ticket the next join can't take this for the same stay, and starts with an empty
    // store.
    _ticket.clear();
}

// --- calls -------------------------------------------------------------------------------------------------------

void SharedDrawing::Receive(const RoomCall& call) {
    if (call.Arguments.empty()) return;
    // Records come as JSON text, short messages as numbers. The first argument alone decides which
    // way a call goes, so it has to be there.
    if (const std::string* json = std::get_if<std::string>(&call.Arguments.front())) {
        ReceiveText(call.Method, *json, *call.Sender);
    } else {
        ReceiveNumbers(call.Method, call.Arguments, *call.Sender);
    }
}

// From here on everything is filed under the player's own number.
void SharedDrawing::ReceiveText(std::string_view method, std::string_view json, const RealtimePlayer& from) {
    using namespace RealtimeCalls;
    if (method == FinalStroke) return strokes.HandleReceiveWhole(json, from.Number);  // the one that has no limit
    // Checked before anything is parsed, but after the whole stroke above, which may be longer.
    if (json.size() > RealtimeLimits::MaxRpcBytes) return;
    if (method == AppendLine) return messages.HandleReceiveAppendLine(json, from.Number);
    if (method == BeginLine) return messages.HandleReceiveBeginLine(json, from.Number);
    if (method == DrawStats) return messages.HandleReceiveDrawStats(json, from.Number);
    if (method == FinalStrokeChunk) return strokes.HandleReceiveChunk(json, from.Number);
    if (method == FinalAnimationPlanChunk) return plans.HandleReceiveChunk(json, from.Number);
    if (method == DrawingSnapshotChunk) return snapshots.HandleReceiveSnapshotChunk(json, from);
}

void SharedDrawing::ReceiveNumbers(std::string_view method, const std::vector<RoomValue>& arguments,
                                   const RealtimePlayer& from) {
    using namespace RealtimeCalls;
    const std::optional<int> player = AsInt(arguments.front());
    if (!player) return;
    if (method == EndLine) return messages.HandleReceiveEndLine(*player, from.Number);
    // This has to come before the test for two arguments, since the name of the stroke may be
    // missing.
    if (method == RemoveLine) return messages.HandleReceiveRemoveLine(*player, AsName(arguments), from.Number);
    if (arguments.size() < 2) return;
    if (const auto second = AsInt(arguments[1]); second && method == Emoji) {
        messages.HandleReceiveEmoji(*player, *second, from.Number);
    } else if (second && method == DrawingSnapshotRequest) {
        // The first argument, the number that the asker claims, isn't passed on: who gets the
        // answer is decided by who sent the call.
        snapshots.HandleReceiveSnapshotRequest(*second, from);
    } else if (const auto value = AsNumber(arguments[1]); value && method == Progress) {
        messages.HandleReceiveProgress(*player, *value, from.Number);
    }
}

// --- what is drawn ---------------------------------------------------------------------------------------------------

bool SharedDrawing::SendFinalStroke(FinalStrokeData stroke) {
    const RealtimeRoom* room = sender.client.CurrentRoom();
    // Who starts the match draws before the server has confirmed that.
    if (room && IsPropertyTrue(room->CustomProperties, RoomKeys::Go)) Begin();
    stroke.actorNumber = sender.LocalNumber();
    stroke.playerId = _service.GetLocalRealtimePlayerId();
    // The player may still paint it, hence true, but it is neither stored nor sent. It also leaves
    // no mark in wasKept, so the next undo takes the stroke before it.
    if (!IsSound(stroke) || Optimizer::GetPointCount(stroke) < 2) return true;  // nobody would take it
    // Simplified before it is stored, so that the own store and the others get the same points.
    stroke = Optimizer::SimplifyFinalStroke(std::move(stroke));
    const FinalStrokeData* kept = store.AddFinalStroke(stroke.actorNumber, stroke);
    // A stroke that the store refused is noted too. An undo then uses up this entry, and doesn't
    // take an earlier stroke that was kept.
    messages.wasKept.push_back(kept != nullptr);
    if (kept) strokes.Send(stroke);
    // False if the store had no place for the stroke or kept it only as a plain one.
    return kept && !kept->isPlain;
}

// Pages show what is kept, and no second version of it.
void SharedDrawing::OnStrokeReceived(int player, FinalStrokeData stroke) {
    stroke.playerId = IdOf(player);  // whatever it claims
    const FinalStrokeData* kept = store.AddFinalStroke(player, std::move(stroke));
    // What is raised is the store's version, and nothing at all if the store didn't take the
    // stroke.
    if (kept) _service.OnFinalStrokeReceived.Raise(FinalStrokeData(*kept));
}

std::string SharedDrawing::IdOf(int player) const {
    const RealtimePlayer* member = sender.client.CurrentRoom()->FindMember(player);
    const std::string id = member ? PropertyText(member->CustomProperties, PlayerKeys::PlayerId) : "";
    // An id that is too long is left out altogether; cut short, it might be somebody else's.
    return id.size() <= kLongestPeerName ? id : "";
}

void SharedDrawing::OnPlanReceived(int player, const FinalDrawingAnimationPlan& plan) {
    store.KeepPlan(player, plan);
    _service.OnFinalAnimationPlanReceived.Raise(player, plan);
}

void SharedDrawing::SendPlan(const FinalDrawingAnimationPlan& plan) {
    // Kept even if it can't be sent now, so that it isn't lost to a later snapshot.
    store.KeepPlan(sender.LocalNumber(), plan);
    plans.Send(plan);
}

void SharedDrawing::OnSnapshotReceived(RealtimeDrawingSnapshotDto snapshot) {
    const int player = snapshot.ownerActorNumber;
    // Owner and id are set from the player that the snapshot is about, whatever the strokes and
    // stats say themselves.
    for (FinalStrokeData& stroke : snapshot.strokes) stroke.playerId = IdOf(player);
    for (DrawStatsDTO& stats : snapshot.stats) stats.actorNumber = player;
    store.ApplySnapshot(snapshot);
    // Read back from the store, so that listeners get what it holds after applying, not what was
    // sent.
    snapshot = store.BuildSnapshot(player);
    _service.OnDrawingSnapshotApplied.Raise(snapshot);
    // Plans and stats have events of their own, so whoever listens only to those hears of them
    // after a return as well.
    for (const auto& item : snapshot.plans) _service.OnFinalAnimationPlanReceived.Raise(player, item.plan);
    for (const DrawStatsDTO& stats : snapshot.stats) _service.OnDrawStatsReceived.Raise(stats);
}

}  // namespace quenrel
