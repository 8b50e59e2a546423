#include "Game/RealtimeMultiplayer/MatchFlow/Match/RealtimeMultiplayerDrawCompleteState.h"

#include "Engine/Base/Log.h"
#include "Engine/Base/Random.h"
#include "Game/DrawScripts/Strokes/DrawnLine.h"
#include "Game/DrawingLibrary/Menu/MainMenuState.h"
#include "Game/GuidedDrawing/Templates/DrawingTemplate.h"
#include "Game/Infrastructure/States/StateMachine.h"
#include "Game/Multiplayer/List/MultiplayerListState.h"
#include "Game/Multiplayer/Results/MatchResultScreen.h"
#include "Game/RealtimeMultiplayer/Networking/Match/RecoveryCaches.h"

namespace quenrel {

namespace {

constexpr const char* kTag = "[RealtimeMultiplayerDrawCompleteState]";
constexpr double kAdTimeLimit = 80;

// Where the whole picture will be. What the others have still to draw is known only from the hints that they follow.
std::vector<Bounds> StrokesToCome(const std::string& drawingId) {
    std::vector<Bounds> strokes;
    for (int index = 0; const auto part = DrawingTemplate::LoadPart(drawingId, index); ++index) {
        for (const DrawingTemplate::Step& step : part->Steps()) {
            const Vec3 brush{step.settings.lineWidth, step.settings.lineWidth, 0};
            for (const Spline& spline : step.splines) {
                Bounds& stroke = strokes.emplace_back();
                for (const Vec3 point : spline.Flatten(0.05f)) stroke.Add(Bounds::Around(point, brush));
            }
        }
    }
    return strokes;
}

Rect RectOf(const Bounds& box) { return Rect::Between(box.min.XY(), box.max.XY()); }

// No farther than the whole picture reaches: after a line across the paper it would be a speck.
std::vector<Bounds> StrokesOf(const RealtimeOpponents& opponents, const std::string& drawingId) {
    Bounds picture;
    for (const Bounds& stroke : StrokesToCome(drawingId)) picture.Add(stroke);
    std::vector<Bounds> strokes;
    for (const RealtimeOpponent& opponent : opponents.All()) {
        if (opponent.Viz) AddBoundsOf(opponent.Viz->BuildDrawingDataSnapshot("", 0, 0, 0).Lines, strokes);
    }
    for (Bounds& stroke : strokes) {
        const Rect part = RectOf(stroke).Intersection(RectOf(picture));
        stroke = part.Size() == Vec2{} ? Bounds{} : Bounds{Vec3(part.Min()), Vec3(part.Max())};
    }
    return strokes;
}

MatchResult ResultAgainst(float mine, float best) {
    const float tolerance = std::max(std::max(mine, best) * 1e-6f, 8 * std::numeric_limits<float>::denorm_min());
    if (mine == best || std::abs(best - mine) < tolerance) return MatchResult::Draw;
    return mine > best ? MatchResult::Victory : MatchResult::Defeat;
}

}  // namespace

void RealtimeMultiplayerDrawCompleteState::Enter(RealtimeMultiplayerDrawingResult result) {
    _visit.Enter();
    _realtime->SetNetworkingEnabled(true);
    _result = std::move(result);
    _save = _result.lines.empty() ? Save::Over : Save::Due;
    _sketchbookId = NewGuid();
    // For a link that leads the player elsewhere, and for the end of the game.
    _progressMemory->SaveUnfinished = [this] {
        const bool isDue = _save == Save::Due || _save == Save::Waiting;
        return isDue ? _saver->SaveAsync(_result, _sketchbookId) : CompletedTask();
    };

    _result.GlideBack(_result.InitialCameraSize);
    const DrawStatsDTO& mine = _result.mine;
    _hud = _screen->Open(_result, {_result.lines, mine.accuracy, mine.durationSec, mine.lineCount},
                         StrokesToCome(_result.DrawingId));
    if (!_hud) {
        LogError("[DrawCompleteState] HUD is null!");
        _realtime->SetNetworkingEnabled(false);
        _stateMachine->Enter<MainMenuState>();
        return;
    }
    _hud->MenuButtonClick.Subscribe(this, &RealtimeMultiplayerDrawCompleteState::Leave);
    _realtime->OnLeftRoomEvent.Subscribe(this, &RealtimeMultiplayerDrawCompleteState::Leave);
    _result.Remotes->Changed.Subscribe(this, &RealtimeMultiplayerDrawCompleteState::OnOpponentChanged);
    for (const RealtimeOpponent& opponent : _result.Remotes->All()) ShowPanel(opponent);
    ConcludeWhenAllAreDone();
    // Nobody knows how long the others take, and the game may be killed meanwhile.
    if (_save == Save::Due) RunSafe(_saver->SaveQuietlyAsync(_result, _sketchbookId), kTag);
}

void RealtimeMultiplayerDrawCompleteState::Exit() {
    _visit.Exit();
    _progressMemory->GiveUp();
    _screen->Close();
    _realtime->OnLeftRoomEvent.UnsubscribeAll(this);
    if (_hud) _hud->MenuButtonClick.UnsubscribeAll(this);
    _hud = nullptr;
    _result.Stop();
    _result = {};
    _judged.clear();
    _save = Save::Over;
    _isLeaving = false;
}

// --- who has won --------------------------------------------------------------------------------------------------

void RealtimeMultiplayerDrawCompleteState::OnOpponentChanged(const RealtimeOpponent& opponent) {
    if (_isLeaving || !_hud) return;
    // One who had dropped out is back, and the picture goes on.
    if (opponent.IsStillDrawing() && _save == Save::Over && !_result.lines.empty()) _save = Save::Due;
    ShowPanel(opponent);
    ConcludeWhenAllAreDone();
}

// In the slot of the match, so that it wears the figure and the colour of that player's row and pen.
void RealtimeMultiplayerDrawCompleteState::ShowPanel(const RealtimeOpponent& opponent) {
    if (!opponent.Stats) return;
    _hud->SetOpponentStats(opponent.Index, opponent.Name, Clamp01(opponent.Stats->accuracy),
                           opponent.Stats->durationSec);
}

void RealtimeMultiplayerDrawCompleteState::ConcludeWhenAllAreDone() {
    const bool canHearThem = _realtime->CurrentRoom() != nullptr;
    const bool isOver = !canHearThem || std::ranges::none_of(_result.Remotes->All(), &RealtimeOpponent::IsStillDrawing);
    _hud->LetMenuShine(isOver);
    if (!isOver) return;
    FrameWhatThereIs();
    ShowFinalText();
    RunSafe(SaveIfDueAsync(_visit.Token()), kTag);
}

// Parts that nobody has drawn won't come any more.
void RealtimeMultiplayerDrawCompleteState::FrameWhatThereIs() {
    std::vector<Bounds> strokes = StrokesOf(*_result.Remotes, _result.DrawingId);
    for (const auto& line : _result.lines) strokes.push_back(line->Bounds());
    _hud->FramePicture(strokes, _result.InitialCameraSize);
}

// Once more when somebody who had dropped out comes back and finishes.
void RealtimeMultiplayerDrawCompleteState::ShowFinalText() {
    std::vector<float> accuracies;
    for (const RealtimeOpponent& opponent : _result.Remotes->All()) {
        if (opponent.Stats) accuracies.push_back(Clamp01(opponent.Stats->accuracy));
    }
    if (accuracies.empty() || accuracies == _judged) return;
    _judged = std::move(accuracies);
    _hud->ShowResult(ResultAgainst(Clamp01(_result.mine.accuracy), std::ranges::max(_judged)));
}

// --- saving and leaving -------------------------------------------------------------------------------------------

Task<> RealtimeMultiplayerDrawCompleteState::SaveIfDueAsync(CancelToken left) {
    if (_save != Save::Due) co_return;
    _save = Save::Waiting;
    SetBusy(true);
    for (int frame = 0; frame < 2; ++frame) co_await NextFrame{};  // the displays finish their last strokes
    left.ThrowIfCancelled();
    _save = Save::Writing;
    co_await _saver->SaveAsync(_result, _sketchbookId);
    left.ThrowIfCancelled();
    _save = Save::Over;
    SetBusy(_isLeaving);
}

// By the button, or because the room is gone. When it goes during the save, the player stays and has the button.
void RealtimeMultiplayerDrawCompleteState::Leave() {
    if (IsSaving() || std::exchange(_isLeaving, true)) return;
    _realtime->SetNetworkingEnabled(false);
    RunSafe(LeaveAsync(_visit.Token()), kTag);
}

Task<> RealtimeMultiplayerDrawCompleteState::LeaveAsync(CancelToken left) {
    SetBusy(true);
    co_await SaveIfDueAsync(left);
    co_await _screen->ShowLeaveAdAsync(left, kAdTimeLimit);
    left.ThrowIfCancelled();
    _stateMachine->Enter<MultiplayerListState>();
}

void RealtimeMultiplayerDrawCompleteState::SetBusy(bool isBusy) {
    if (!_hud) return;
    _hud->SetMenuInteractable(!isBusy);
    _hud->ShowBlockingOverlay(isBusy);
}

}  // namespace quenrel
