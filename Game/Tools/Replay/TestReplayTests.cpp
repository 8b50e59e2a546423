#include <gtest/gtest.h>

#include "Engine/Base/Time.h"
#include "Engine/Platform/FrameLoop.h"
#include "Game/App/GameApp.h"
#include "Game/DrawScripts/Effects/MeshLineRemovalAnimator.h"
#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"
#include "Game/Tools/Replay/ReplayScreen.h"

namespace quenrel {
namespace {

using Counts = std::vector<int>;

LineDataForSave Stroke(int points, DeletionReason deletedBy = DeletionReason::None) {
    LineDataForSave line{.LineWidth = 0.1f, .IsDeleted = deletedBy != DeletionReason::None, .DeletedBy = deletedBy};
    for (int i = 0; i < points; ++i) line.Points.push_back({0.05f * static_cast<float>(i), 0});
    return line;
}

class TestReplayTests : public testing::Test {
protected:
    TestReplayTests() {
        GameApp::OpenResources();
        display.Construct(&lineTypes);
        display.OnDrawingComplete.Subscribe(this, [this](const auto&) { ++completions; });
    }
    void Start(std::vector<LineDataForSave> lines) {
        auto record = std::make_shared<RemoteDrawingData>();
        record->Lines = std::move(lines);
        display.StartDisplay(record);
    }
    double SecondsToTheEnd() {
        const double start = Time::Now();
        EXPECT_TRUE(loop.StepUntil([&] { return display.IsCompleted(); }, 20));
        return Time::Now() - start;
    }
    Counts Shown() const {
        Counts counts;
        for (auto* line : display.GetNode().GetAllBelow<LineMeshRenderer>()) counts.push_back(line->PositionCount());
        return counts;
    }

    const LogCapture log;
    AssetProvider assets{nullptr};
    LineTypeSettingsService lineTypes{&assets};
    FrameLoop loop;
    RemoteDrawingDisplayForTest& display = Node::Create("Display").Add<RemoteDrawingDisplayForTest>();
    int completions = 0;
};

TEST_F(TestReplayTests, ARecordedPointTakesAMillisecondHoweverManyAreMadeOfIt) {
    LineDataForSave wide = Stroke(1000), tile = Stroke(1000);
    for (Vec3& point : wide.Points) point.x *= 5;
    tile.Kind = SavedLineKind::Tile;
    Start({tile, Stroke(0), wide, Stroke(1)});
    EXPECT_NEAR(SecondsToTheEnd(), 1, 0.06);
    EXPECT_EQ(Shown(), (Counts{2998, 2}));

    display.SetSpeedMultiplier(0);
    Start({Stroke(200)});
    EXPECT_NEAR(SecondsToTheEnd(), 2, 0.06);
    EXPECT_EQ(completions, 2);
}

TEST_F(TestReplayTests, WhatTheGameRemovedIsBegunHeldAndDissolvesWhileWhatWasUndoneStays) {
    Start({Stroke(100, DeletionReason::ModerationRejected), Stroke(65, DeletionReason::Undo)});
    loop.StepFor(0.5);
    EXPECT_EQ(Shown(), Counts{35});
    EXPECT_FLOAT_EQ(display.Progress(), 0.35f);
    EXPECT_FALSE(display.GetNode().GetBelow<MeshLineRemovalAnimator>());
    loop.StepFor(2);
    EXPECT_EQ(Shown(), Counts{65});

    display.SetProgress(1, true);
    loop.StepFor(2);
    EXPECT_EQ(Shown(), (Counts{100, 65}));
}

TEST_F(TestReplayTests, ScrubbingHoldsThePictureAndOnlyItsEndCompletes) {
    Start({Stroke(3), Stroke(2)});
    for (const auto& [t, shown] : {std::pair{0.8f, Counts{3, 1}}, {0.5f, {2}}, {-1.0f, {}}}) {
        display.SetProgress(t, true);
        loop.StepFor(0.2);
        EXPECT_EQ(Shown(), shown);
    }
    EXPECT_EQ(completions, 0);
    display.SetProgress(1, true);
    EXPECT_EQ(completions, 1);
}

TEST_F(TestReplayTests, AStoppedReplayNeverCompletesAndAnEmptyOneAtOnce) {
    Start({Stroke(500), Stroke(2)});
    display.OnProgressChanged.Subscribe(this, [this](float progress) {
        if (progress > 0.5f) display.StopDisplay();
    });
    loop.StepFor(1);
    EXPECT_EQ(Shown(), Counts{});
    EXPECT_EQ(completions, 0);

    display.OnProgressChanged.Unsubscribe(this);
    display.StartDisplay(nullptr);
    EXPECT_EQ(completions, 1);
    EXPECT_EQ(log.Count("No lines to draw."), 1);
}

}  // namespace
}  // namespace quenrel
