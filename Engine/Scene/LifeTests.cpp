// The rules of life: what runs when, and that anything may be hidden or destroyed from anywhere.
#include <functional>

#include "Engine/Base/Event.h"
#include "Engine/Testing/TestWorld.h"

namespace quenrel {
namespace {

std::string gLog;

// Writes down its callbacks as "name:callback", and does in them what a test wants.
struct Probe : Component {
    explicit Probe(std::string name, std::function<void(Probe&, std::string_view)> act = nullptr)
        : name(std::move(name)), act(std::move(act)) {}
    // Logs before it acts, so what the act sets off stands after its cause, and a callback that
    // throws is in the log all the same.
    void Note(std::string_view what) {
        gLog += name + ":" + std::string(what) + " ";
        if (act) act(*this, what);
    }
    void OnCreated() override { Note("created"); }
    void OnEnabled() override { Note("enabled"); }
    void OnStarted() override { Note("started"); }
    void OnUpdate() override { Note("update"); }
    void OnLateUpdate() override { Note("late"); }
    void OnDisabled() override { Note("disabled"); }
    void OnDestroyed() override { Note("destroyed"); }
    void OnFocusChanged(bool focused) override { Note(focused ? "focused" : "unfocused"); }

    std::string name;
    std::function<void(Probe&, std::string_view)> act;
};

class Life : public TestWorld {
protected:
    Life() { gLog.clear(); }
    // The log since the last call.
    static std::string Log() { return std::exchange(gLog, ""); }
};

TEST_F(Life, CreatedAndEnabledRunInsideTheCallAndStartedBeforeTheFirstFrame) {
    Node& node = Node::Create("Node");
    node.Add<Probe>("a");
    EXPECT_EQ(Log(), "a:created a:enabled ");
    Frame();
    EXPECT_EQ(Log(), "a:started a:update a:late ");
    Frame();
    EXPECT_EQ(Log(), "a:update a:late ");
    world.NotifyFocus(false);
    // Hidden while the focus comes back, so it hears no "focused". Shown again, it is enabled anew
    // but not started a second time.
    node.SetActive(false);
    world.NotifyFocus(true);
    Frame();
    node.SetActive(true);
    Frame();
    EXPECT_EQ(Log(), "a:unfocused a:disabled a:enabled a:update a:late ");
    node.Destroy();
    Frame();
    EXPECT_EQ(Log(), "a:disabled a:destroyed ");
}

TEST_F(Life, WhatIsBornHiddenWaitsAndWhatIsMadeInAnUpdateIsStartedBeforeItIsDrawn) {
    Node& parent = Node::Create("Parent");
    parent.SetActive(false);
    Node& child = Node::Create("Child", &parent);
    // The child takes its hidden state from the parent when it is made, so even created waits
    // until the parent is shown.
    child.Add<Probe>("a");
    Frame();
    EXPECT_EQ(Log(), "");
    parent.Add<Probe>("p", [](Probe& self, std::string_view what) {
        // FindChild keeps this to one new node; without it each update would make another.
        if (what == "update" && !self.GetNode().FindChild("New")) Node::Create("New", &self.GetNode()).Add<Probe>("n");
    });
    parent.SetActive(true);
    EXPECT_EQ(Log(), "p:created p:enabled a:created a:enabled ");
    Frame();
    // n arrives in the middle of the updates and gets none in this frame, but is started after
    // them and before the late updates. p comes before a because a node's components are walked
    // before its children.
    EXPECT_EQ(Log(), "p:started a:started p:update n:created n:enabled a:update n:started p:late a:late n:late ");
}

TEST_F(Life, DestroyingDisablesAllBeforeItEndsAnything) {
    Node& parent = Node::Create("Parent");
    Node& child = Node::Create("Child", &parent);
    const Ref<Probe> button = &child.Add<Probe>("button");
    // A screen unsubscribes from its widgets when it is disabled, and may still ask them when it is destroyed.
    parent.Add<Probe>("screen", [=](Probe&, std::string_view what) {
        // Each of the two callbacks adds a mark to the button's name, so the log proves the order:
        // one mark when the button is disabled, two when it is destroyed. The Ref must still work
        // in both, so Refs may end only after the last callback.
        if (what == "disabled" || what == "destroyed") button->name += "!";
    });
    const Ref<Node> gone = &child;
    Log();
    const LogCapture lines;
    parent.Destroy();
    EXPECT_EQ(Log(), "screen:disabled button!:disabled screen:destroyed button!!:destroyed ");
    EXPECT_TRUE(lines.Lines().empty());
    EXPECT_FALSE(button);
    EXPECT_FALSE(gone);
    EXPECT_EQ(world.Find<Probe>(), nullptr);
    parent.Destroy();  // harmless: its memory lives until the end of the frame
    Frame();
}

TEST_F(Life, ComponentsMayDisableHideOrDestroyThemselvesWhileTheyAreMade) {
    for (const std::string_view moment : {"created", "enabled", "started", "update"}) {
        // Runs the action in one chosen callback only, so each probe below is tried at each of the
        // four moments.
        auto at = [=](auto action) {
            return [=](Probe& self, std::string_view what) {
                if (what == moment) action(self);
            };
        };
        Node& node = Node::Create("Node");
        Probe& disabled = node.Add<Probe>("a", at([](Probe& self) { self.SetEnabled(false); }));
        // For "created" and "enabled" the probe is destroyed before Add returns, so the Ref is
        // made from one that has ended already and must still read as none.
        const Ref<Probe> destroyed = &node.Add<Probe>("b", at([](Probe& self) { self.Destroy(); }));
        Node& hidden = Node::Create("Hidden");
        hidden.Add<Probe>("c", at([](Probe& self) { self.GetNode().SetActive(false); }));
        const Ref<Node> gone = &Node::Create("Gone");
        gone->Add<Probe>("d", at([](Probe& self) { self.GetNode().Destroy(); }));
        Frame();
        EXPECT_FALSE(disabled.IsActive() || destroyed || hidden.IsActive() || gone) << moment;
        const std::string log = Log();
        for (const std::string name : {"a", "b", "c", "d"}) {  // enabled and disabled go in pairs
            const bool wasEnabled = log.find(name + ":enabled") != std::string::npos;
            // Whoever acts in created is off or gone before it could be enabled, so neither
            // enabled nor disabled may appear; at the later moments both must. Late can't appear,
            // as it would follow update, the last moment tried.
            EXPECT_EQ(wasEnabled, moment != "created") << log;
            EXPECT_EQ(log.find(name + ":disabled") != std::string::npos, wasEnabled) << log;
            EXPECT_EQ(log.find(name + ":late"), std::string::npos) << log;
        }
        node.Destroy();
        hidden.Destroy();
        Frame();
        Log();
    }
}

TEST_F(Life, NobodyIsSkippedWhenNeighboursVanishInTheMiddleOfAWalk) {
    Node& parent = Node::Create("Parent");
    // Hidden while it is filled, so that showing it sets off all the callbacks in a single walk.
    parent.SetActive(false);
    std::vector<Ref<Component>> first;
    for (const std::string name : {"a", "b", "c", "d"}) {
        first.push_back(&parent.Add<Probe>(name, [&](Probe& self, std::string_view what) {
            if (self.name != "c" || what != "enabled") return;
            first[0]->Destroy();
            first[1]->Destroy();
        }));
        Node::Create(name, &parent).Add<Probe>(name + "2", [&](Probe& self, std::string_view what) {
            if (self.name != "c2" || what != "enabled") return;
            // The two nodes leave the list of children at once, which moves d from index 3 to 1. A
            // walk by index would go on at 3 and miss it.
            parent.FindChild("a")->Destroy();
            parent.FindChild("b")->Destroy();
        });
    }
    parent.SetActive(true);
    EXPECT_EQ(
        Log(),
        "a:created a:enabled b:created b:enabled c:created c:enabled a:disabled a:destroyed b:disabled b:destroyed "
        "d:created d:enabled a2:created a2:enabled b2:created b2:enabled c2:created c2:enabled a2:disabled "
        "a2:destroyed b2:disabled b2:destroyed d2:created d2:enabled ");
    Frame();
    EXPECT_EQ(Log(),
              "c:started d:started c2:started d2:started c:update d:update c2:update d2:update c:late d:late c2:late "
              "d2:late ");
}

TEST_F(Life, ANodeMayDestroyItselfInsideItsOwnEventRoutineAndFlow) {
    struct Screen : Component {
        Event<> clicked;
        std::string text = "a text that is too long to be kept inside the string";
        Routine Run() {
            co_await NextFrame{};
            GetNode().Destroy();
            gLog += text;  // its memory is there until the end of the frame
            co_await NextFrame{};
            gLog += "never";
        }
        Task<> Flow(Task<> until) {
            // The pointer is null, but a shared_ptr with a deleter calls it all the same: the
            // first six characters, "a text", are logged when the coroutine's frame is destroyed,
            // wherever it was waiting. The deleter reads the screen's text, so that frame has to
            // go before the screen's memory does.
            const std::shared_ptr<void> cleanUp(nullptr, [this](void*) { gLog += text.substr(0, 6); });
            co_await until;
            GetNode().Destroy();
            gLog += text;
            co_await NextFrame{};
            gLog += "never";
        }
    };
    auto create = [] { return Ref<Screen>(&Node::Create("Screen").Add<Screen>()); };
    const std::string text = create()->text;

    const Ref<Screen> clicked = create();
    clicked->clicked.Subscribe(clicked.Get(), [clicked] {
        // The Ref is followed before Destroy, since it reads as none afterwards, while the
        // screen's memory is still there.
        Screen& screen = *clicked;
        screen.GetNode().Destroy();
        gLog += screen.text;
    });
    clicked->clicked.Raise();
    EXPECT_EQ(Log(), text);

    const Ref<Screen> running = create();
    running->StartRoutine(running->Run());
    const Ref<Screen> waiting = create();
    // The awaited task is complete, so the flow runs on inside this call: it destroys its node,
    // logs the text and stops at NextFrame.
    const Task<> flow = waiting->Flow(CompletedTask());
    const Ref<Screen> abandoned = create();
    // Nobody completes this task, so the flow never gets past its first wait and logs only from
    // its clean-up, once it is cancelled.
    const Task<> dropped = abandoned->Flow(CompletionSource<>().GetTask());
    abandoned->GetNode().Destroy();
    EXPECT_EQ(Log(), text);  // of the flow, which had nothing to wait for
    Frame();
    EXPECT_EQ(Log(),
              text + "a text" + "a text");  // the routine; then both flows are cleaned up before their screens go
    EXPECT_TRUE(flow.IsCancelled() && dropped.IsCancelled());
    EXPECT_FALSE(clicked || running || waiting || abandoned);
}

TEST_F(Life, RoutinesEndWithTheirHiddenNodeNotWithTheirComponent) {
    struct Runner : Component {
        Routine Count() {
            // Logs "end " when the routine's frame is destroyed; the endless loop has no other way
            // out.
            const std::shared_ptr<void> cleanUp(nullptr, [](void*) { gLog += "end "; });
            for (;;) {
                gLog += "step ";
                co_await NextFrame{};
            }
        }
    };
    Node& parent = Node::Create("Parent");
    Runner& runner = Node::Create("Node", &parent).Add<Runner>();
    runner.StartRoutine(runner.Count());
    // Disabling the component leaves the routine running: one step comes from the start, the
    // second from the frame.
    runner.SetEnabled(false);
    Frame();
    EXPECT_EQ(Log(), "step step ");
    parent.SetActive(false);
    EXPECT_EQ(Log(), "end ");
    const LogCapture lines;
    // Refused with a warning and not kept for later: no step comes when the parent is shown again.
    runner.StartRoutine(runner.Count());
    EXPECT_EQ(lines.Count("'Node' is hidden"), 1);
    parent.SetActive(true);
    Frame();
    EXPECT_EQ(Log(), "");
    runner.StartRoutine(runner.Count());
    // Destroying the component does end its routine, inside the call. The runner is still disabled
    // here, so starting a routine doesn't need an enabled component.
    runner.Destroy();
    EXPECT_EQ(Log(), "step end ");
}

TEST_F(Life, OneThatFailsIsNamedAndStopsNobody) {
    Node& node = Node::Create("Stage");
    const LogCapture lines;
    // Throws in each of its callbacks. Created, enabled, started, update and late make the five
    // lines counted after the first frame, and b gets the same callbacks nonetheless.
    node.Add<Probe>("a", [](Probe&, std::string_view what) { throw std::runtime_error("at " + std::string(what)); });
    node.Add<Probe>("b");
    Frame();
    EXPECT_EQ(Log(), "a:created a:enabled b:created b:enabled a:started b:started a:update b:update a:late b:late ");
    EXPECT_EQ(lines.Lines().size(), 5u);
    EXPECT_EQ(lines.Count("Probe of node 'Stage' failed while updating: at update"), 1);
    node.Destroy();
    EXPECT_EQ(Log(), "a:disabled b:disabled a:destroyed b:destroyed ");
}

// --- scenes ----------------------------------------------------------------------------------------------------------

class Scenes : public Life {
protected:
    Scenes() {
        // An empty function means that there is no such scene. Any other name gives a scene of one
        // node with a probe, both named after it, so the log shows which scene was built.
        World::FindScene = [](const std::string& name) -> std::function<void()> {
            if (name == "Missing") return nullptr;
            return [name] { Node::Create(name).Add<Probe>(name); };
        };
    }
    // FindScene is static and would otherwise stay set for the tests that follow.
    ~Scenes() override { World::FindScene = nullptr; }

    // The name is taken by value, so it lives in the coroutine's frame across the wait; a
    // reference to the caller's temporary string would not.
    static Task<> Load(World& world, std::string name) {
        co_await world.LoadScene(name);
        gLog += "loaded ";
    }
};

TEST_F(Scenes, ReplaceEachOtherWithAllCallbacksAndLeaveTheSurvivors) {
    Node& parent = Node::Create("Parent");
    Node& survivor = Node::Create("Survivor", &parent);
    survivor.SurviveSceneLoads();
    Node::Create("Old").Add<Probe>("old");
    Log();
    (void)Load(world, "Menu");
    // Nothing is replaced inside the call; that is left to the frame.
    EXPECT_EQ(Log(), "");
    Frame();
    // The change falls between the updates and the late updates: Old gets its update but no late,
    // Menu is started and gets a late but no update.
    EXPECT_EQ(
        Log(),
        "old:started old:update old:disabled old:destroyed Menu:created Menu:enabled loaded Menu:started Menu:late ");
    EXPECT_EQ(world.SceneName(), "Menu");
    // The survivor and Menu. Parent went with the old scene, which the survivor escaped by
    // becoming a root.
    ASSERT_EQ(world.Roots().size(), 2u);
    EXPECT_EQ(world.Roots()[0], &survivor);
}

TEST_F(Scenes, TheLastLoadStaysAndOvertakenOnesCompleteToo) {
    (void)Load(world, "Menu");
    (void)Load(world, "Game");
    Frame();
    // Menu is never built, yet both waiting calls go on and log "loaded".
    EXPECT_EQ(Log(), "Game:created Game:enabled loaded loaded Game:started Game:late ");
    const Task<> task = world.LoadScene("Missing");
    // An unknown scene fails at once, without a frame, and leaves the present one in place.
    EXPECT_TRUE(task.IsFaulted());
    Frame();
    EXPECT_EQ(world.SceneName(), "Game");
}

}  // namespace
}  // namespace quenrel
