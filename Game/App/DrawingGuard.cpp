#include "Game/App/DrawingGuard.h"

#include "Engine/Base/Time.h"
#include "Engine/Platform/FrameLoop.h"
#include "Engine/Platform/System.h"
#include "Game/Infrastructure/Dialogs/DialogView.h"
#include "Game/Infrastructure/States/StateMachine.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Match/RealtimeMatchSaver.h"
#include "Game/RealtimeMultiplayer/Networking/Match/RecoveryCaches.h"
#include "Game/SoloDrawing/Controls/ExitDrawingDialog.h"

namespace quenrel {

namespace {

constexpr double kSecondsToRead = 1;
constexpr double kLongestSave = 5;  // a disk that hangs must not keep the window open

Task<> WaitUntil(std::function<bool()> isSaved) {
    const double end = Time::RealNow() + kLongestSave;
    while (!isSaved() && Time::RealNow() < end) co_await NextFrame{};
}

}  // namespace

IDrawingState* DrawingGuard::Drawing() const { return dynamic_cast<IDrawingState*>(_stateMachine->ActiveState()); }

bool DrawingGuard::IsAnythingDrawn() const {
    const IDrawingState* drawing = Drawing();
    return drawing && drawing->IsAnythingDrawn();
}

bool DrawingGuard::IsAnythingEdited() const {
    const auto* state = dynamic_cast<IEditor*>(_stateMachine->ActiveState());
    const auto* dialog = dynamic_cast<IEditor*>(_dialogs->CurrentDialog());
    return (state && state->IsEdited()) || (dialog && dialog->IsEdited());
}

// A finished drawing is safe in a moment, and there is nothing to ask.
Task<> DrawingGuard::WaitWhileCompleting() const {
    return WaitUntil([this] { return !Drawing() || !Drawing()->IsCompleting(); });
}

// One that the player could have come back to, or in which the others still draw. Or it was given up just now.
Task<> DrawingGuard::SaveUnfinishedMatch() {
    _unfinishedMatch->GiveUp();
    return WaitUntil([this] { return !_matchSaver->IsSaving(); });
}

Task<> DrawingGuard::CloseGame() {
    if (_closeQuestion && _closeQuestion.Get() == _dialogs->CurrentDialog()) {
        if (Time::RealNow() - _askedAt >= kSecondsToRead) FrameLoop::End();
        co_return;
    }
    co_await WaitWhileCompleting();
    if (!IsAnythingDrawn()) {
        co_await SaveUnfinishedMatch();
        co_return FrameLoop::End();
    }
    BringWindowForward();  // the task bar can close it too, and then nobody would see the question
    _closeQuestion = ExitDrawingDialog::Ask(*_dialogs, FrameLoop::End);
    _askedAt = Time::RealNow();
}

Task<> DrawingGuard::EndGame() {
    co_await WaitWhileCompleting();
    co_await SaveUnfinishedMatch();
    FrameLoop::End();
}

Task<> DrawingGuard::LeaveFor(std::function<void()> where) {
    const CancelToken replaced = _link.Enter();
    co_await WaitWhileCompleting();
    while (IsAnythingEdited() && !replaced.IsCancelled()) co_await NextFrame{};
    if (replaced.IsCancelled()) co_return;
    if (!IsAnythingDrawn()) co_return where();
    if (_linkQuestion && _linkQuestion.Get() == _dialogs->CurrentDialog()) co_return _linkQuestion->Init(where);
    co_await _dialogs->WhenFree(replaced, [this, where] {
        // The player may have left meanwhile, perhaps by the very dialog that was open.
        if (!IsAnythingDrawn()) return where();
        _linkQuestion = ExitDrawingDialog::Ask(*_dialogs, where);
    });
}

}  // namespace quenrel
