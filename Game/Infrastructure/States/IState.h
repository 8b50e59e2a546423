// Every screen of the game is a state. The state machine makes each one once and enters it again and again: Exit puts
// everything back, Enter builds it anew.
#pragma once

namespace quenrel {

class IExitableState {
public:
    virtual ~IExitableState() = default;
    virtual void Exit() = 0;
};

class IState : public virtual IExitableState {
public:
    virtual void Enter() = 0;
};

// A state that is told what to show. It may be an IState as well, then it can be entered either way.
template <class TPayload>
class IPayloadedState : public virtual IExitableState {
public:
    virtual void Enter(TPayload payload) = 0;
};

// Marks the states in which a friend's invitation to a game may pop up.
class IGameInvitePollingAllowedState {
protected:
    ~IGameInvitePollingAllowedState() = default;
};

// A state in which a drawing could be lost. Whoever would leave it unasked asks the player first.
class IDrawingState {
public:
    virtual bool IsAnythingDrawn() const = 0;
    virtual bool IsCompleting() const = 0;  // it is finished, and on its way into the sketchbook for a moment

protected:
    ~IDrawingState() = default;
};

// A state or a dialog that may hold changes which are neither saved nor dropped yet. A link waits for that.
class IEditor {
public:
    virtual bool IsEdited() const = 0;

protected:
    ~IEditor() = default;
};

}  // namespace quenrel
