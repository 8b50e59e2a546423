#include "Game/RealtimeMultiplayer/MatchFlow/Match/MatchRecovery.h"

#include "Engine/Base/Time.h"
#include "Game/GuidedDrawing/Session/GuidedDrawingSession.h"
#include "Game/RealtimeMultiplayer/Networking/Match/RecoveryCaches.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/IRealtimeMultiplayerService.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeDrawingSnapshotDto.h"

namespace quenrel {

namespace {

constexpr double kSnapshotWaitSeconds = 6, kSecondsBetweenProgressMessages = 0.25;

}  // namespace

MatchRecovery::MatchRecovery(IRealtimeMultiplayerService& realtime, RealtimeProgressRecoveryCache& memory,
                             GuidedDrawingSession& session)
    : _realtime(realtime), _memory(memory), _session(&session) {}

MatchRecovery::~MatchRecovery() {
    if (!_session) return;
    _session->DrawingProgressUpdated.UnsubscribeAll(this);
    _session->UndoPerformed.UnsubscribeAll(this);
}

Task<> MatchRecovery::WaitForSnapshotAsync(CancelToken left) const {
    const double end = Time::RealNow() + kSnapshotWaitSeconds;
    while (!left.IsCancelled() && _realtime.IsDrawingSnapshotMissing() && Time::RealNow() < end) co_await NextFrame{};
}

float MatchRecovery::Resume() {
    _memory.SaveUnfinished = nullptr;
    RestoreStrokes();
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
    return progress;
}

void MatchRecovery::RestoreStrokes() {
    std::vector<FinalStrokeData> strokes = _realtime.BuildDrawingSnapshot().strokes;
    const int self = _realtime.LocalPlayer().Number;
    std::erase_if(strokes, [self](const FinalStrokeData& stroke) { return stroke.actorNumber != self; });
    if (!strokes.empty()) _session->RestoreRealtimeFinalStrokes(strokes, self);
}

// --- progress -----------------------------------------------------------------------------------------------------

float MatchRecovery::SessionProgress() const {
    const StepManager& steps = *_session->StepManager();
    return Clamp01(static_cast<float>(steps.CurrentStepIndex()) /
                   static_cast<float>(std::max(steps.TotalSteps() - 1, 1)));
}

float MatchRecovery::RememberedProgress() const {
    return _memory.TryGet(_realtime.LocalPlayer().Number, _realtime.GetLocalRealtimePlayerId()).value_or(0);
}

void MatchRecovery::StoreLocalProgress(float progress) {
    _memory.Store(_realtime.LocalPlayer().Number, _realtime.GetLocalRealtimePlayerId(), progress);
}

void MatchRecovery::OnDrawingProgressUpdated(float progress) {
    StoreLocalProgress(progress);
    if (Time::UnscaledNow() - _progressThrottle <= kSecondsBetweenProgressMessages) return;
    _progressThrottle = Time::UnscaledNow();
    _realtime.SendProgress(Clamp01(progress));
}

}  // namespace quenrel
