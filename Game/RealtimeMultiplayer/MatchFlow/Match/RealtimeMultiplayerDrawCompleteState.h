#pragma once

#include "Game/Infrastructure/States/EnterVersion.h"
#include "Game/Infrastructure/States/IState.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Match/RealtimeMatchSaver.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Match/RealtimeMultiplayerDrawingResult.h"

namespace quenrel {

class MatchResultScreen;
class MultiplayerDrawCompleteHUD;
class RealtimeProgressRecoveryCache;
class StateMachine;

// The end of a live match. The player has finished, and watches the others go on; when nobody draws any more, it tells
// who has won and saves the picture. However it is left before that, the picture is saved as far as it has come.
class RealtimeMultiplayerDrawCompleteState : public IPayloadedState<RealtimeMultiplayerDrawingResult>,
                                             public IDrawingState {
public:
    RealtimeMultiplayerDrawCompleteState(StateMachine* stateMachine, MatchResultScreen* screen,
                                         IRealtimeMultiplayerService* realtime, RealtimeMatchSaver* saver,
                                         RealtimeProgressRecoveryCache* progressMemory)
        : _stateMachine(stateMachine),
          _screen(screen),
          _realtime(realtime),
          _saver(saver),
          _progressMemory(progressMemory) {}

    void Enter(RealtimeMultiplayerDrawingResult result) override;
    void Exit() override;
    bool IsAnythingDrawn() const override { return false; }  // nothing that leaving would lose
    bool IsCompleting() const override { return IsSaving() || _saver->IsSaving(); }

private:
    enum class Save { Due, Waiting, Writing, Over };

    void OnOpponentChanged(const RealtimeOpponent& opponent);
    void ShowPanel(const RealtimeOpponent& opponent);
    void ConcludeWhenAllAreDone();
    void FrameWhatThereIs();
    void ShowFinalText();

    bool IsSaving() const { return _save == Save::Waiting || _save == Save::Writing; }
    Task<> SaveIfDueAsync(CancelToken left);

    void Leave();
    Task<> LeaveAsync(CancelToken left);
    void SetBusy(bool isBusy);

    StateMachine* _stateMachine;
    MatchResultScreen* _screen;
    IRealtimeMultiplayerService* _realtime;
    RealtimeMatchSaver* _saver;
    RealtimeProgressRecoveryCache* _progressMemory;

    RealtimeMultiplayerDrawingResult _result;
    EnterVersion _visit;
    Ref<MultiplayerDrawCompleteHUD> _hud;
    std::vector<float> _judged;  // the opponents' accuracies that the last word was about
    Save _save = Save::Over;
    std::string _sketchbookId;
    bool _isLeaving = false;
};

}  // namespace quenrel
