/*
 * Fetches what others have drawn from whoever should know it best, and tells it to those who ask.
 * Ask and the request handler only make a note; the sending waits for Update, which needs a
 * current room and is meant to run again and again. An answer comes in chunks, is put together,
 * checked against the open questions, cleared of unsound records and then handed on as an event. A
 * budget of chunks that refills with time keeps the answers from crowding out other calls.
 */
#include "Game/RealtimeMultiplayer/Networking/Drawing/RealtimeSnapshotTransferService.h"

#include <fmt/format.h>

#include "Game/RealtimeMultiplayer/Networking/Drawing/PeerRecords.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeChunks.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeProtocol.h"

namespace quenrel {

// --- asking ------------------------------------------------------------------------------------------------------

void RealtimeSnapshotTransferService::Ask(int player) {
    // Nothing is sent here. Update finds the open question and lets AskIfDue send it.
    Question& question = _questions[player];
    question.isOpen = true;
    question.actor = -1;  // whoever was asked before
}

bool RealtimeSnapshotTransferService::IsMissing() const {
    const RealtimeRoom* room = _sender.client.CurrentRoom();
    // Alone in the room nobody could answer, so nothing counts as missing.
    return room && room->PlayerCount() > 1 &&
           std::ranges::any_of(_questions, [](const auto& entry) { return entry.second.isOpen; });
}

// The master has been here longest, and its word holds for all. If it has come back itself, somebody else may know
// more.
int RealtimeSnapshotTransferService::ActorToAsk(const RealtimePlayer& player) const {
    // An owner who is connected knows their own drawing best, so they come before the master.
    if (player.ActorNumber > 0) return player.ActorNumber;
    return _sender.client.IsMasterClient() ? kEverybody : _sender.client.CurrentRoom()->MasterActor;
}

void RealtimeSnapshotTransferService::AskIfDue(int player, Question& question) {
    const RealtimeRoom& room = *_sender.client.CurrentRoom();
    // This relies on Update having dropped the questions about players whom the room no longer
    // has.
    const RealtimePlayer& owner = *room.FindMember(player);
    const int actor = ActorToAsk(owner);
    const double now = Time::RealNow();
    // The wait counts only for the same actor. If the owner comes back or the master changes, the
    // new one is asked at once.
    const bool hasWaited = question.actor == actor && now - question.askedAt > SnapshotRequestCooldownSeconds;
    // The search ends only if we know the player ourselves. Otherwise the question stays open and
    // is asked again after each wait.
    if (actor == kEverybody && _store.Knows(player) && (room.PlayerCount() == 1 || hasWaited)) {
        question.isOpen = false;  // nobody knows more than we do
        return;
    }
    if (question.actor == actor && !hasWaited) return;
    question.actor = actor;
    question.askedAt = now;
    const std::vector<RoomValue> arguments{_sender.LocalNumber(), player};
    if (actor == kEverybody) {
        _sender.client.CallOthers(RealtimeCalls::DrawingSnapshotRequest, arguments);
    } else {
        _sender.client.CallPlayer(actor, RealtimeCalls::DrawingSnapshotRequest, arguments);
    }
}

void RealtimeSnapshotTransferService::HandleReceiveSnapshotChunk(std::string_view json, const RealtimePlayer& sender) {
    const auto isAsked = [&sender](const Question& question) {
        return question.isOpen && (question.actor == sender.ActorNumber || question.actor == kEverybody);
    };
    // Whom the chunk is about isn't known yet, so an open question to this sender about anyone
    // will do. Without one the text isn't even parsed.
    if (std::ranges::none_of(_questions, [&](const auto& entry) { return isAsked(entry.second); })) return;
    auto chunk =
        ReadPeerRecord<RealtimeDrawingSnapshotChunkDto>(json, "[RTM] Failed to parse drawing snapshot chunk: ");
    if (!chunk || chunk->targetActorNumber != _sender.client.LocalPlayer().ActorNumber) return;
    // While Add has no whole text to give, the empty one stands in, for which ReadPeerRecord
    // returns none without a warning.
    auto snapshot =
        ReadPeerRecord<RealtimeDrawingSnapshotDto>(_incoming.Add(sender.Number, std::move(*chunk)).value_or(""),
                                                   "[RTM] Failed to rebuild drawing snapshot from chunks: ");
    if (!snapshot) return;
    const auto question = _questions.find(snapshot->ownerActorNumber);
    // Now the owner is known, and the sender must have been asked about this very player.
    if (question == _questions.end() || !isAsked(question->second)) return;
    // Closed before the event is raised, so that a second answer about the same player is dropped.
    question->second = {};

    const auto isNotSound = [](const auto& record) { return !IsSound(record); };
    // Only the unsound records go, the rest of the snapshot is still used.
    std::erase_if(snapshot->strokes, isNotSound);
    std::erase_if(snapshot->stats, isNotSound);
    std::erase_if(snapshot->plans, [](const auto& item) { return !IsSound(item.plan); });
    OnSnapshotReceived.Raise(*snapshot);
}

// --- telling -----------------------------------------------------------------------------------------------------

bool RealtimeSnapshotTransferService::MayTellOf(int player) const {
    const RealtimePlayer* owner = _sender.client.CurrentRoom()->FindMember(player);
    // While the owner is connected, only they speak for themselves. The others answer just for one
    // who is away.
    return owner && _store.Knows(player) && (player == _sender.LocalNumber() || owner->ActorNumber == 0);
}

void RealtimeSnapshotTransferService::HandleReceiveSnapshotRequest(int player, const RealtimePlayer& sender) {
    if (!_sender.CanSendRoomRpc() || !MayTellOf(player)) return;
    // There is one entry for each seat and player, so asking again renews it instead of adding to
    // a queue. Its sentAt stays, and with it the pause between answers.
    Answer& answer = _answers[{sender.Seat, player}];
    answer.actor = sender.ActorNumber;
    answer.askedAt = Time::RealNow();
}

// What we still ask for ourselves, somebody else may know better. But then they have told the master by now.
bool RealtimeSnapshotTransferService::IsDue(int player, const Answer& answer) const {
    constexpr double kSecondsForWhoKnowsBetter = 5;
    const double now = Time::RealNow();
    // An actor of 0 means that nothing is waiting here. The entry then only remembers when the
    // last answer went out.
    if (answer.actor == 0 || now - answer.sentAt < kSecondsBetweenAnswers) return false;
    const auto question = _questions.find(player);
    return question == _questions.end() || !question->second.isOpen ||
           (answer.actor == _sender.client.CurrentRoom()->MasterActor &&
            now - answer.askedAt > kSecondsForWhoKnowsBetter);
}

// One in a frame, and no more often to anybody who asks again and again.
void RealtimeSnapshotTransferService::AnswerIfDue() {
    const double now = Time::RealNow();
    // An answered entry must outlive the pause. If it went sooner, its sentAt would be lost and
    // the next request answered at once.
    std::erase_if(_answers, [now](const auto& entry) {
        return entry.second.actor == 0 && now - entry.second.sentAt > kSecondsBetweenAnswers;
    });
    for (auto& [question, answer] : _answers) {
        if (_allowance <= 0 || !IsDue(question.second, answer)) continue;
        answer.sentAt = now;
        // Set to 0 before the telling, so a request is used up even if the client refuses a chunk.
        // Whoever still needs the answer has to ask again.
        return Tell(std::exchange(answer.actor, 0), question.second);
    }
}

// All at once: what we draw or take back from here on reaches them later, and belongs on top.
void RealtimeSnapshotTransferService::Tell(int actor, int player) {
    // Asked once more, since the owner may have come back between the request and this frame.
    if (!MayTellOf(player)) return;
    const int self = _sender.client.LocalPlayer().ActorNumber;
    const RealtimeDrawingSnapshotChunkDto chunk{.transferId = fmt::format("{}_{}_{}", self, actor, _ticks.Next()),
                                                .senderActorNumber = self,
                                                .targetActorNumber = actor};
    RealtimeDrawingSnapshotDto drawn = _store.BuildSnapshot(player);
    // The receiving store makes its names from the player's number, so they come out the same
    // without the id.
    for (FinalStrokeData& stroke : drawn.strokes) stroke.playerId.clear();
    // A snapshot that has begun is sent to its end, even below zero. With 2 left and 5 chunks the
    // allowance ends at -3, and no other answer starts before Update has brought it above zero.
    for (std::string& text : WriteChunks(chunk, ToJson(drawn), SafeChunkChars)) {
        --_allowance;
        if (!_sender.client.CallPlayer(actor, RealtimeCalls::DrawingSnapshotChunk, {std::move(text)})) {
            return LogWarning("[RTM] DrawingSnapshot chunk send failed: the client refused it");
        }
    }
}

void RealtimeSnapshotTransferService::Update() {
    _incoming.DropExpired();
    // The cap keeps a long quiet time from saving up for a flood.
    _allowance = std::min(_allowance + kChunksASecond * Time::UnscaledDelta(), kChunksAtOnce);
    const RealtimeRoom& room = *_sender.client.CurrentRoom();
    // This must stay ahead of the loop, where AskIfDue takes it for granted that the room has the
    // player.
    std::erase_if(_questions, [&room](const auto& entry) { return !room.FindMember(entry.first); });
    for (auto& [player, question] : _questions) {
        if (question.isOpen) AskIfDue(player, question);
    }
    AnswerIfDue();
}

// The allowance stays as it is, so chunks sent before still count against the next ones.
void RealtimeSnapshotTransferService::Clear() {
    _questions.clear();
    _incoming.Clear();
    _answers.clear();
}

}  // namespace quenrel
