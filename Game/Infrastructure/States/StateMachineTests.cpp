/*
 * Drives the state machine with small states that write to one shared log, and compares the order
 * of its lines with what is expected. The container registers each state as a single object, so
 * every entry of a state meets the same one. Album stands for slow loading: each visit waits on a
 * completion source that the test completes by hand, and the visit's token decides whether the
 * title still reaches the log.
 */
#include "Game/Infrastructure/States/StateMachine.h"

#include <gtest/gtest.h>

#include "Engine/Testing/TestWorld.h"
#include "Game/App/GameInvitePollingStateGuard.h"
#include "Game/Infrastructure/States/EnterVersion.h"

namespace quenrel {
namespace {

std::vector<std::string> gHappened;

struct Menu : IState, IGameInvitePollingAllowedState {
    void Enter() override { gHappened.push_back("menu"); }
    void Exit() override { gHappened.push_back("menu left"); }
};

// Waits for something slow on each visit, then shows it.
struct Album : IState, IPayloadedState<std::string> {
    void Enter() override { Enter(std::string("album")); }
    void Enter(std::string title) override { RunSafe(Show(_visit.Enter(), title), "Album"); }
    void Exit() override { _visit.Exit(); }
    Task<> Show(CancelToken left, std::string title) {
        // The test completes the copy kept in loads while this flow waits on the original, so both
        // must share one result.
        const CompletionSource<> loaded;
        loads.push_back(loaded);
        co_await loaded.GetTask();
        // The token belongs to the visit that started this flow. Asking _visit.IsActive() instead
        // would let a flow of the first visit pass during the second.
        if (!left.IsCancelled()) gHappened.push_back(title);
    }
    static inline std::vector<CompletionSource<>> loads;
    EnterVersion _visit;
};

// Leads on to another one at once.
struct Door : IState {
    explicit Door(StateMachine* states) : _states(states) {}
    void Enter() override {
        // Door is already the active state here, so this nested call leaves Door before it enters
        // Menu, and only then comes back to the next line.
        _states->Enter<Menu>();
        gHappened.push_back("door entered");
    }
    void Exit() override { gHappened.push_back("door left"); }
    StateMachine* _states;
};

struct Inbox : IGameInviteInboxController {
    void Start() override {}
    void Stop() override {}
    void SetPollingAllowed(bool allowed) override { gHappened.push_back(allowed ? "invites" : "no invites"); }
    void BoostPolling() override {}
};

class StateMachineTests : public TestWorld {
protected:
    StateMachineTests() {
        // The log and Album's loads are static and outlive a test, so each test has to begin by
        // emptying them.
        gHappened.clear();
        Album::loads.clear();
        services.Single<Menu, Menu>();
        services.Single<Album, Album>();
        services.Single<Door, Door>();
        services.Use<StateMachine>(states);
    }
    using Strings = std::vector<std::string>;
    Container services;
    StateMachine states{services};
};

TEST_F(StateMachineTests, LeavesBeforeItEntersAndKeepsEachState) {
    states.Enter<Menu>();
    IExitableState* menu = states.ActiveState();
    states.Enter<Menu>();
    EXPECT_EQ(states.ActiveState(), menu);
    EXPECT_EQ(states.ActiveStateType(), typeid(Menu));
    EXPECT_EQ(gHappened, (Strings{"menu", "menu left", "menu"}));
}

TEST_F(StateMachineTests, AStateMayLeadOnFromWithinItsEntry) {
    states.Enter<Door>();
    EXPECT_NE(dynamic_cast<Menu*>(states.ActiveState()), nullptr);
    EXPECT_EQ(gHappened, (Strings{"door left", "menu", "door entered"}));
}

TEST_F(StateMachineTests, DropsWhatAnEarlierVisitWaitedFor) {
    states.Enter<Album>(std::string("first visit"));
    states.Enter<Menu>();
    states.Enter<Album>(std::string("second visit"));
    // Completes the loads of both visits. The first one's token was cancelled when Menu was
    // entered, so only the second title is logged.
    for (const CompletionSource<>& load : Album::loads) load.TrySetResult();
    Frame();
    EXPECT_EQ(gHappened, (Strings{"menu", "menu left", "second visit"}));
}

TEST_F(StateMachineTests, LetsInvitationsInOnlyWhereTheyMayInterrupt) {
    Inbox inbox;
    {
        GameInvitePollingStateGuard guard(&states, &inbox);
        states.Enter<Menu>();
        // The change is announced after Exit and before Enter, so "no invites" follows "menu
        // left". Once the guard is gone, the next entry of Menu logs no "invites".
        states.Enter<Album>();
    }
    states.Enter<Menu>();
    EXPECT_EQ(gHappened, (Strings{"invites", "menu", "menu left", "no invites", "menu"}));
}

}  // namespace
}  // namespace quenrel
