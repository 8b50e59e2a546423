#include "Engine/Base/Random.h"
#include "Engine/Testing/TimedFingers.h"
#include "Game/DrawScripts/Drawers/DotCursorController.h"
#include "Game/DrawScripts/Drawers/LineMeshDrawer.h"
#include "Game/DrawScripts/Drawers/PixelLineDrawer.h"
#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"
#include "Game/DrawScripts/Strokes/DrawnLine.h"
#include "Game/DrawScripts/Strokes/FinalStrokeData.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lines/RealtimeLineMeshDrawer.h"
#include "Game/RealtimeMultiplayer/Networking/Service/RealtimeMultiplayerService.h"
#include "Game/Testing/DrawingFixture.h"

namespace quenrel {
namespace {

struct Unconnected {
    RoomClient client{nullptr, nullptr};
};

// Writes down what the other players hear.
struct Listening : Unconnected, RealtimeMultiplayerService {
    Listening() : RealtimeMultiplayerService(&client, nullptr, nullptr) {}
    void SendBeginLine(Vec3, float, Color, const std::string& layer, int, int, LineDrawnType) override {
        heard += "begin:" + layer + " ";
    }
    void SendAppendLine(std::span<const float> xs, std::span<const float>) override {
        sentXs.insert(sentXs.end(), xs.begin(), xs.end());
    }
    void SendEndLine() override { heard += "end "; }
    bool SendFinalStroke(const FinalStrokeData& stroke) override {
        heard += "final ";
        final = stroke;
        return true;
    }

    std::string heard;
    std::vector<float> sentXs;
    FinalStrokeData final;
};

class LineDrawersTest : public DrawingFixture {
protected:
    explicit LineDrawersTest(std::unique_ptr<IWindow> window = nullptr) : DrawingFixture(std::move(window)) {}

    template <class Drawer>
    Drawer& Start(std::shared_ptr<LineRuntimeSettings> settings) {
        auto& drawer = Node::Create("Drawer").Add<Drawer>();
        if constexpr (std::is_same_v<Drawer, RealtimeLineMeshDrawer>) {
            drawer.Initialize(&router, &camera, &net);
        } else {
            drawer.Initialize(&router, &camera);
        }
        drawer.ApplySettings(std::move(settings), 0);
        drawer.Activate();
        drawer.LineDrawn.Subscribe(this, [this](const auto& line) { lines.push_back(line); });
        return drawer;
    }
    static size_t StrokesOnScreen() { return World::Current().FindAll<LineMeshRenderer>().size(); }

    Listening net;
    std::vector<std::shared_ptr<DrawnLine>> lines;
};

TEST_F(LineDrawersTest, TheLineEndsUnderTheFingerInEveryFrame) {
    for (const float orthographicSize : {5.0f, 0.5f, 11.0f}) {
        camera.orthographicSize = orthographicSize;
        auto& drawer = Start<LineMeshDrawer>(PlainInk(0.01f));
        for (int i = 0; i < 200; ++i) {
            const float t = static_cast<float>(i) * 0.05f;
            const Vec2 finger{960 + 300 * std::cos(t) + 40 * std::sin(9 * t), 540 + 300 * std::sin(1.3f * t)};
            Mouse(finger, true);
            const auto* stroke = World::Current().FindAll<LineMeshRenderer>().back();
            const Vec2 end = camera.WorldToScreen(stroke->Positions().back());
            ASSERT_LE(Distance(end, finger), 2.0f) << i << " at size " << orthographicSize;
        }
        Mouse({960, 540}, false);
        drawer.Shutdown();
    }
}

// A child's quick scribble, with corners: what it looks like must not depend on the machine.
TEST_F(LineDrawersTest, AStrokeLooksTheSameInFramesOfAnyLength) {
    Start<LineMeshDrawer>(PlainInk());
    const auto scribble = [](double seconds) {
        const auto t = static_cast<float>(seconds);
        return Vec2{300 + 1000 * t, 540 + 600 * std::abs(std::remainder(5 * t, 1.0f)) + 80 * std::sin(20 * t)};
    };
    for (const std::vector<double>& frames : TimedFingers::AllFrames()) {
        TimedFingers{loop, frames}.Draw(1.2, {scribble});
        ASSERT_FALSE(lines.empty());
        const auto farthest = [](const DrawnLine& from, const DrawnLine& to) {
            float most = 0;
            for (const Vec3 point : from.Points()) {
                float least = std::numeric_limits<float>::max();
                for (const Vec3 other : to.Points()) least = std::min(least, Distance(point, other));
                most = std::max(most, least);
            }
            return most;
        };
        const float pixel = camera.WorldUnitsPerPixel();
        EXPECT_LT(farthest(*lines[0], *lines.back()), 3 * pixel) << frames[0];
        EXPECT_LT(farthest(*lines.back(), *lines[0]), 3 * pixel) << frames[0];
    }
    EXPECT_EQ(lines.size(), TimedFingers::AllFrames().size());
}

TEST_F(LineDrawersTest, ALineIsCalmThoughTheScreenTrembles) {
    Start<LineMeshDrawer>(PlainInk());
    const auto trembling = [](double seconds) {
        const float way = 700 * static_cast<float>(seconds);
        return Vec2{300 + way + Random::Range(-2.5f, 2.5f), 500 + 0.3f * way + Random::Range(-2.5f, 2.5f)};
    };
    for (const double frames : {30, 60}) {
        for (const double reports : {60, 120, 240}) {
            Random::Seed(1);
            TimedFingers{loop, {1 / frames}, reports}.Draw(1.5, {trembling});
            const std::span<const Vec3> points = lines.back()->Points();
            float turns = 0;  // in degrees, to and fro
            for (size_t i = 2; i < points.size(); ++i) {
                turns += std::abs(SignedAngle((points[i - 1] - points[i - 2]).XY(), (points[i] - points[i - 1]).XY()));
            }
            EXPECT_LT(turns, 900) << frames << " frames, " << reports << " reports";
        }
    }
}

TEST_F(LineDrawersTest, AQuickSmallCircleStaysRound) {
    Start<LineMeshDrawer>(PlainInk());
    constexpr float kRadius = 25;
    const auto circling = [](double seconds) {
        const float angle = 1000 * static_cast<float>(seconds) / kRadius;
        return Vec2{960, 540} + Vec2{std::cos(angle), std::sin(angle)} * kRadius;
    };
    for (const double reports : {60, 120, 240}) {
        TimedFingers{loop, {1.0 / 30}, reports}.Draw(0.6, {circling});
        for (const Vec3 point : lines.back()->Points()) {
            ASSERT_NEAR(Distance(camera.WorldToScreen(point), {960, 540}), kRadius, 2.5f) << reports << " reports";
        }
    }
}

TEST_F(LineDrawersTest, StampsFollowTheFingerFromTheFirstFrameOn) {
    const auto settings = PlainInk();
    settings->lineType = LineDrawnType::StampPencil;
    settings->meshMode = StrokeMeshMode::Stamp;
    Start<LineMeshDrawer>(settings);
    for (int i = 0; i < 30; ++i) {
        const Vec2 finger{100.0f + 50 * i, 500};
        Mouse(finger, true);
        EXPECT_GE(camera.WorldToScreen(World::Current().Find<LineMeshRenderer>()->WorldBounds().max).x, finger.x) << i;
    }
}

TEST_F(LineDrawersTest, AQuickTapLeavesNothingAndARestingFingerADot) {
    Start<LineMeshDrawer>(PlainInk());
    for (const int frames : {2, 6}) {  // 33 and 100 ms
        for (int i = 0; i < frames; ++i) Fingers({{500, 500}});
        Fingers({});
        EXPECT_EQ(StrokesOnScreen(), frames == 2 ? 0u : 1u);
    }
    ASSERT_EQ(lines.size(), 1u);
    EXPECT_NEAR(lines[0]->Bounds().Size().x, lines[0]->Width(), 0.01f);
}

TEST_F(LineDrawersTest, ADotIsUnderThePointerForAsLongAsItDraws) {
    Node& cursor = Node::Create("DotCursor", &Start<LineMeshDrawer>(PlainInk()).GetNode());
    cursor.Add<DotCursorController>();
    const Renderer& dot = *cursor.Get<Renderer>();
    for (const bool isBrokenOff : {false, true}) {
        EXPECT_FALSE(dot.IsVisible());
        Mouse({300, 300}, true);
        Mouse({400, 350}, true);
        EXPECT_TRUE(dot.IsVisible());
        EXPECT_LT(Distance(camera.WorldToScreen(dot.WorldBounds().Center()), Vec2{400, 350}), 0.1f);
        if (isBrokenOff) router.ResetState();
        Mouse({400, 350}, false);
    }
    EXPECT_FALSE(dot.IsVisible());
}

TEST_F(LineDrawersTest, ALongScribbleHasNoGapAndIsUndoneInParts) {
    Start<LineMeshDrawer>(PlainInk());
    Stroke([](float t) { return Vec2{960 + 800 * std::sin(91 * t), 540 + 450 * std::sin(64 * t)}; }, 900);
    ASSERT_GE(lines.size(), 3u);
    for (size_t i = 1; i < lines.size(); ++i) {
        // The next part starts with the last stretch of the one before.
        const Vec3 start = lines[i]->Points().front();
        const auto last = lines[i - 1]->Points().last(30);
        EXPECT_TRUE(std::ranges::any_of(last, [&](Vec3 p) { return Distance(p, start) < 0.05f; })) << i;
    }
    EXPECT_EQ(StrokesOnScreen(), lines.size());
    lines.back()->Erase();
    EXPECT_EQ(StrokesOnScreen(), lines.size() - 1);
    EXPECT_GT(lines.back()->PointCount(), 1) << "the record stays readable";
}

TEST_F(LineDrawersTest, ARecordKeepsWhatWasDrawn) {
    const auto settings = PlainInk(0.2f);
    settings->animationType = LineAnimationType::LightningForkLine;
    Start<LineMeshDrawer>(settings);
    Stroke({500, 500}, {1000, 500}, 30);
    loop.StepFor(1);  // the bolt strikes, and the record doesn't mind
    ASSERT_EQ(lines.size(), 1u);
    const DrawnLine& line = *lines[0];
    EXPECT_FLOAT_EQ(line.Width(), 0.28f) << "of the visible ink";
    EXPECT_EQ(line.DurationMs, 500);
    EXPECT_EQ(line.LineType(), LineDrawnType::Sketch);
    EXPECT_NEAR(line.Points().front().x, camera.ScreenToWorld({500, 500}).x, 1e-4f);
    EXPECT_NEAR(line.Points().back().x, camera.ScreenToWorld({1000, 500}).x, 1e-4f);
    EXPECT_GT(line.Bounds().Size().x, 4);
}

TEST_F(LineDrawersTest, AStrokeThatIsBuiltAnewKeepsThePlaceItsRecordWasGiven) {
    const auto settings = PlainInk();
    settings->animationType = LineAnimationType::WobbleForm;
    Start<LineMeshDrawer>(settings);
    Stroke({500, 500}, {1000, 500});
    lines[0]->SetSortingLayerName("Fill");
    lines[0]->SetSortingOrder(203);
    loop.StepFor(0.2);
    EXPECT_EQ(lines[0]->TryGetSceneComponent<Renderer>()->SortingLayer(), "Fill");
    EXPECT_EQ(lines[0]->TryGetSceneComponent<Renderer>()->SortingOrder(), 203);
}

// The same stroke with every drawer, broken off in the middle by something else.
TEST_F(LineDrawersTest, WhatIsBrokenOffLeavesNothingWithoutARecord) {
    const std::function<void()> interruptions[] = {
        [&] { loop.SetFocus(false), loop.SetFocus(true); },
        [&] { router.StopInput(), router.StartInput(); },
        [&] { controller.MoveToPosition({0, 0, -10}, 5, 0); },
    };
    auto& mesh = Start<LineMeshDrawer>(PlainInk());
    for (const auto& interrupt : interruptions) {
        Stroke({300, 300}, {600, 300});
        for (int i = 0; i < 20; ++i) Mouse({300.0f + 20 * i, 600}, true);
        interrupt();
        Mouse({700, 600}, false);
        loop.StepFor(0.1);
        EXPECT_EQ(StrokesOnScreen(), lines.size());
    }
    EXPECT_EQ(lines.size(), 3u);
    mesh.Shutdown();

    auto& realtime = Start<RealtimeLineMeshDrawer>(PlainInk());
    for (const auto& interrupt : interruptions) {
        net.heard.clear();
        for (int i = 0; i < 20; ++i) Mouse({300.0f + 20 * i, 600}, true);
        interrupt();
        Mouse({700, 600}, false);
        loop.StepFor(0.1);
        EXPECT_EQ(StrokesOnScreen(), lines.size());
        EXPECT_EQ(net.heard, "begin:Contour end final ") << "the others have seen it: it ends like any stroke";
    }
    EXPECT_EQ(lines.size(), 6u);
    realtime.Shutdown();

    lines.clear();
    Start<PixelLineDrawer>(PlainInk());
    const auto* map = World::Current().Find<TileMap>();
    for (const auto& interrupt : interruptions) {
        for (int i = 0; i < 20; ++i) Mouse({300.0f + 20 * i, 600}, true);
        EXPECT_GT(map->CellCount(), 5);
        interrupt();
        Mouse({700, 600}, false);
        EXPECT_EQ(map->CellCount(), 0);
    }
    EXPECT_TRUE(lines.empty());
}

TEST_F(LineDrawersTest, OthersNeverHearOfAStrokeThatWasBrokenOffAtItsFirstPoint) {
    Start<RealtimeLineMeshDrawer>(PlainInk());
    Mouse({100, 100}, true);
    router.ResetState();
    Mouse({100, 100}, false);
    EXPECT_EQ(net.heard, "");
    EXPECT_EQ(StrokesOnScreen(), 0u);
    Stroke({1000, 500}, {1500, 500});
    EXPECT_FLOAT_EQ(net.sentXs.front(), camera.ScreenToWorld({1000, 500}).x);
}

TEST_F(LineDrawersTest, OthersKeepAStrokeAsItsDrawerSeesItThoughTheToolsChangeMeanwhile) {
    ILineDrawer& drawer = Start<RealtimeLineMeshDrawer>(PlainInk(0.1f));
    for (int i = 0; i < 20; ++i) Mouse({300.0f + 20 * i, 600}, true);
    const auto* activity = dynamic_cast<IStrokeActivityProvider*>(&drawer);
    EXPECT_TRUE(activity && activity->IsStrokeActive()) << "so that another brush waits for the stroke's end";
    drawer.SetLineWidth(0.3f);
    drawer.SetLineColor(kBlack);
    Mouse({700, 600}, false);
    EXPECT_FLOAT_EQ(net.final.lineWidth, 0.1f);
    EXPECT_EQ(net.final.b, PlainInk()->lineColor.b);
}

// Whoever gets a part of a long stroke may well end the step, or the drawing.
TEST_F(LineDrawersTest, AStrokeMayBeEndedWhileAPartOfItIsHandedOver) {
    const auto settings = PlainInk();
    settings->meshMode = StrokeMeshMode::Stamp;  // cut soon in a room too
    const std::function<void(ILineDrawer&)> endings[] = {
        [&](ILineDrawer&) { router.FinishStroke(); },
        [&](ILineDrawer&) { router.ResetState(); },
        [](ILineDrawer& drawer) { drawer.Shutdown(); },
    };
    for (const auto& end : endings) {
        for (const bool inRoom : {false, true}) {
            ILineDrawer& drawer = inRoom ? static_cast<ILineDrawer&>(Start<RealtimeLineMeshDrawer>(settings))
                                         : Start<LineMeshDrawer>(settings);
            drawer.LineDrawn.Subscribe(&end, [&](const auto&) { end(drawer); });
            const size_t before = lines.size();
            net.heard.clear();
            Stroke([](float t) { return Vec2{960 + 800 * std::sin(61 * t), 540 + 450 * std::sin(44 * t)}; }, 200);
            EXPECT_EQ(lines.size(), before + 1);
            EXPECT_EQ(StrokesOnScreen(), lines.size());
            EXPECT_EQ(net.heard, inRoom ? "begin:Contour end final " : "");
            drawer.Shutdown();
        }
    }
}

TEST_F(LineDrawersTest, TheSceneMayEndInTheMiddleOfAStroke) {
    auto& drawer = Start<RealtimeLineMeshDrawer>(PlainInk());
    for (int i = 0; i < 20; ++i) Mouse({300.0f + 20 * i, 600}, true);
    camera.GetNode().Destroy();  // the oldest goes first
    drawer.GetNode().Destroy();
    EXPECT_EQ(net.heard, "begin:Contour end final ");
}

TEST_F(LineDrawersTest, OthersHearOfATapAndOfALongStrokeOfStamps) {
    const auto settings = PlainInk(0.05f);
    settings->sortingLayerName = "";
    auto& drawer = Start<RealtimeLineMeshDrawer>(settings);
    drawer.SetSortingOrder(7);
    Mouse({500, 500}, true);
    Mouse({500, 500}, false);
    EXPECT_EQ(net.heard, "begin:Default end final ");
    EXPECT_EQ(net.sentXs.size(), 2u);
    EXPECT_EQ(net.final.xs.size(), 2u);
    EXPECT_EQ(net.final.sortingOrder, 7);
    EXPECT_FLOAT_EQ(net.final.lineWidth, 0.05f) << "of the brush";

    net.heard.clear();
    settings->lineType = LineDrawnType::StampSpray;
    settings->meshMode = StrokeMeshMode::Stamp;
    Stroke([](float t) { return Vec2{960 + 800 * std::sin(61 * t), 540 + 450 * std::sin(44 * t)}; }, 700);
    EXPECT_TRUE(net.heard.starts_with("begin:Default end final begin:Default end final ")) << net.heard;
    EXPECT_EQ(StrokesOnScreen(), lines.size());
}

TEST_F(LineDrawersTest, ACallOutOfOrderIsOneLineInTheLog) {
    const LogCapture log;
    auto& drawer = Node::Create("Drawer").Add<LineMeshDrawer>();
    drawer.ApplySettings(PlainInk(), 0);
    drawer.Initialize(&router, &camera);
    drawer.SetLineColor(kBlack);
    drawer.Activate();
    EXPECT_EQ(drawer.State(), DrawerState::Initialized);
    drawer.Shutdown();
    drawer.Initialize(&router, &camera);
    EXPECT_EQ(drawer.State(), DrawerState::Disposed);
    for (const std::string why :
         {"ApplySettings called before Initialize.", "SetLineColor called before ApplySettings.",
          "Activate called before ApplySettings.", "Initialize called after Shutdown."}) {
        EXPECT_EQ(log.Count("LineMeshDrawer: " + why), 1) << why;
    }
}

// --- pixels ------------------------------------------------------------------------------------------------------

class PixelLineDrawerTest : public LineDrawersTest {
protected:
    Vec2 MiddleOf(int x, int y) {
        return camera.WorldToScreen({(static_cast<float>(x) + 0.5f) * 0.2f, (static_cast<float>(y) + 0.5f) * 0.2f});
    }
};

TEST_F(PixelLineDrawerTest, PaintsTheCellsOfALine) {
    auto& drawer = Start<PixelLineDrawer>(PlainInk(0.08f));
    Mouse(MiddleOf(0, 0), true);
    EXPECT_TRUE(drawer.IsStrokeActive()) << "so that the hint rests, and a link asks";
    drawer.SetLineColor(kBlack);  // by another finger, for the next stroke
    drawer.SetLineWidth(3);
    Mouse(MiddleOf(3, 1), true);
    Mouse(MiddleOf(3, 1), false);
    ASSERT_EQ(lines.size(), 1u);
    const auto [map, cells] = lines[0]->AsTileLine();
    EXPECT_EQ(*cells, (std::vector<Cell>{{0, 0}, {1, 0}, {2, 1}, {3, 1}}));
    EXPECT_EQ(lines[0]->Color(), PlainInk()->lineColor);
    loop.StepFor(0.5);
    EXPECT_EQ(map->GetCellColor({3, 1}), PlainInk()->lineColor);
}

TEST_F(PixelLineDrawerTest, WiderBrushesPaintSquaresAsFarAsThePageGoes) {
    auto& drawer = Start<PixelLineDrawer>(PlainInk());
    drawer.maxBoundsSize = 10;
    const struct {
        float width;
        Vec2 tap;
        std::vector<Cell> cells;
    } cases[] = {
        {2.5f, MiddleOf(0, 0) + Vec2{5, -5}, {{0, -1}, {0, 0}, {1, -1}, {1, 0}}},  // around the nearest corner
        {7, MiddleOf(5, 5), {{4, 4}, {4, 5}, {5, 4}, {5, 5}}},
        {1, MiddleOf(6, 0), {}},
    };
    for (const auto& c : cases) {
        lines.clear();
        drawer.SetLineWidth(c.width);
        Stroke(c.tap, c.tap, 1);
        EXPECT_EQ(lines.empty() ? std::vector<Cell>{} : *lines[0]->AsTileLine().second, c.cells) << c.width;
    }
    EXPECT_EQ(drawer.WidthToPixelCount(2), 2) << "cells";
    EXPECT_EQ(drawer.WidthToPixelCount(4), 3) << "world units";
}

TEST_F(PixelLineDrawerTest, UndoingAStrokeLeavesTheOthersWhole) {
    const auto settings = PlainInk(1);
    auto& drawer = Start<PixelLineDrawer>(settings);
    const Color red{1, 0, 0, 1}, green{0, 1, 0, 1}, blue{0, 0, 1, 1};
    for (const Color color : {red, green, blue}) {
        drawer.SetLineColor(color);
        Stroke(color == red ? MiddleOf(-3, 0) : MiddleOf(0, -3), color == red ? MiddleOf(3, 0) : MiddleOf(0, 3), 10);
    }
    TileMap& map = *lines[0]->AsTileLine().first;
    const auto colorAt = [&](int x, int y) { return map.GetTile({x, y}) ? map.GetCellColor({x, y}) : kClear; };
    lines[2]->Erase();  // while it is still popping in
    loop.StepFor(0.5);
    EXPECT_EQ(colorAt(0, 0), green);
    EXPECT_EQ(colorAt(0, 3), green);
    EXPECT_EQ(colorAt(2, 0), red);
    lines[1]->Erase();
    EXPECT_EQ(colorAt(0, 0), red);
    EXPECT_EQ(colorAt(0, 3), kClear);
    lines[0]->Erase();
    EXPECT_EQ(map.CellCount(), 0);
}

}  // namespace
}  // namespace quenrel
