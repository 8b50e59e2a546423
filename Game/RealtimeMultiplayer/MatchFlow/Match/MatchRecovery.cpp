#include "Game/RealtimeMultiplayer/MatchFlow/Match/MatchRecovery.h"

#include "Engine/Base/Time.h"
#include "Game/GuidedDrawing/Session/GuidedDrawingSession.h"
#include "Game/RealtimeMultiplayer/Networking/Drawing/RealtimeDrawingStateStore.h"
#include "Game/RealtimeMultiplayer/Networking/Match/RecoveryCaches.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/IRealtimeMultiplayerService.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeDrawingSnapshotDto.h"

namespace quenrel {

namespace {

constexpr double kSnapshotWaitSeconds = 6, kSecondsBetweenProgressMessages = 0.25;
constexpr double kSecondsUntilMissed = 11;  // the server gives a broken connection up after 10

// Whoever it is filed under.
std::string KeyOf(FinalStrokeData stroke) {
    stroke.playerId.clear();
    return RealtimeDrawingStateStore::BuildStrokeKey(0, stroke);
}

}  // namespace

MatchRecovery::MatchRecovery(IRealtimeMultiplayerService& realtime, RealtimeProgressRecoveryCache& memory,
                             GuidedDrawingSession& session, bool isRejoin)
    : _realtime(realtime), _memory(memory), _session(session), _holdsAllOwnStrokes(!isRejoin) {}

MatchRecovery::~MatchRecovery() {
    _realtime.OnDrawingSnapshotApplied.UnsubscribeAll(this);
    if (!_session) return;
    _session->DrawingProgressUpdated.UnsubscribeAll(this);
    _session->UndoPerformed.UnsubscribeAll(this);
}

Task<> MatchRecovery::WaitForSnapshotAsync(CancelToken left) const {
    const double start = Time::RealNow();
    const auto isWithin = [start](double seconds) { return Time::RealNow() < start + seconds; };
    while (!left.IsCancelled() && ((_realtime.IsDrawingSnapshotMissing() && isWithin(kSnapshotWaitSeconds)) ||
                                   (IsStillListedAsBefore() && isWithin(kSecondsUntilMissed)))) {
        co_await NextFrame{};
    }
}

// Until then nobody hears the new connection draw, or lets it undo the strokes of the old one.
bool MatchRecovery::IsStillListedAsBefore() const {
    const RealtimeRoom* room = _realtime.CurrentRoom();
    return room && std::ranges::any_of(room->Players, [this](const auto& entry) {
               return entry.first != _realtime.LocalActorNumber() && _realtime.Seats().IsLocal(entry.first);
           });
}

float MatchRecovery::Resume() {
    _memory.SaveUnfinished = nullptr;
    const auto kept = std::exchange(_memory.OwnStrokes, std::nullopt);
    if (kept) {
        Restore(*kept);
        TellRoomWhatItMissed(*kept);
    } else {
        RestoreFromRoom();
    }
    // Strokes only tell of the last step that has some. The player may have gone on to the next.
    if (RememberedProgress() > SessionProgress() && !_session->StepManager()->IsLastStep())
        _session->TryMoveToNextStep();

    const float progress = SessionProgress();
    StoreLocalProgress(progress);
    _realtime.SendProgress(progress);
    _session->DrawingProgressUpdated.Subscribe(this, &MatchRecovery::OnDrawingProgressUpdated);
    _session->UndoPerformed.Subscribe(this, [this](int) {  // the session doesn't tell of the way back
        if (SessionProgress() != RememberedProgress()) OnDrawingProgressUpdated(SessionProgress());
    });
    _realtime.OnDrawingSnapshotApplied.Subscribe(this, [this, wereKept = kept.has_value()](const auto&) {
        if (wereKept) return TakeBackWhatWasUndone();
        if (_session && _session->CanNavigateSteps()) RestoreFromRoom();
    });
    return progress;
}

// --- strokes ------------------------------------------------------------------------------------------------------

void MatchRecovery::KeepOwnStrokes() {
    if (_session && _holdsAllOwnStrokes) _memory.OwnStrokes = OwnStrokesInRoom();
}

std::vector<FinalStrokeData> MatchRecovery::OwnStrokesInRoom() const {
    std::vector<FinalStrokeData> own;
    for (RealtimeFinalStrokeSnapshotItemDto& item : _realtime.BuildDrawingSnapshot().strokes) {
        if (_realtime.Seats().IsLocal(item.actorNumber)) own.push_back(std::move(item.stroke));
    }
    return own;
}

// A late snapshot finds the player drawing again. The store has those strokes too, so the session is built anew of all.
void MatchRecovery::RestoreFromRoom() {
    if (_holdsAllOwnStrokes) return;
    std::vector<FinalStrokeData> own, since;
    for (FinalStrokeData& stroke : OwnStrokesInRoom()) {
        (stroke.actorNumber == _realtime.LocalActorNumber() ? since : own).push_back(std::move(stroke));
    }
    if (own.empty()) return;
    own.insert(own.end(), since.begin(), since.end());
    Restore(std::move(own));
}

void MatchRecovery::Restore(std::vector<FinalStrokeData> strokes) {
    const int actor = _realtime.LocalActorNumber();
    for (FinalStrokeData& stroke : strokes) stroke.actorNumber = actor;
    _session->RestoreRealtimeFinalStrokes(strokes, actor);
    _holdsAllOwnStrokes = true;
}

// What was drawn and taken back between the break and our noticing it. Without a snapshot that is every stroke: to
// send one that the others have does no harm.
void MatchRecovery::TellRoomWhatItMissed(const std::vector<FinalStrokeData>& own) {
    const std::vector<FinalStrokeData> inRoom = OwnStrokesInRoom();
    const auto [firstMissed, firstUndone] = std::ranges::mismatch(own, inRoom, {}, KeyOf, KeyOf);
    const int actor = _realtime.LocalActorNumber();
    for (auto undone = firstUndone; undone != inRoom.end(); ++undone) _realtime.SendRemoveLine(actor);
    std::for_each(firstMissed, own.end(), [&](FinalStrokeData stroke) {
        stroke.actorNumber = actor;
        _realtime.SendFinalStroke(stroke);
    });
    _realtime.RepeatOwnUndos();  // not everybody here has to have what the master has
}

// The snapshot came late, so all that the player holds has been sent under the new number. What it adds under an old
// one was undone. An undo only reaches the latest stroke, so all are taken back and the right ones sent again.
void MatchRecovery::TakeBackWhatWasUndone() {
    const int actor = _realtime.LocalActorNumber();
    std::vector<FinalStrokeData> own = OwnStrokesInRoom();
    const size_t undos = own.size();
    if (std::erase_if(own, [actor](const FinalStrokeData& stroke) { return stroke.actorNumber != actor; }) == 0) return;
    for (size_t i = 0; i < undos; ++i) _realtime.SendRemoveLine(actor);
    for (const FinalStrokeData& stroke : own) _realtime.SendFinalStroke(stroke);
}

// --- progress -----------------------------------------------------------------------------------------------------

float MatchRecovery::SessionProgress() const {
    const StepManager& steps = *_session->StepManager();
    return Clamp01(static_cast<float>(steps.CurrentStepIndex()) /
                   static_cast<float>(std::max(steps.TotalSteps() - 1, 1)));
}

float MatchRecovery::RememberedProgress() const {
    return _memory.TryGet(_realtime.LocalActorNumber(), _realtime.GetLocalRealtimePlayerId()).value_or(0);
}

void MatchRecovery::StoreLocalProgress(float progress) {
    _memory.Store(_realtime.LocalActorNumber(), _realtime.GetLocalRealtimePlayerId(), progress);
}

void MatchRecovery::OnDrawingProgressUpdated(float progress) {
    StoreLocalProgress(progress);
    if (Time::UnscaledNow() - _progressThrottle <= kSecondsBetweenProgressMessages) return;
    _progressThrottle = Time::UnscaledNow();
    _realtime.SendProgress(Clamp01(progress));
}

}  // namespace quenrel
