// What comes from outside and would end a drawing asks first, with the question of the Menu button. A link also waits
// until nobody is in the middle of dressing an avatar or entering a birthday.
#pragma once

#include <functional>

#include "Engine/Async/Task.h"
#include "Game/Infrastructure/States/EnterVersion.h"

namespace quenrel {

class ExitDrawingDialog;
class IDialogService;
class IDrawingState;
class RealtimeMatchSaver;
class RealtimeProgressRecoveryCache;
class StateMachine;

class DrawingGuard {
public:
    DrawingGuard(StateMachine* stateMachine, IDialogService* dialogs, RealtimeProgressRecoveryCache* unfinishedMatch,
                 RealtimeMatchSaver* matchSaver)
        : _stateMachine(stateMachine), _dialogs(dialogs), _unfinishedMatch(unfinishedMatch), _matchSaver(matchSaver) {}

    // The window's close button. Its question opens at once, in place of any dialog. Once that has stood for a second,
    // another press is an answer too.
    Task<> CloseGame();
    // Somebody else ends the game, and nobody is there to be asked. What needs no question is saved all the same.
    Task<> EndGame();
    // A link. Its question waits until no dialog is open, and is asked for the latest link only.
    Task<> LeaveFor(std::function<void()> where);

private:
    IDrawingState* Drawing() const;
    bool IsAnythingDrawn() const;
    bool IsCompleting() const;
    bool IsAnythingEdited() const;
    Task<> WaitWhileCompleting(double latest) const;
    Task<> SaveAndEnd(double latest);

    StateMachine* _stateMachine;
    IDialogService* _dialogs;
    RealtimeProgressRecoveryCache* _unfinishedMatch;
    RealtimeMatchSaver* _matchSaver;
    Ref<ExitDrawingDialog> _closeQuestion, _linkQuestion;
    EnterVersion _link;  // ends when the next one comes
    double _askedAt = 0;
};

}  // namespace quenrel
