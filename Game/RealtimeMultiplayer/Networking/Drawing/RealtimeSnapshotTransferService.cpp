#include "Game/RealtimeMultiplayer/Networking/Drawing/RealtimeSnapshotTransferService.h"

#include <fmt/format.h>

#include "Game/RealtimeMultiplayer/Networking/Drawing/PeerRecords.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeChunks.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeProtocol.h"

namespace quenrel {

namespace {

constexpr double kSecondsBetweenAnswers = 10;  // to one actor; a game leaves 15 between its requests
constexpr size_t kMostActors = 64, kMostSeats = 4;
constexpr int kLargestCounter = 1'000'000'000;  // so that counting on from it can't overflow

void DropWhatIsNotSound(RealtimeDrawingSnapshotDto& snapshot) {
    std::erase_if(snapshot.strokes,
                  [](const auto& item) { return item.sequence > kLargestCounter || !IsSound(item.stroke); });
    std::erase_if(snapshot.stats, [](const DrawStatsDTO& stats) { return !IsSound(stats); });
    snapshot.revision = std::min(snapshot.revision, kLargestCounter);
    std::erase_if(snapshot.plans, [](const auto& item) { return !IsSound(item.plan); });
    const auto keep = [](auto& list, size_t most) { list.resize(std::min(list.size(), most)); };
    keep(snapshot.stats, kMostActors);
    keep(snapshot.removedActors, kMostActors);
    keep(snapshot.plans, kMostSeats);
    keep(snapshot.undone, kMostSeats * RealtimeDrawingStateStore::kMostStrokesOfASeat);
}

// No stroke's text is longer, whatever its numbers and letters.
size_t MostBytesOf(const FinalStrokeData& stroke) {
    return 320 + 6 * (stroke.playerId.size() + stroke.sortingLayer.size()) + 16 * (stroke.xs.size() + stroke.ys.size());
}

// Whoever has drawn far more than a match allows loses the latest of it here, so that everybody else's strokes
// arrive soon, and in no more chunks than a game accepts.
void KeepEachSeatToItsShare(RealtimeDrawingSnapshotDto& snapshot, const RoomSeats& seats) {
    constexpr size_t kBytesOfASeat = 2'000'000;    // 60 strokes count as 270,000
    std::map<std::pair<int, bool>, size_t> bytes;  // of a seat's host, and of all its guests
    std::erase_if(snapshot.strokes, [&](const auto& item) {
        const std::pair share(seats.SeatOf(item.actorNumber), seats.IsGuest(item.actorNumber));
        return (bytes[share] += MostBytesOf(item.stroke)) > kBytesOfASeat;
    });
}

}  // namespace

// --- the returning player ----------------------------------------------------------------------------------------

void RealtimeSnapshotTransferService::RequestSnapshotFromMaster() {
    _isSnapshotMissing = true;
    AskIfDue();
}

void RealtimeSnapshotTransferService::AskIfDue() {
    RoomClient& client = _sender.client;
    if (!_isSnapshotMissing || !_sender.CanSendRoomRpc() || client.IsMasterClient()) return;
    const RealtimeRoom& room = *client.CurrentRoom();
    if (_askedActor == room.MasterActor) return;
    const bool isTooSoon = room.Name == _lastSnapshotRequestRoomName &&
                           Time::RealNow() - _lastSnapshotRequestTime < SnapshotRequestCooldownSeconds;
    if (isTooSoon && _askedActor == 0) return;

    _askedActor = room.MasterActor;
    _lastSnapshotRequestRoomName = room.Name;
    _lastSnapshotRequestTime = Time::RealNow();
    if (!client.CallMaster(RealtimeCalls::DrawingSnapshotRequest, {_sender.LocalActorNumber()})) {
        LogWarning("[RTM] Snapshot request failed: the client refused it");
    }
}

void RealtimeSnapshotTransferService::HandleReceiveSnapshotChunk(std::string_view json, int sender) {
    const RealtimeRoom* room = _sender.client.CurrentRoom();
    if (!room || _askedActor == 0 || (sender != _askedActor && sender != room->MasterActor)) return;
    auto chunk =
        ReadPeerRecord<RealtimeDrawingSnapshotChunkDto>(json, "[RTM] Failed to parse drawing snapshot chunk: ");
    if (!chunk || chunk->targetActorNumber != _sender.LocalActorNumber()) return;
    if (chunk->senderActorNumber > 0 && chunk->senderActorNumber != sender) return;

    auto snapshot =
        ReadPeerRecord<RealtimeDrawingSnapshotDto>(_incoming.Add(sender, std::move(*chunk)).value_or(""),
                                                   "[RTM] Failed to rebuild drawing snapshot from chunks: ");
    if (!snapshot) return;
    _isSnapshotMissing = false;
    _askedActor = 0;
    DropWhatIsNotSound(*snapshot);
    OnSnapshotReceived.Raise(*snapshot);
}

// --- the master --------------------------------------------------------------------------------------------------

void RealtimeSnapshotTransferService::HandleReceiveSnapshotRequest(int requesterActor, int sender) {
    if (!_sender.CanSendRoomRpc() || !_sender.client.IsMasterClient() || requesterActor != sender) return;
    _answers.try_emplace(sender);  // asking again and again makes no more work
}

std::deque<std::string> RealtimeSnapshotTransferService::WriteSnapshotFor(int targetActorNumber) {
    const int local = _sender.LocalActorNumber();
    const RealtimeDrawingSnapshotChunkDto chunk{
        .transferId = fmt::format("{}_{}_{}", local, targetActorNumber, _ticks.Next()),
        .senderActorNumber = local,
        .targetActorNumber = targetActorNumber};
    RealtimeDrawingSnapshotDto snapshot = _store.BuildSnapshot(local);
    KeepEachSeatToItsShare(snapshot, _store.Seats());
    return WriteChunks(chunk, ToJson(snapshot), SafeChunkChars);
}

void RealtimeSnapshotTransferService::SendSnapshotTo(int targetActorNumber, Answer& answer) {
    if (!answer.writtenAt) {
        answer = {Time::RealNow(), WriteSnapshotFor(targetActorNumber)};
        return;  // a long one is work enough for this frame
    }
    for (std::deque<std::string>& unsent = answer.unsent; !unsent.empty() && _allowance >= 1; --_allowance) {
        if (!_sender.client.CallPlayer(targetActorNumber, RealtimeCalls::DrawingSnapshotChunk,
                                       {std::move(unsent.front())})) {
            unsent.clear();
            return LogWarning("[RTM] DrawingSnapshot chunk send failed: the client refused it");
        }
        unsent.pop_front();
    }
}

void RealtimeSnapshotTransferService::Update() {
    AskIfDue();
    _incoming.DropExpired();
    _allowance = std::min(_allowance + kChunksASecond * Time::UnscaledDelta(), kChunksAtOnce);
    const RealtimeRoom* room = _sender.client.CurrentRoom();
    std::erase_if(_answers, [&](const auto& entry) {
        const auto& [actor, answer] = entry;
        if (!room || !room->FindPlayer(actor)) return true;
        return answer.writtenAt && answer.unsent.empty() &&
               Time::RealNow() - *answer.writtenAt > kSecondsBetweenAnswers;
    });
    // The latest to come goes first: whoever keeps asking has been here longer.
    for (auto next = _answers.rbegin(); next != _answers.rend() && _allowance >= 1; ++next) {
        SendSnapshotTo(next->first, next->second);
    }
}

void RealtimeSnapshotTransferService::Clear() {
    _isSnapshotMissing = false;
    _askedActor = 0;
    _incoming.Clear();
    _answers.clear();
}

}  // namespace quenrel
