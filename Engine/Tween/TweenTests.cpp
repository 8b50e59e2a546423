/*
 * Tests easings, single tweens, sequences and the node tweens by playing frames of a chosen length
 * by hand. Most tests move the fixture's `value` or a node and compare where it is after each
 * step, while callbacks write words into `log` to show what ran and in which order. Way records
 * the value as text, so a whole course can be compared in one line. Log empties what it returns,
 * so each check sees only what came since the last one. The list of tweens is global, which is why
 * the fixture resets it before and after each test.
 */
#include "Engine/Tween/Tween.h"

#include <map>

#include "Engine/Testing/TestWorld.h"

namespace quenrel {
namespace {

class TweenTest : public TestWorld {
protected:
    TweenTest() { Tweens::Reset(); }
    ~TweenTest() override { Tweens::Reset(); }

    // Plays one frame: the clock, the tweens, then the freeing of what was destroyed. Tweens
    // therefore meet a node that their callbacks destroyed while its memory is still there.
    void Step(float seconds = 0.1f) {
        Time::BeginFrame(seconds, seconds);
        Tweens::Step(seconds, seconds);
        world.FreeDestroyed();
    }
    // Writes the value's way in whole hundredths, one for each step.
    std::string Way(int steps, float seconds = 0.1f) {
        std::string way;
        for (int i = 0; i < steps; ++i) {
            Step(seconds);
            // Rounds before the cast, which would otherwise cut 69.99 down to 69.
            way += std::to_string(static_cast<int>(std::lround(value * 100))) + " ";
        }
        return way;
    }
    // Reads `value` only when it begins, so what a delay or an earlier tween of a sequence leaves
    // there is its start.
    Tween To(float to, float seconds) {
        return Animate(seconds, [this] { return value; }, [this](float v) { value = v; }, to).Ease(Easing::Linear);
    }
    std::function<void()> Note(std::string what) {
        return [this, what] { log += what + " "; };
    }
    std::string Log() { return std::exchange(log, ""); }

    float value = 0;
    std::string log;
};

TEST_F(TweenTest, EasingsHaveTheNumbersThatPlansStore) {
    // The value of each at a quarter of its time.
    const std::map<int, float> atQuarter = {
        {0, 0.4375f},    {1, 0.25f},       {2, 0.07612f},   {3, 0.38268f},   {4, 0.14645f},   {5, 0.0625f},
        {6, 0.4375f},    {7, 0.125f},      {8, 0.015625f},  {9, 0.578125f},  {10, 0.0625f},   {11, 0.003906f},
        {12, 0.683594f}, {13, 0.03125f},   {14, 0.000977f}, {15, 0.762695f}, {16, 0.015625f}, {17, 0.005524f},
        {18, 0.823223f}, {19, 0.015625f},  {20, 0.031754f}, {21, 0.661438f}, {22, 0.066987f}, {26, -0.064137f},
        {27, 0.817410f}, {28, -0.099682f}, {29, 0.027344f}, {30, 0.472656f}, {31, 0.117188f}, {99, 0.4375f},
        {-7, 0.4375f}};
    // The numbers 99 and -7 expect what 0 and 6 give: 0.4375, which is out-quad's 1 - 0.75 * 0.75.
    for (const auto& [number, expected] : atQuarter) {
        EXPECT_NEAR(Ease(static_cast<Easing>(number), 0.25f), expected, 1e-5f) << number;
    }
    for (int number = 0; number <= 35; ++number) {
        const auto easing = static_cast<Easing>(number);
        EXPECT_EQ(Ease(easing, 0), 0) << number;
        EXPECT_EQ(Ease(easing, 1), 1) << number;
        float last = 0;
        for (float t = 0; t <= 1; t += 0.001f) {  // no jumps anywhere
            // Some easings leave the range 0..1, so the check is on neighbours: no change above
            // 0.05 within a thousandth of the time.
            EXPECT_NEAR(Ease(easing, t), last, 0.05f) << number << " at " << t;
            last = Ease(easing, t);
        }
        EXPECT_NEAR(last, 1, 0.05f);
    }
    EXPECT_LT(Ease(Easing::OutBack, 0.6f, 1), Ease(Easing::OutBack, 0.6f, 2));
}

TEST_F(TweenTest, RunsFromTheStateItFindsAfterItsDelay) {
    To(1, 0.4f).Delay(0.2f).OnStart(Note("start")).OnComplete(Note("complete")).OnEnd(Note("end"));
    EXPECT_EQ(Way(1), "0 ");
    // Changed during the delay, so the tween starts from here: 0.4 is left to go in 0.4 s, which
    // makes 10 hundredths a step.
    value = 0.6f;
    EXPECT_EQ(Log(), "");
    // The second step reaches the end of the delay exactly and shows the start value, 60, before
    // anything has moved.
    EXPECT_EQ(Way(3), "60 70 80 ");
    EXPECT_EQ(Log(), "start ");
    EXPECT_EQ(Way(3), "90 100 100 ");
    EXPECT_EQ(Log(), "complete end ");
    EXPECT_TRUE(Tweens::IsIdle());
}

TEST_F(TweenTest, LoopsAnewOrThereAndBack) {
    To(1, 0.4f).Loops(2);
    // The end of the first run is also the start of the second, so the fourth step shows 0 and not
    // 100. After 0.8 s the tween is over and the ninth step changes nothing.
    EXPECT_EQ(Way(9), "25 50 75 0 25 50 75 100 100 ");
    value = 0;
    To(1, 0.4f).Loops(3, LoopMode::Yoyo).Ease(Easing::InQuad);
    // The shares 0.25, 0.5 and 0.75 squared give 6, 25 and 56. The second run shows the same
    // numbers in reverse, because the share is turned round before it is eased.
    EXPECT_EQ(Way(13), "6 25 56 100 56 25 6 0 6 25 56 100 100 ");
    value = 0;
    Tween endless = To(1, 0.2f).Loops(-1, LoopMode::Yoyo);
    Way(1001);
    EXPECT_TRUE(endless.IsRunning());
    endless.Complete();  // has no end to jump to
    EXPECT_FALSE(endless.IsRunning());
}

TEST_F(TweenTest, SequencesPlaceTheirTweens) {
    // Append 1 s; join 1 s half a second later; then a pause of 2 s; again and again.
    float move = 0, turn = 0;
    auto set = [](float& to) { return [&to](float v) { to = v; }; };
    Tween sequence = MakeSequence();
    sequence.Append(Animate(1, set(move), 0, 10).Ease(Easing::Linear));
    sequence.Join(Animate(1, set(turn), 0, 10).Ease(Easing::Linear).Delay(0.5f));
    sequence.AppendInterval(2).Loops(-1);
    // One loop lasts 3.5 s: 1.5 s for the two tweens and 2 s of pause, so 14 quarters. The last
    // entry is 0, 0, as that moment already belongs to the next run.
    const std::pair<float, float> expected[] = {{2.5f, 0}, {5, 0},   {7.5f, 2.5f}, {10, 5},  {10, 7.5f},
                                                {10, 10},  {10, 10}, {10, 10},     {10, 10}, {10, 10},
                                                {10, 10},  {10, 10}, {10, 10},     {0, 0}};
    for (int loop = 0; loop < 2; ++loop) {
        int quarter = 1;
        for (const auto& [m, t] : expected) {
            Step(0.25f);
            EXPECT_NEAR(move, m, 1e-3f) << loop << " at " << quarter << " quarters";
            EXPECT_NEAR(turn, t, 1e-3f) << loop << " at " << quarter << " quarters";
            ++quarter;
        }
    }
    // A join goes to the start of the last one added, its delay included.
    MakeSequence()
        .Append(After(0, Note("a")).Delay(0.2f))
        .Join(After(0, Note("b")))
        .AppendInterval(0.2f)
        .Join(After(0, Note("c")))
        .Insert(0.1, After(0, Note("d")));
    // The tween of "a" is added at 0 with a delay of 0.2, so "b" joins at 0.2. The pause begins
    // there too, and "c" joins at its start. Only "d", inserted at 0.1, is due in this step.
    Step();
    EXPECT_EQ(Log(), "d ");
    Step();
    EXPECT_EQ(Log(), "a b c ");
}

TEST_F(TweenTest, AllElementsOfALongFrameRunInOrderFromTheRealState) {
    MakeSequence()
        .Append(To(1, 0.3f).OnComplete(Note("one")))
        .AppendCallback([this] { value = 5; })
        .AppendInterval(0.1f)
        .Append(To(6, 0.3f).OnStart([this] { log += "from " + std::to_string(static_cast<int>(value)) + " "; }))
        .AppendCallback(Note("callback"))
        .OnComplete(Note("complete"));
    // This single step is far longer than the sequence's 0.7 s. The second tween still starts from
    // 5, which a callback sets within the same step.
    Step(10);
    EXPECT_EQ(value, 6);
    EXPECT_EQ(Log(), "one from 5 callback complete ");
}

TEST_F(TweenTest, SequencesNestLoopAndSwingBack) {
    Tween inner = MakeSequence();
    inner.Append(To(1, 0.1f)).AppendCallback(Note("i")).Append(To(2, 0.1f)).Loops(2, LoopMode::Yoyo);
    MakeSequence()
        .Append(inner)
        .AppendCallback(Note("o"))
        .Append(To(1, 0.2f))
        .Loops(2, LoopMode::Yoyo)
        .OnComplete(Note("end"));
    // The inner sequence goes to 200 and back in four steps, the outer tween climbs to 100 in two,
    // and then all of it plays in reverse. Callbacks run whichever way they are passed, so "o"
    // appears twice and "i" four times.
    EXPECT_EQ(Way(13), "100 200 100 0 50 100 50 0 100 200 100 0 0 ");
    EXPECT_EQ(Log(), "i i o o i i end ");

    value = 0;
    MakeSequence().Append(To(1, 0.2f)).Append(To(2, 0.2f)).Loops(2);
    // At 0.4 s both tweens are put back, the later one first, so the value is 0 again and not the
    // 1 from which the second tween began.
    EXPECT_EQ(Way(9), "50 100 150 0 50 100 150 200 200 ");
}

TEST_F(TweenTest, AnEndlessElementKeepsTheLaterOnesFromStarting) {
    MakeSequence()
        .Append(To(1, 0.2f).Loops(-1, LoopMode::Yoyo))
        .Join(After(0.1f, Note("joined")))
        .AppendCallback(Note("never"))
        .Loops(-1);
    // The endless tween makes the sequence infinitely long, so the callback appended after it is
    // placed at infinity. The joined one is placed at 0 and runs as usual.
    EXPECT_EQ(Way(6), "50 100 50 0 50 100 ");
    Step(1000);
    EXPECT_EQ(Log(), "joined ");
}

TEST_F(TweenTest, NothingLastsNoTimeForEver) {
    MakeSequence().OnComplete(Note("empty"));
    // A sequence without any duration has length 0 even when it loops for ever, so its callback
    // runs once and it completes.
    MakeSequence().AppendCallback(Note("callback")).Loops(-1);
    To(7, 0).OnComplete(Note("none"));
    // NaN ends up as the shortest run without a delay; otherwise it would spread into every later
    // time.
    To(0, NAN).Delay(NAN).Loops(-1);
    // The length is raised to 0.001 s, so a step of 0.1 s has about a hundred runs to play and the
    // frame still ends.
    Tween quick = MakeSequence().Append(Animate(1e-30f, [](float) {}, 0, 1)).Loops(-1);
    Step();
    EXPECT_EQ(Log(), "empty callback none ");
    EXPECT_TRUE(quick.IsRunning());
}

TEST_F(TweenTest, EndsWithItsNodeWithoutCompleting) {
    auto play = [this](const Node& node, bool endsWhenHidden, std::string name) {
        Animate(1, [](float) {}, 0, 1).BoundTo(node, endsWhenHidden).OnComplete(Note("never")).OnEnd(Note(name));
    };
    Node& node = Node::Create("node");
    play(node, true, "a");
    play(node, false, "b");
    Step();
    node.SetActive(false);
    node.SetActive(true);  // hidden for a moment is hidden
    Step();
    EXPECT_EQ(Log(), "a ");

    struct Screen : Component {
        // Too long for the buffer inside the string, the text lies on the heap and goes with the
        // component. Reading it in OnEnd works only before that.
        std::string text = "a text that is too long to be kept inside the string";
    };
    Screen& screen = node.Add<Screen>();
    Animate(1, [](float) {}, 0, 1).BoundTo(node).OnEnd([&] { log += screen.text.substr(0, 6) + " "; });
    MakeSequence()
        .AppendInterval(0.1f)
        .Append(MoveTo(node, {}, 1))
        .AppendCallback([&] { screen.text = ""; })
        .OnEnd(Note("sequence"));
    node.Destroy();
    // Destroy alone ends nothing. The tweens are ended when the world is about to free the node,
    // in the order of their creation; the sequence, bound to nothing itself, ends because its
    // nested MoveTo has lost its node.
    EXPECT_EQ(Log(), "");
    world.FreeDestroyed();  // the callbacks still find what they point at
    EXPECT_EQ(Log(), "b a text sequence ");
    Step();
    EXPECT_TRUE(Tweens::IsIdle());
}

TEST_F(TweenTest, IsKilledByTargetAndCompletedIfAsked) {
    Node& node = Node::Create("node");
    Node& other = Node::Create("other");
    MoveTo(node, {4, 0, 0}, 1).OnComplete(Note("moved"));
    To(3, 1).Target(&node).OnComplete(Note("changed"));
    MoveTo(other, {4, 0, 0}, 1);
    Step();
    node.SetActive(false);  // also when it is just being hidden
    // One is found by the node it is bound to, the other by its target. Being hidden doesn't
    // matter here, since only Step kills for that and Complete doesn't ask.
    EXPECT_EQ(KillTweens(&node, true), 2);
    EXPECT_EQ(node.LocalPosition(), Vec3(4, 0, 0));
    EXPECT_EQ(value, 3);
    EXPECT_EQ(Log(), "moved changed ");
    EXPECT_EQ(KillTweens(&other), 1);
}

TEST_F(TweenTest, CallbacksMayEndAndStartAnything) {
    Tween first, second;
    const auto endBoth = [&](float) {
        log += "first ";
        // Second comes later in the same step and is already over when its turn comes, so it never
        // writes its word.
        second.Kill();
        // Kills the very tween whose setter is running. Step sees that it is over afterwards and
        // doesn't complete it.
        first.Kill();
    };
    first = Animate(1, endBoth, 0, 1).OnComplete(Note("never"));
    second = Animate(1, [this](float) { log += "second "; }, 0, 1);
    Step();
    EXPECT_EQ(Log(), "first ");
    EXPECT_TRUE(Tweens::IsIdle());

    Node& node = Node::Create("node");
    MakeSequence()
        .AppendCallback([&] {
            // The next item would move this node. The sequence looks for lost nodes before each
            // item and ends there, which also keeps the last callback from running.
            node.Destroy();
            To(2, 0.1f).OnComplete(Note("started"));
        })
        .Append(MoveTo(node, {}, 1))
        .AppendCallback(Note("never"));
    Step();
    Step();
    // The tween started in the callback joins during the first step, has its first turn in the
    // second and completes in it.
    EXPECT_EQ(Log(), "started ");
}

TEST_F(TweenTest, AFailureIsLoggedOnceAndEndsItsTweenAlone) {
    Node& node = Node::Create("Cat");
    Animate(1, [](float) { throw std::runtime_error("no paw"); }, 0, 1).BoundTo(node).OnEnd(Note("end"));
    To(1, 0.3f).OnStart([] { throw std::runtime_error("no tail"); });
    const LogCapture lines;
    EXPECT_EQ(Way(3), "33 67 100 ");
    EXPECT_EQ(Log(), "end ");
    // One line for each tween. A setter that throws ends its tween, while a throw from OnStart is
    // only logged and the value still reaches 100.
    EXPECT_EQ(lines.Lines().size(), 2u);
    EXPECT_EQ(lines.Count("node 'Cat' failed: no paw"), 1);
}

TEST_F(TweenTest, TurnsTheShortestWayOrAsFarAsTheAnglesSay) {
    Node& node = Node::Create("node");
    auto angles = [&](float from, float to, Turn turn) {
        node.SetLocalRotation(Quat::AboutZ(from));
        RotateTo(node, {0, 0, to}, 0.4f, turn).Ease(Easing::Linear);
        std::string way;
        for (int i = 0; i < 4; ++i) {
            Step();
            // The remainder writes an angle that rounds to 360 as 0.
            way += std::to_string(std::lround(node.LocalRotation().ToEuler().z) % 360) + " ";
        }
        return way;
    };
    // From 350 to 30 the short way is 40 degrees forwards, so 10 a step across 0. The next line
    // goes the same 40 back.
    EXPECT_EQ(angles(350, 30, Turn::ShortestWay), "0 10 20 30 ");
    EXPECT_EQ(angles(30, 350, Turn::ShortestWay), "20 10 0 350 ");
    EXPECT_EQ(angles(0, 360, Turn::Full), "90 180 270 0 ");
    // Two whole turns backwards in four steps make 180 degrees each, so the node faces only two
    // ways.
    EXPECT_EQ(angles(0, -720, Turn::Full), "180 0 180 0 ");
}

TEST_F(TweenTest, APunchSwingsOutAndBackAsFarAsItIsElasticAndComesHome) {
    for (const float elasticity : {0.0f, 0.9f}) {
        Node& node = Node::Create("node");
        PunchScale(node, {0.5f, 0.5f, 0}, 0.4f, 4, elasticity);
        float least = 1, most = 1;
        for (int i = 0; i < 25; ++i) {
            // The 25 steps make 0.5 s, more than the punch's 0.4 s, so the scale is checked after
            // it has come home.
            Step(0.02f);
            least = std::min(least, node.LocalScale().x);
            most = std::max(most, node.LocalScale().x);
        }
        EXPECT_NEAR(most, 1.5f, 0.01f);
        // Without elasticity the scale stays at 1 or above; with 0.9 it swings down to 1 - 0.3375
        // = 0.6625.
        EXPECT_NEAR(least, 1 - 0.375f * elasticity, 0.01f);
        EXPECT_EQ(node.LocalScale(), Vec3(1, 1, 1));
    }
}

TEST_F(TweenTest, JumpsAlongArcsAndShakesComeHomeAlsoWhenKilled) {
    Node& node = Node::Create("node");
    node.SetLocalPosition({1, 1, 0});
    JumpTo(node, {5, 3, 0}, 2, 2, 0.4f).Ease(Easing::Linear);
    Step();
    // After a quarter of the way the straight line is at (2, 1.5), and the height of 2 on top of
    // it gives 3.5.
    EXPECT_EQ(node.Position(), Vec3(2, 3.5f, 0));  // the top of the first arc
    Step();
    // Half of the time is one of the two jumps, so the node touches the straight line again.
    EXPECT_EQ(node.Position(), Vec3(3, 2, 0));
    Step(1);
    EXPECT_EQ(node.Position(), Vec3(5, 3, 0));

    for (const bool isKilled : {false, true}) {
        ShakePosition(node, 0.4f, {0.1f, 0.3f, 0}, 6, 90);
        float farthest = 0;
        for (int i = 0; i < 15; ++i) {
            Step(0.02f);
            farthest = std::max(farthest, Distance(node.Position(), {5, 3, 0}));
        }
        EXPECT_GT(farthest, 0.05f);
        EXPECT_LE(farthest, 0.3f);
        if (isKilled) {
            // After 15 steps of 0.02 s the shake has 0.1 s left, so it is killed in mid-swing; the
            // other round lets that last step finish it.
            EXPECT_EQ(KillTweens(&node), 1);
        } else {
            Step();
        }
        EXPECT_EQ(node.Position(), Vec3(5, 3, 0));
    }
    // What else moves it counts.
    ShakePosition(node, 0.4f, {0.1f, 0.1f, 0});
    Step();
    node.SetLocalPosition(node.LocalPosition() + Vec3{1, 0, 0});
    Step(1);
    // The shake ends about the moved position, not at one remembered from its start, so the extra
    // 1 stays. Adding and removing offsets may leave a rounding error, hence the small distance
    // allowed.
    EXPECT_LT(Distance(node.Position(), {6, 3, 0}), 1e-5f);
}

}  // namespace
}  // namespace quenrel
