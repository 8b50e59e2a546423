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
// A full page takes a slow machine many seconds. But a disk that hangs must not keep the window open, and a desktop
// that ends kills us after 90, of which EndInTime may take 30.
constexpr double kLongestSave = 20;

Task<> WaitUntil(std::function<bool()> isSaved, double latest) {
    const FullSpeed fullSpeed;
    while (!isSaved() && Time::RealNow() < latest) co_await NextFrame{};
}

}  // namespace

IDrawingState* DrawingGuard::Drawing() const { return dynamic_cast<IDrawingState*>(_stateMachine->ActiveState()); }

bool DrawingGuard::IsAnythingDrawn() const {
    const IDrawingState* drawing = Drawing();
    return drawing && drawing->IsAnythingDrawn();
}

bool DrawingGuard::IsCompleting() const {
    const IDrawingState* drawing = Drawing();
    return drawing && drawing->IsCompleting();
}

bool DrawingGuard::IsAnythingEdited() const {
    const auto* state = dynamic_cast<IEditor*>(_stateMachine->ActiveState());
    const auto* dialog = dynamic_cast<IEditor*>(_dialogs->CurrentDialog());
    return (state && state->IsEdited()) || (dialog && dialog->IsEdited());
}

// A finished drawing is safe in a moment, and there is nothing to ask.
Task<> DrawingGuard::WaitWhileCompleting(double latest) const {
    return WaitUntil([this] { return !IsCompleting(); }, latest);
}

// A match that the player could have come back to, or in which the others still draw. Or it was given up just now.
Task<> DrawingGuard::SaveAndEnd(double latest) {
    _unfinishedMatch->GiveUp();
    co_await WaitUntil([this] { return !_matchSaver->IsSaving(); }, latest);
    FrameLoop::End();
}

Task<> DrawingGuard::CloseGame() {
    if (_closeQuestion && _closeQuestion.Get() == _dialogs->CurrentDialog()) {
        if (Time::RealNow() - _askedAt >= kSecondsToRead) FrameLoop::End();
        co_return;
    }
    const double latest = Time::RealNow() + kLongestSave;
    co_await WaitWhileCompleting(latest);
    if (!IsAnythingDrawn() || IsCompleting()) co_return co_await SaveAndEnd(latest);
    BringWindowForward();  // the task bar can close it too, and then nobody would see the question
    _closeQuestion = ExitDrawingDialog::Ask(*_dialogs, FrameLoop::End);
    _askedAt = Time::RealNow();
}

Task<> DrawingGuard::EndGame() {
    const double latest = Time::RealNow() + kLongestSave;
    co_await WaitWhileCompleting(latest);
    co_await SaveAndEnd(latest);
}

Task<> DrawingGuard::LeaveFor(std::function<void()> where) {
    const CancelToken replaced = _link.Enter();
    co_await WaitWhileCompleting(Time::RealNow() + kLongestSave);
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
