// Mia draws with the real drawer, and Tom watches through the real server's library.
#include "Game/RealtimeMultiplayer/MatchFlow/Lines/RemoteLineVisualizer.h"

#include "Engine/Base/Random.h"
#include "Engine/Graphics/Camera.h"
#include "Engine/Scene/Template.h"
#include "Game/App/GameApp.h"
#include "Game/DrawScripts/Input/InputRouter.h"
#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"
#include "Game/DrawScripts/Strokes/DrawnLine.h"
#include "Game/GuidedDrawing/FinalAnimation/IFinalDrawingAnimation.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lines/RealtimeLineMeshDrawer.h"
#include "Game/Testing/FakeLineTypes.h"
#include "Game/Testing/RoomStrokes.h"
#include "Game/Testing/TestRoom.h"

namespace quenrel {
namespace {

using testing::IsEmpty;

struct CountingPlayback : IFinalDrawingAnimationPlaybackService, IFinalDrawingAnimationPlaybackHandle {
    std::shared_ptr<IFinalDrawingAnimationPlaybackHandle> TryStart(DrawnStepsContainer*,
                                                                   const FinalDrawingAnimationPlan*) override {
        ++running;
        return {this, [](auto*) {}};
    }
    void Stop() override { --running; }
    int running = 0;
};

class RemoteLines : public TestRoom {
protected:
    RemoteLines() {
        GameApp::OpenResources();
        GameApp::AddComponentTypes();
        camera.isMain = true;
        camera.GetNode().SetLocalPosition({0, 0, -10});
        Gather({&mia, &tom, &zoe});
        mia.service.SetRoomGo(true);
        drawer.Initialize(&router, &camera, &mia.service);
        UseBrush(LineDrawnType::Contour);
        drawer.Activate();
        drawer.LineDrawn.Subscribe(this, [this](const auto& line) {
            drawn.push_back(line);
            drawer.SetSortingOrder(static_cast<int>(drawn.size()) + 1);
        });
        drawer.SetSortingOrder(1);
        Watch();
    }
    ~RemoteLines() override {
        drawer.Shutdown();
        viz->RemoveVisualizer();
    }

    void Watch() {
        if (viz) viz->RemoveVisualizer();
        viz = Template::Load("Tools/RemoteLineVisualizer")->Instantiate<RemoteLineVisualizer>();
        viz->Construct(&playback, &lineTypes);
        viz->Initialize(&tom.service, 1, 0);
    }
    void UseBrush(LineDrawnType type) {
        drawer.ApplySettings(lineTypes.CreateRuntime(type, {1, 0.5f, 0, 1}, 0.1f, LineAnimationType::None), 0);
    }

    void Press(float y) { router.PrimaryDown.Raise(pen = {200, y}); }
    void Move(int frames) {
        for (int i = 0; i < frames; ++i) {
            router.PrimaryMove.Raise(pen += {12, 6 * std::sin(0.2f * static_cast<float>(i))});
            loop.Step();
        }
    }
    void Lift() {
        router.PrimaryUp.Raise(pen);
        Settle();
    }
    void Draw(float y, int frames = 20) {
        Press(y);
        Move(frames);
        Lift();
    }
    void Undo() {
        drawn.pop_back();
        drawer.SetSortingOrder(static_cast<int>(drawn.size()) + 1);
        mia.service.SendRemoveLine();
        Settle();
    }
    // As if Mia had told it after a return.
    void Tell(std::vector<FinalStrokeData> strokes) {
        tom.service.OnDrawingSnapshotApplied.Raise({.ownerActorNumber = 1, .strokes = std::move(strokes)});
    }

    std::vector<LineMeshRenderer*> Shown() { return viz->GetNode().GetAllBelow<LineMeshRenderer>(); }
    std::vector<LineDataForSave> Exported() { return viz->BuildDrawingDataSnapshot("Mia", 0, 1, 1).Lines; }
    void ExpectWhatMiaHas() {
        const std::vector<LineDataForSave> lines = Exported();
        EXPECT_EQ(Shown().size(), drawn.size());
        ASSERT_EQ(lines.size(), drawn.size());
        for (size_t i = 0; i < lines.size(); ++i) {
            EXPECT_EQ(lines[i].Points.front().XY(), drawn[i]->Points().front().XY()) << i;
            EXPECT_EQ(lines[i].Points.back().XY(), drawn[i]->Points().back().XY()) << i;
            EXPECT_EQ(lines[i].LineColor, drawn[i]->Color());
            EXPECT_FLOAT_EQ(lines[i].LineWidth, drawn[i]->Width());
        }
    }

    FakeLineTypes lineTypes;
    CountingPlayback playback;
    Camera& camera = Node::Create("Camera").Add<Camera>();
    InputRouter& router = Node::Create("Router").Add<InputRouter>();
    RealtimeLineMeshDrawer& drawer = Node::Create("Drawer").Add<RealtimeLineMeshDrawer>();
    Vec2 pen;
    std::vector<std::shared_ptr<DrawnLine>> drawn;
    Ref<RemoteLineVisualizer> viz;
};

TEST_F(RemoteLines, ShowWhatTheAuthorHasThroughTapsUndosAndInterruptions) {
    Draw(100);
    Draw(200, 0);
    Draw(200, 0);
    UseBrush(LineDrawnType::StampCrayon);
    Draw(300);
    ExpectWhatMiaHas();
    Undo();
    Undo();
    ExpectWhatMiaHas();

    Press(400);
    Move(10);
    router.PrimaryCancelled.Raise();
    Press(500);
    Move(10);
    drawer.Deactivate();
    Settle();
    EXPECT_EQ(drawn.size(), 4u);
    ExpectWhatMiaHas();
    EXPECT_EQ(viz->BuildPreviewLines().size(), 4u);
    Watch();  // and the room has kept the same
    ExpectWhatMiaHas();
}

TEST_F(RemoteLines, ReachAPenThatRests) {
    for (const LineDrawnType brush : {LineDrawnType::Contour, LineDrawnType::StampSpray}) {
        for (const int frames : {8, 9, 10}) {
            UseBrush(brush);
            Press(100);
            Move(frames);
            Settle();
            EXPECT_EQ(Shown().back()->Positions().back().XY(), camera.ScreenToWorld(pen).XY());
            Lift();
        }
    }
}

// Who comes back gets only the records, and there is space for so many points.
TEST_F(RemoteLines, HaveEveryTurnOfAScribbleHoweverLongItGoesOn) {
    const struct {
        int rows, moves;
        size_t mostPoints;
    } scribbles[] = {{160, 10, 500}, {600, 2, 1500}};
    for (const auto& [rows, moves, mostPoints] : scribbles) {
        drawn.clear();
        Press(300);
        for (int row = 0; row < rows; ++row) {
            for (int i = 0; i < moves; ++i) {
                router.PrimaryMove.Raise(pen += {row % 2 == 0 ? 60.0f : -60.0f, row % 40 < 20 ? 1.5f : -1.5f});
            }
            loop.Step();
        }
        Lift();
        ExpectWhatMiaHas();

        const std::vector<FinalStrokeData> records = tom.service.BuildDrawingSnapshot().strokes;
        ASSERT_EQ(records.size(), drawn.size());
        size_t points = 0;
        float farthest = 0;
        for (size_t i = 0; i < records.size(); ++i) {
            const auto& [xs, ys] = std::tie(records[i].xs, records[i].ys);
            points += xs.size();
            size_t next = 1;
            for (const Vec3 point : drawn[i]->Points()) {
                const Vec2 to{xs[next], ys[next]};
                farthest = std::max(farthest, SquaredDistanceToSegment(point.XY(), {xs[next - 1], ys[next - 1]}, to));
                if (point.XY() == to && next + 1 < xs.size()) ++next;
            }
        }
        EXPECT_LT(std::sqrt(farthest), 2 * camera.WorldUnitsPerPixel());
        EXPECT_LT(points, mostPoints);
        points = 0;
        for (const LineDataForSave& line : Exported()) points += line.Points.size();
        EXPECT_LT(points, 3 * mostPoints);
        while (!drawn.empty()) Undo();
        EXPECT_THAT(Shown(), IsEmpty());
    }
}

TEST_F(RemoteLines, AreAsRoundAsTheyWereDrawn) {
    const auto drawRound = [&](float radius, int moves) {
        const auto onCircle = [radius](int i) {
            return Vec2{500, 300} + Vec2{std::cos(0.05f * i), std::sin(0.05f * i)} * radius;
        };
        router.PrimaryDown.Raise(onCircle(0));
        for (int i = 1; i < moves; ++i) {
            router.PrimaryMove.Raise(pen = onCircle(i));
            loop.Step();
        }
        Lift();
    };
    const auto sharpestBend = [&] {
        const std::vector<Vec3> points = Exported().back().Points;
        float least = 1;
        for (size_t i = 2; i + 3 < points.size(); ++i) {  // up to where the pen was lifted
            const Vec3 in = points[i - 1] - points[i - 2], out = points[i] - points[i - 1];
            least = std::min(least, Dot(in.Normalized(), out.Normalized()));
        }
        return std::acos(least) * kRadToDeg;
    };
    const struct {
        float radius;
        int moves;
    } bends[] = {{60, 120}, {200, 120}, {200, 700}};  // the last is a snail's house, and goes round five times
    for (const auto& [radius, moves] : bends) {
        drawRound(radius, moves);
        EXPECT_LT(sharpestBend(), 8) << radius;
        Watch();
        EXPECT_LT(sharpestBend(), 8) << radius << " after a return";
    }
}

// Quick shading has more turns than the room keeps points, whatever the brush.
TEST_F(RemoteLines, KeepTheWholeWayOfAPencilThatGoesToAndFro) {
    const auto lengthOf = [](std::span<const Vec3> points) {
        float length = 0;
        for (size_t i = 1; i < points.size(); ++i) length += Distance(points[i - 1], points[i]);
        return length;
    };
    UseBrush(LineDrawnType::StampPencil);
    Press(300);
    for (int i = 0; i < 900; ++i) {
        router.PrimaryMove.Raise(pen += {i % 2 == 0 ? 20.0f : -20.0f, 0.3f});
        loop.Step();
    }
    Lift();
    ExpectWhatMiaHas();
    for (const bool hasReturned : {false, true}) {
        if (hasReturned) Watch();
        const std::vector<LineDataForSave> shown = Exported();
        for (size_t i = 0; i < shown.size(); ++i) {
            EXPECT_GT(lengthOf(shown[i].Points), 0.8f * lengthOf(drawn[i]->Points())) << hasReturned;
        }
    }
}

TEST_F(RemoteLines, BecomeWhatTheAuthorTellsAfterAReturn) {
    Draw(100);
    Draw(200, 400);  // of which the room keeps only what shows it
    Draw(300);
    const std::vector<FinalStrokeData> three = zoe.service.BuildDrawingSnapshot().strokes;
    Tell(three);
    ExpectWhatMiaHas();
    Undo();
    const std::vector<FinalStrokeData> two = zoe.service.BuildDrawingSnapshot().strokes;
    Tell(three);
    EXPECT_EQ(Shown().size(), 3u);
    Tell(two);
    ExpectWhatMiaHas();
}

TEST_F(RemoteLines, CatchUpForWhoComesBackInTheMiddleOfAStroke) {
    Draw(100);
    LoseConnection(tom);
    Draw(200);
    Press(300);
    Move(10);
    ComeBack(tom);
    Watch();
    Move(10);
    Lift();
    ExpectWhatMiaHas();
    Undo();
    Undo();
    ExpectWhatMiaHas();
}

TEST_F(RemoteLines, PutWhatWasMissedBelowWhatWasDrawnSince) {
    Draw(100);
    Draw(200);
    viz->Disable(true);
    EXPECT_THAT(Shown(), IsEmpty());
    viz->Enable();
    Draw(300);
    Tell(zoe.service.BuildDrawingSnapshot().strokes);
    Undo();
    ExpectWhatMiaHas();
}

TEST_F(RemoteLines, GetAStrokeThatADropCutOffWhenItsAuthorIsBack) {
    Draw(100);
    Draw(200);
    Press(300);
    Move(10);
    mia.service.SendEndLine();  // and the record never follows
    Settle();
    LoseConnection(mia);
    EXPECT_EQ(Shown().size(), 2u);
    Lift();

    ComeBack(mia);
    ExpectWhatMiaHas();
    Undo();
    Draw(400);
    ExpectWhatMiaHas();
}

TEST_F(RemoteLines, KeepNoStrokeThatItsAuthorsGameRejects) {
    Draw(100);
    drawer.LineDrawn.Subscribe(this, [this](const auto&) { mia.service.SendRemoveLine(); });
    Draw(200);
    ExpectWhatMiaHas();
    Watch();
    ExpectWhatMiaHas();
}

TEST_F(RemoteLines, ComeAliveOnceWithPlanAndCompletionInEitherOrder) {
    const FinalDrawingAnimationPlan plan;
    Draw(100);
    viz->CompleteAndPlayFinalAnimation();
    EXPECT_EQ(playback.running, 0);
    for (int i = 0; i < 2; ++i) mia.service.SendFinalAnimationPlan(&plan);
    Settle();
    Tell(zoe.service.BuildDrawingSnapshot().strokes);
    EXPECT_EQ(playback.running, 1);

    mia.service.SendFinalStroke(NumberedStroke(9));
    Tell(mia.service.BuildDrawingSnapshot().strokes);
    viz->SetFinalAnimationPlan(&plan);
    EXPECT_EQ(playback.running, 0);
    viz->CompleteAndPlayFinalAnimation();
    EXPECT_EQ(playback.running, 1);
    viz->Disable(false);
    EXPECT_EQ(playback.running, 0);
    EXPECT_EQ(Exported().size(), 2u);
}

TEST_F(RemoteLines, StayWithinBoundsWhateverAPeerSends) {
    const BeginLineData begin{.lineWidth = 0.1f, .a = 1, .actorNumber = 1, .lineType = 1};
    for (int i = 0; i < 100; ++i) tom.service.OnBeginLineReceived.Raise(begin);
    EXPECT_EQ(Shown().size(), 1u);

    for (const float reach : {0.01f, 900.0f}) {
        tom.service.OnBeginLineReceived.Raise(begin);
        for (int i = 0; i < 50'000; ++i) tom.service.OnAppendLineReceived.Raise({{reach, 0}, {0, reach}, 1});
        tom.service.OnEndLineReceived.Raise(1);
        EXPECT_TRUE(ReplayLineFactory::IsPlausible(Exported().back()));
    }
    EXPECT_EQ(Exported().size(), 1u);

    std::vector<FinalStrokeData> many;
    for (int i = 0; i < 3100; ++i) many.push_back(NumberedStroke(i, 2));
    Tell(many);
    EXPECT_EQ(Shown().size(), RemoteStrokes::kMostStrokes);
}

// Whoever comes back gets only the records. So nothing else may stay on the others' pages.
TEST_F(RemoteLines, ShowNothingThatWhoComesBackWouldNotSee) {
    Draw(100);
    const auto scribble = [this](int number, float reach) {
        const FinalStrokeData record = NumberedStroke(number);
        const std::vector<float> xs{reach, record.xs.back()}, ys{reach, record.ys.back()};
        mia.service.SendBeginLine({record.xs[0], record.ys[0], 0}, record.lineWidth, {1, 0, 0, 1}, "Contour", number,
                                  record.stepIndex, LineDrawnType::Contour);
        mia.service.SendAppendLine(xs, ys);
        return record;
    };
    for (const bool isRecordedFirst : {true, false}) {
        const FinalStrokeData record = scribble(7 + isRecordedFirst, 9);
        if (isRecordedFirst) mia.service.SendFinalStroke(record);
        mia.service.SendEndLine();
        if (!isRecordedFirst) Settle(), mia.service.SendFinalStroke(record);
        Settle();
        for (const LineDataForSave& line : Exported()) {
            for (const Vec3 point : line.Points) ASSERT_LT(point.x, 8);
        }
    }
    mia.service.SendFinalStroke(scribble(9, 1));
    mia.service.SendRemoveLine();
    mia.service.SendEndLine();
    Settle();
    EXPECT_EQ(Exported().size(), 3u);

    scribble(10, 1);
    mia.service.SendEndLine();  // without a record
    Draw(200);
    EXPECT_EQ(Exported().size(), 4u);
    Watch();
    EXPECT_EQ(Exported().size(), 4u);
}

// Each kind is a few small messages, and took many seconds to paint or to save.
TEST_F(RemoteLines, TakeOnlySoMuchOfRecordsThatCostMoreThanTheirPointsTell) {
    const struct {
        float width, reach;
        int points;
        size_t leastKept, mostKept;  // the last is how children colour in
    } kinds[] = {{0.01f, 900, 11, 1, 8}, {1, 0.01f, 1500, 1, 45}, {50, 10, 30, 90, 110}};
    for (const auto& kind : kinds) {
        std::vector<FinalStrokeData> many;
        for (int number = 0; number < 200; ++number) {
            FinalStrokeData zigzag = NumberedStroke(number, kind.points);
            zigzag.lineWidth = kind.width;
            for (size_t i = 0; i < zigzag.xs.size(); ++i) {
                zigzag.xs[i] = i % 2 ? kind.reach : 0;
                zigzag.ys[i] = 0;
            }
            many.push_back(zigzag);
        }
        Tell(many);
        ASSERT_THAT(Exported(),
                    testing::SizeIs(testing::AllOf(testing::Ge(kind.leastKept), testing::Le(kind.mostKept))));
        EXPECT_LT(Exported()[0].LineWidth, 2);
        Watch();
    }
}

TEST_F(RemoteLines, TurnIntoPlainInkOnAllPagesWhatExceedsTheAuthorsShareOfPaint) {
    const auto isStamped = [](const LineMeshRenderer* line) { return line->IsStampMode(); };
    const auto ownLines = [this] {
        std::vector<LineMeshRenderer*> lines;
        for (const auto& line : drawn) lines.push_back(line->TryGetSceneComponent<LineMeshRenderer>());
        return lines;
    };
    for (int number = 0; number < 60; ++number) {  // behind the game's back
        FinalStrokeData wide = NumberedStroke(1000 + number);
        wide.lineType = static_cast<int>(LineDrawnType::StampWatercolor);
        wide.lineWidth = 0.35f;
        wide.xs.back() = 12;
        wide.ys.back() = 6;
        mia.service.SendFinalStroke(wide);
    }
    UseBrush(LineDrawnType::StampWatercolor);
    Draw(100);
    EXPECT_FALSE(isStamped(ownLines()[0]));
    EXPECT_FALSE(isStamped(Shown().back()));
    EXPECT_TRUE(isStamped(Shown().front()));
    EXPECT_FALSE(LineDrawnTypeUtility::IsStamp(Exported().back().LineType));
    Watch();
    EXPECT_LT(std::ranges::count_if(Shown(), isStamped), 50);
    EXPECT_EQ(Shown().size(), 61u);
}

// A point a frame, sent in twos. Gives for each frame how many come out.
std::vector<int> PlayedOut(const std::function<int(int)>& delayInFrames) {
    PointPlayout playout;
    std::vector<int> counts;
    for (int frame = 0, batch = 0; frame < 600; ++frame) {
        for (; 2 * batch + delayInFrames(batch) <= frame; ++batch) playout.Add(std::array<Vec2, 2>{}, frame / 60.0);
        counts.push_back(0);
        while (playout.TakeDue(frame / 60.0)) ++counts.back();
    }
    return counts;
}

TEST(PointPlayout, LetsOutAPointAFrameOfBatchesThatAreOnTime) {
    EXPECT_THAT(PlayedOut([](int) { return 0; }), testing::Each(1));
}

TEST(PointPlayout, EvensOutBatchesThatComeInHeaps) {
    Random::Seed(3);
    std::vector<int> delays(400);
    for (int& delay : delays) delay = Random::Range(0, 8);
    const std::vector<int> counts = PlayedOut([&](int batch) { return delays[static_cast<size_t>(batch)]; });
    const auto settled = std::span(counts).subspan(60);
    EXPECT_LE(std::ranges::max(settled), 2);
    EXPECT_LT(std::ranges::count(settled, 0), 54) << "as they arrive, three frames in four have none";
}

}  // namespace
}  // namespace quenrel
