/*
 * Shows on a page what one player of the room draws. A stroke can arrive twice: as begin, points
 * and end, which grow _live, and as one record for _finished. _liveIdentity and _liveRecord tie
 * the two together, so that it doesn't show double. The late update plays the live stroke out and
 * closes it once its end was heard and its points have been shown. Undo and snapshots have to
 * settle the live stroke before they touch the finished ones. The final animation waits for both
 * its plan and the player's completion.
 */
#include "Game/RealtimeMultiplayer/MatchFlow/Lines/RemoteLineVisualizer.h"

#include "Engine/Base/Log.h"
#include "Engine/Graphics/Camera.h"
#include "Game/DrawScripts/Brushes/ILineTypeSettingsService.h"
#include "Game/DrawScripts/Brushes/RealtimeBrushNetworkUtility.h"
#include "Game/GuidedDrawing/FinalAnimation/IFinalDrawingAnimation.h"
#include "Game/GuidedDrawing/Polylines/GeometryUtils.h"
#include "Game/GuidedDrawing/Session/DrawnStepsContainer.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lines/PreviewLines.h"
#include "Game/RealtimeMultiplayer/Networking/Drawing/PaintCost.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/IRealtimeMultiplayerService.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeDrawingSnapshotDto.h"

namespace quenrel {

namespace {

// Steps above 255 share its root: a stroke of step 1000 hangs there, but keeps 1000 as its own
// StepIndex.
constexpr int kLastStepRoot = 255;  // so that made-up steps can't fill the scene with nodes

std::string StepsRootName(int player) { return "RemoteDrawnStepsRoot_" + std::to_string(player); }

// What a stroke's start and its record both tell.
LineDataForSave LookOf(const auto& message) {
    // The width is kept between 0.001 and the widest brush's ink, so that zero or less still gives
    // a line, and a negative step counts as 0. Start and record both pass through here, so they
    // get the same step and order, which is needed to find out that they are one stroke.
    return {.LineWidth = std::max(std::min(message.lineWidth, kWidestBrush) * kInkWidthMul, 0.001f),
            .LineColor = {message.r, message.g, message.b, message.a},
            .LineType = RealtimeBrushNetworkUtility::ResolveNetworkLineType(message.lineType, message.sortingLayer),
            .SortingOrder = message.sortingOrder,
            .SortingLayerName = message.sortingLayer.empty() ? "Default" : message.sortingLayer,
            .StepIndex = std::max(message.stepIndex, 0)};
}

// None unless it is a line.
std::optional<LineDataForSave> RecordOf(const FinalStrokeData& stroke, float z) {
    // Of lists with unequal lengths the shorter one counts: 5 xs and 4 ys make 4 points.
    const size_t count = std::min(stroke.xs.size(), stroke.ys.size());
    if (count < 2) return std::nullopt;
    LineDataForSave record = LookOf(stroke);
    // A finished stroke without opacity would be invisible, so it becomes opaque.
    if (stroke.a <= 0) record.LineColor.a = 1;
    if (stroke.isPlain) MakePlain(record);
    for (size_t i = 0; i < count; ++i) record.Points.emplace_back(stroke.xs[i], stroke.ys[i], z);
    // The sender leaves out points along straight stretches, which makes the remaining bends
    // angular.
    record.Points = GeometryUtils::RoundBends(record.Points);
    return record;
}

}  // namespace

// --- life ------------------------------------------------------------------------------------------------------------

void RemoteLineVisualizer::Construct(IFinalDrawingAnimationPlaybackService* finalDrawingAnimationPlaybackService,
                                     ILineTypeSettingsService* lineTypeSettingsService) {
    _finalDrawingAnimationPlaybackService = finalDrawingAnimationPlaybackService;
    if (lineTypeSettingsService) lineTypeSettingsService->Load();
    _replayFactory = {lineTypeSettingsService, false};
}

void RemoteLineVisualizer::Initialize(IRealtimeMultiplayerService* net, int player, int opponentIndex) {
    // This has to come while _net is still the old service. Otherwise that one would keep its
    // subscriptions, and a second call with the same service would hear everything twice.
    StopListening();
    _net = net;
    _player = player;
    const Camera* camera = Camera::Main();
    _zPlane = camera ? -camera->GetNode().Position().z : 0;
    if (_pen) _pen->SetOpponentIndex(opponentIndex);
    // Listen builds strokes right away, so the player and the depth have to be set before it.
    if (_net) Listen();
}

// The page has at every moment what the room is known to have, and doesn't wait for the match to hand it over: an undo
// only finds what is there.
void RemoteLineVisualizer::Listen() {
    _net->OnBeginLineReceived.Subscribe(this, &RemoteLineVisualizer::OnRemoteBegin);
    _net->OnAppendLineReceived.Subscribe(this, &RemoteLineVisualizer::OnRemoteAppend);
    _net->OnEndLineReceived.Subscribe(this, &RemoteLineVisualizer::OnRemoteEnd);
    _net->OnRemoveLineReceived.Subscribe(this, &RemoteLineVisualizer::OnRemoteRemove);
    _net->OnFinalStrokeReceived.Subscribe(this, &RemoteLineVisualizer::OnFinalStroke);
    _net->OnFinalAnimationPlanReceived.Subscribe(this, &RemoteLineVisualizer::OnFinalAnimationPlanReceived);
    const auto dropWhatWasCutOff = [this](const RealtimePlayer& player) {
        if (Hears(player.Number)) DropWhatWasCutOff();
    };
    _net->OnPlayerLeftRoomEvent.Subscribe(this, dropWhatWasCutOff);
    _net->OnPlayerEnteredRoomEvent.Subscribe(this, dropWhatWasCutOff);  // the room may have missed nobody
    _net->OnDrawingSnapshotApplied.Subscribe(this, &RemoteLineVisualizer::OnDrawingSnapshotApplied);

    // The seat has to be known before strokes are shown, because IsFromHere compares it. For a
    // player who isn't in the room it stays as it was.
    const RealtimePlayer* player = _net->CurrentRoom() ? _net->CurrentRoom()->FindMember(_player) : nullptr;
    if (player) _seat = player->Seat;
    const RealtimeDrawingSnapshotDto drawn = _net->BuildDrawingSnapshot();
    // Gathered first, because ShowAllOf takes its list as all that a player has. Called stroke by
    // stroke, it would leave just the last.
    std::map<int, std::vector<FinalStrokeData>> byPlayer;
    for (const FinalStrokeData& stroke : drawn.strokes) byPlayer[stroke.actorNumber].push_back(stroke);
    for (const auto& [owner, strokes] : byPlayer) ShowAllOf(owner, strokes);
    for (const auto& [owner, plan] : drawn.plans) OnFinalAnimationPlanReceived(owner, plan);
}

// Has to name the same events as Listen; one that is added there needs its line here too.
void RemoteLineVisualizer::StopListening() {
    if (!_net) return;
    _net->OnBeginLineReceived.UnsubscribeAll(this);
    _net->OnAppendLineReceived.UnsubscribeAll(this);
    _net->OnEndLineReceived.UnsubscribeAll(this);
    _net->OnRemoveLineReceived.UnsubscribeAll(this);
    _net->OnFinalStrokeReceived.UnsubscribeAll(this);
    _net->OnFinalAnimationPlanReceived.UnsubscribeAll(this);
    _net->OnPlayerLeftRoomEvent.UnsubscribeAll(this);
    _net->OnPlayerEnteredRoomEvent.UnsubscribeAll(this);
    _net->OnDrawingSnapshotApplied.UnsubscribeAll(this);
}

// The number or the seat is enough. Someone who comes back with a new number on the same seat
// still owns what was drawn there; someone who has left the room is known by the number alone.
// _net has to be set.
bool RemoteLineVisualizer::IsFromHere(int player) const {
    const RealtimePlayer* other = _net->CurrentRoom() ? _net->CurrentRoom()->FindMember(player) : nullptr;
    return player == _player || (other && other->Seat == _seat);
}

void RemoteLineVisualizer::SetPlayer(int player) {
    if (player == _player) return;
    // Comes before the number changes, so that the unfinished stroke of the old player doesn't go
    // on under the new one.
    DropWhatWasCutOff();
    _player = player;
    // The root may not exist yet; CreateLine then names it after the player of that moment.
    if (_drawnStepsContainer) _drawnStepsContainer->GetNode().SetName(StepsRootName(player));
}

void RemoteLineVisualizer::Disable(bool clearStrokes) {
    if (!IsEnabled()) return;
    // Switched off first, since TryStartFinalAnimation refuses a disabled page. Stopping the
    // animation also forgets the completion, so enabling the page again doesn't start it.
    SetEnabled(false);
    StopFinalAnimation();
    CloseLiveStroke();
    if (_pen) _pen->Hide();
    if (clearStrokes) _finished.Clear();
}

void RemoteLineVisualizer::Enable() {
    if (IsEnabled()) return;
    SetEnabled(true);
    if (_pen) _pen->TravelTo(_live.Tip(), 0);
}

void RemoteLineVisualizer::RemoveVisualizer() { GetNode().Destroy(); }

// The service may be gone before the scene is. Its events forget a component that was destroyed by themselves.
void RemoteLineVisualizer::OnDestroyed() { StopFinalAnimation(); }

// --- the stroke that is being drawn ----------------------------------------------------------------------------------

void RemoteLineVisualizer::OnRemoteBegin(const BeginLineData& begin) {
    if (!Hears(begin.actorNumber)) return;
    // The stroke before may still be playing out. Closing it first puts it among the finished if
    // it has ended, so that the next line can judge it too: its record should have come before
    // this new start.
    CloseLiveStroke();
    _finished.DropThoseWithoutRecord();  // records come at once
    const LineDataForSave look = LookOf(begin);
    std::unique_ptr<IReplayLineRenderer> line = CreateLine(look);
    if (!line) return;
    const Vec3 start{begin.x, begin.y, _zPlane};
    _live.Begin(
        std::move(line), look, start,
        RemoteStrokeBudget::For(look.LineType, {_baseRemoteTargetStep, _remoteMaxSubdiv, _remoteStampStepMultiplier,
                                                _ribbonLiveRebuildInterval, _stampLiveRebuildInterval,
                                                _ribbonMinRawDeltaForLiveRebuild, _stampMinRawDeltaForLiveRebuild}));
    // The end stays empty until ConfirmLiveStroke puts the record's identity here. OnRemoteRemove
    // takes a filled end as the sign that the record is known.
    _liveIdentity = {begin.actorNumber, look.StepIndex, look.SortingOrder, start.XY(), std::nullopt};
    // Reset this late because CloseLiveStroke above still needs the answer for the stroke before.
    _hasEnded = false;
    // The look holds the width of the ink; dividing by kInkWidthMul gives the pen the brush's
    // width back.
    if (_pen)
        _pen->Press(start, look.LineWidth / kInkWidthMul, look.LineColor, look.SortingLayerName, look.SortingOrder);
}

void RemoteLineVisualizer::OnRemoteAppend(const AppendLineData& points) {
    // After the end no more points are taken, even while the stroke is still being played out.
    if (!Hears(points.actorNumber) || !_live.IsUnderWay() || _hasEnded) return;
    if (points.xPoints.size() == points.yPoints.size()) _live.Append(points.xPoints, points.yPoints);
}

void RemoteLineVisualizer::OnRemoteEnd(int player) {
    // Just a mark, as points may still be waiting to be shown. OnLateUpdate closes the stroke when
    // it has caught up.
    if (Hears(player)) _hasEnded = true;
}

// Late, so that what arrives in a frame is seen in it.
void RemoteLineVisualizer::OnLateUpdate() {
    if (!_live.IsUnderWay()) return;
    // Comes before the pen moves, so that the pen is at this frame's tip and not at the last
    // one's.
    _live.Update();
    if (_pen) _pen->MoveTo(_live.Tip());
    if (_hasEnded && _live.HasCaughtUp()) CloseLiveStroke();
}

// One that its author has ended joins the finished ones, whole. Any other vanishes.
void RemoteLineVisualizer::CloseLiveStroke() {
    if (!_live.IsUnderWay()) return;
    // Taken out in either case, so that it can't be held for the record of the next stroke.
    const std::optional<LineDataForSave> record = std::exchange(_liveRecord, std::nullopt);
    if (_hasEnded) {
        LineDataForSave drawn = _live.Finish();
        // What was drawn here stays if it is true to the record, so the line doesn't change under
        // the viewer's eyes. If it differs, the record wins.
        if (record && !RemoteStrokes::IsTrueTo(*record, drawn)) drawn = *record;
        _finished.AddDrawn(std::move(drawn), _liveIdentity);
    } else {
        _live.Abandon();
    }
    if (_pen) _pen->Lift();
}

void RemoteLineVisualizer::DropWhatWasCutOff() {
    // The order matters: a stroke that has ended moves to the finished ones here, and the next
    // line removes it again if its record hasn't come.
    CloseLiveStroke();
    _finished.DropThoseWithoutRecord();
    if (_pen) _pen->Hide();
}

// --- finished strokes ------------------------------------------------------------------------------------------------

void RemoteLineVisualizer::OnRemoteRemove(int player, const FinalStrokeData* stroke) {
    if (!Hears(player)) return;
    if (!stroke) {
        // Has to be asked before closing, which changes the answer. Closing a stroke that still
        // grows makes it vanish, and that is already the undo. Otherwise one of the finished
        // strokes without a record has to go, and an ended live one has just joined them.
        const bool meansTheLiveOne = _live.IsUnderWay() && !_hasEnded;
        CloseLiveStroke();
        if (!meansTheLiveOne) _finished.UndoOneWithoutRecord();
    } else if (const auto record = RecordOf(*stroke, _zPlane)) {
        const auto identity = StrokeIdentity::OfRecord(player, *record);
        // Undo searches the finished strokes, so an ended live one has to be moved there first.
        // One that still grows is closed only if its record is known and fits, and then it
        // vanishes.
        if (_hasEnded || (_liveIdentity.end && _liveIdentity.Fits(identity))) CloseLiveStroke();
        _finished.Undo(identity);
    }
}

void RemoteLineVisualizer::OnFinalStroke(const FinalStrokeData& stroke) {
    if (!Hears(stroke.actorNumber)) return;
    std::optional<LineDataForSave> record = RecordOf(stroke, _zPlane);
    if (!record) return;
    if (!ConfirmLiveStroke(_player, *record)) {
        // The record belongs to another stroke than the live one. If that has ended, it is closed
        // first, so that it comes before the newer one.
        if (_hasEnded) CloseLiveStroke();
        _finished.AddJustFinished(_player, std::move(*record));
    } else if (!_hasEnded) {
        // Used while the end hasn't been heard. If it has, the record waits in _liveRecord for
        // CloseLiveStroke to compare.
        _live.CorrectIfShort(stroke.xs, stroke.ys);
    }
}

void RemoteLineVisualizer::OnDrawingSnapshotApplied(const RealtimeDrawingSnapshotDto& drawn) {
    if (IsEnabled()) ShowAllOf(drawn.ownerActorNumber, drawn.strokes);
}

// Whatever else of theirs is on the page, they have taken back while they weren't heard, or lost with their seat.
void RemoteLineVisualizer::ShowAllOf(int player, const std::vector<FinalStrokeData>& strokes) {
    std::vector<LineDataForSave> records;
    for (const FinalStrokeData& stroke : strokes) {
        // For a player who doesn't belong to this page the list stays empty, which tells _finished
        // that nothing of theirs is to be shown.
        const auto record = IsFromHere(player) ? RecordOf(stroke, _zPlane) : std::nullopt;
        // The record of the live stroke is held back, or the stroke would be on the page twice.
        if (record && !ConfirmLiveStroke(player, *record)) records.push_back(*record);
    }
    if (_finished.ShowAllOf(player, std::move(records))) StopFinalAnimation();
}

// Whether this is the record of the stroke that is still growing here.
bool RemoteLineVisualizer::ConfirmLiveStroke(int player, const LineDataForSave& record) {
    // More than a question: on a match it also stores the record and its identity, which
    // CloseLiveStroke and OnRemoteRemove use later.
    const auto identity = StrokeIdentity::OfRecord(player, record);
    if (!_live.IsUnderWay() || !_liveIdentity.Fits(identity)) return false;
    _liveIdentity = identity;
    _liveRecord = record;
    return true;
}

std::unique_ptr<IReplayLineRenderer> RemoteLineVisualizer::CreateLine(const LineDataForSave& stroke) {
    // Made with the first line, so a page without strokes has no container, and
    // TryStartFinalAnimation then does nothing.
    if (!_drawnStepsContainer) {
        _drawnStepsContainer = Node::Create(StepsRootName(_player), &GetNode()).Add<DrawnStepsContainer>();
    }
    return _replayFactory.CreateEmpty(
        stroke, _remoteRendererType,
        _drawnStepsContainer->GetOrCreateStepRoot(std::min(stroke.StepIndex, kLastStepRoot)));
}

OpponentDrawingData RemoteLineVisualizer::BuildDrawingDataSnapshot(const std::string& playerName, int index,
                                                                   int durationSeconds, float accuracy) {
    // A stroke that has ended but is still being played out has to be in the data, so it is closed
    // early. One that still grows is left out.
    if (_hasEnded) CloseLiveStroke();
    return {.Lines = _finished.Saved(),
            .FinalAnimationPlan = _finalAnimationPlan,
            .DrawingDurationSeconds = durationSeconds,
            .Accuracy = accuracy,
            .PlayerName = playerName,
            .Index = index};
}

std::vector<std::shared_ptr<DrawnLine>> RemoteLineVisualizer::BuildPreviewLines() {
    // As above, a stroke that has ended belongs in the picture even if its last points haven't
    // been shown yet.
    if (_hasEnded) CloseLiveStroke();
    return BuildLinesForPreview(_finished.Saved(), _replayFactory, "RemotePreview_" + std::to_string(_player));
}

// --- coming alive ----------------------------------------------------------------------------------------------------

void RemoteLineVisualizer::OnFinalAnimationPlanReceived(int player, const FinalDrawingAnimationPlan& plan) {
    if (Hears(player)) SetFinalAnimationPlan(&plan);
}

void RemoteLineVisualizer::SetFinalAnimationPlan(const FinalDrawingAnimationPlan* plan) {
    _finalAnimationPlan = plan ? std::optional(*plan) : std::nullopt;
    // The plan and the completion may come in either order, and the later one starts the
    // animation. Taking the plan away with null doesn't stop an animation that is running.
    if (_ownerCompleted) TryStartFinalAnimation();
}

void RemoteLineVisualizer::CompleteAndPlayFinalAnimation() {
    // _hasEnded has to be set before closing: the live stroke then joins the finished ones, even
    // if its end was never heard, instead of vanishing.
    _ownerCompleted = _hasEnded = true;
    CloseLiveStroke();
    if (_pen) _pen->Hide();
    TryStartFinalAnimation();
}

void RemoteLineVisualizer::TryStartFinalAnimation() {
    // The handle guards against a second start while one animation is held.
    if (!IsEnabled() || _finalAnimationHandle) return;
    if (!_drawnStepsContainer || !_finalAnimationPlan || !_finalDrawingAnimationPlaybackService) return;
    try {
        // If this throws, the handle stays empty, and a later call can try again.
        _finalAnimationHandle =
            _finalDrawingAnimationPlaybackService->TryStart(_drawnStepsContainer.Get(), &*_finalAnimationPlan);
    } catch (const std::exception& error) {
        LogWarning(std::string("[RemoteLineVisualizer] Failed to start final animation: ") + error.what());
    }
}

// Its player counts as still drawing again.
void RemoteLineVisualizer::StopFinalAnimation() {
    _ownerCompleted = false;
    try {
        // The handle is emptied before Stop is called, so that a Stop that throws doesn't block
        // the next start.
        if (const auto handle = std::exchange(_finalAnimationHandle, nullptr)) handle->Stop();
    } catch (const std::exception& error) {
        LogWarning(std::string("[RemoteLineVisualizer] Failed to stop final animation: ") + error.what());
    }
}

}  // namespace quenrel
