// Ghosts on an empty page, with the game's own template, brushes and final animation.
#include "Engine/Base/Random.h"
#include "Engine/Base/Time.h"
#include "Engine/Graphics/Renderer.h"
#include "Game/DrawScripts/Brushes/ILineTypeSettingsService.h"
#include "Game/DrawScripts/Effects/MeshLineRemovalAnimator.h"
#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"
#include "Game/GuidedDrawing/FinalAnimation/IFinalDrawingAnimation.h"
#include "Game/Multiplayer/Ghosts/GhostOpponent.h"
#include "Game/Multiplayer/Ghosts/PenMarker.h"
#include "Game/SoloDrawing/Easel/IDrawingFactory.h"
#include "Game/Testing/RunningGame.h"
#include "Game/Testing/SavedDrawings.h"

namespace quenrel {
namespace {

using testing::ElementsAre;

// To the right, for a second from this one on.
LineDataForSave Stroke(int step, int second, DeletionReason deletedBy = DeletionReason::None) {
    const auto y = static_cast<float>(second);
    LineDataForSave stroke = SavedLine({0, y}, {4, y}, {1, 0, 0, 1});
    stroke.StepIndex = step;
    stroke.SortingOrder = 100 * step + second;
    stroke.StartMs = 1000 * second;
    stroke.DurationMs = 1000;
    stroke.EndMs = stroke.StartMs + 1000;
    stroke.IsDeleted = deletedBy != DeletionReason::None;
    stroke.DeletedBy = deletedBy;
    return stroke;
}

class Ghost : public RunningGame {
protected:
    Ghost() {
        Launch().loop.StepFor(1);
        display = Get<IDrawingFactory>().CreateRemoteDrawingDisplay();
        display->Construct(&Get<IFinalDrawingAnimationPlaybackService>(), &Get<ILineTypeSettingsService>());
        display->SetOpponentIndex(1);
        display->OnRemoteProgressChanged.Subscribe(this, [this](int, float share) { progress.push_back(share); });
        display->OnDrawingComplete.Subscribe(this, [this](int, auto) { ++completions; });
    }
    void Start(std::vector<LineDataForSave> lines) {
        record->Lines = std::move(lines);
        display->StartDisplay(record);
    }
    std::vector<LineMeshRenderer*> Lines() { return display->GetNode().GetAllBelow<LineMeshRenderer>(); }
    SpriteRenderer& Marker(const char* name) { return *display->GetNode().FindBelow(name)->Get<SpriteRenderer>(); }
    bool IsPenDown() { return Marker("PenMarker").IsVisible(); }
    // Says when that was, since this call.
    double RunUntil(const std::function<bool()>& condition) {
        const double start = Time::Now();
        EXPECT_TRUE(game->loop.StepUntil(condition, 100));
        return Time::Now() - start;
    }
    double RunToTheEnd() {
        return RunUntil([&] { return display->IsCompleted(); });
    }
    void RunIntoAStroke() {
        RunUntil([&] { return IsPenDown(); });
        game->loop.StepFor(0.5);
    }

    Ref<RemoteDrawingDisplay> display;
    std::shared_ptr<RemoteDrawingData> record = std::make_shared<RemoteDrawingData>();
    std::vector<float> progress;
    int completions = 0;
};

TEST_F(Ghost, DrawsItsStepsInAboutTheRecordedTimeAndThenComesAlive) {
    record->FinalAnimationPlan = {
        .Parts = {{.StepIndices = {0}, .Motions = {{.MotionType = FinalMotionType::Move, .To = {1, 0, 0}}}}}};
    Start({Stroke(0, 2), Stroke(0, 4), Stroke(1, 6), Stroke(2, 8), Stroke(3, 9)});
    EXPECT_EQ(record->DrawingDurationSeconds, 10);
    EXPECT_NEAR(RunToTheEnd(), 10, 0.5);
    EXPECT_THAT(progress, ElementsAre(0.25f, 0.5f, 0.75f, 1.0f));
    EXPECT_EQ(completions, 1);
    EXPECT_FALSE(IsPenDown() || Marker("Pencil").IsVisible());

    game->loop.StepFor(0.25);
    ASSERT_EQ(Lines().size(), 5u);
    for (const LineMeshRenderer* line : Lines()) {
        EXPECT_EQ(line->Positions().back().x, 4);
        EXPECT_EQ(line->StartColor(), Color(1, 0, 0, 1));
        EXPECT_EQ(line->GetNode().Position().x > 0.1f, line->SortingOrder() < 100) << "only the first step moves";
    }
}

TEST_F(Ghost, RestsAMinuteAtMost) {
    const std::vector<LineDataForSave> calledAway[] = {{Stroke(0, 900)},
                                                       {Stroke(0, 1, DeletionReason::Undo), Stroke(0, 900)},
                                                       {Stroke(0, 1), Stroke(1, 900), Stroke(2, 902)}};
    for (const auto& strokes : calledAway) {
        Start(strokes);
        EXPECT_LT(RunToTheEnd(), 66);
        EXPECT_GE(record->DrawingDurationSeconds, 901) << "the result shows how long it really took";
    }
}

TEST_F(Ghost, TakesAsLongOnASlowMachine) {
    std::vector<LineDataForSave> strokes;
    for (int i = 0; i < 40; ++i) {
        strokes.push_back(Stroke(0, i));
        strokes.back().StartMs = 500 * i;
        strokes.back().DurationMs = 300;
        strokes.back().EndMs = 500 * i + 300;
    }
    std::vector<double> seconds;
    for (const double frame : {1.0 / 144, 1.0 / 60, 1.0 / 30, 0.07}) {
        Start(strokes);
        const double start = Time::Now();
        while (!display->IsCompleted()) game->loop.Step(frame);
        seconds.push_back(Time::Now() - start);
    }
    EXPECT_THAT(seconds, testing::Each(testing::DoubleNear(seconds[0], 0.15)));
}

TEST_F(Ghost, ItsPensDotSettlesAsQuicklyOnASlowMachine) {
    PenMarker& pen = *display->GetNode().GetBelow<PenMarker>();
    for (const int frames : {24, 10, 5}) {
        pen.Press({}, 1, kBlack, "Default", 0);
        pen.PulseMarkerAtStrokeStart(2);
        for (int i = 0; i < frames; ++i) {
            game->loop.Step(1.0 / 6 / frames);
            pen.Follow({}, {}, {.follow = 1, .scale = 0.18f, .turnRate = 1});
        }
        EXPECT_NEAR(Marker("PenMarker").GetNode().LocalScale().x, 1.25, 0.01) << frames;
    }
}

TEST_F(Ghost, ItsPenRidesOnTheStrokesTipAndItsPencilGoesAheadToTheNextOne) {
    Start({Stroke(0, 1), Stroke(0, 4)});
    RunIntoAStroke();
    const SpriteRenderer& dot = Marker("PenMarker");
    const Node& tip = *display->GetNode().FindBelow("Tip");
    EXPECT_NEAR(Lines()[0]->Positions().back().x, 2, 0.6);
    EXPECT_LT(Distance(dot.GetNode().Position(), Lines()[0]->Positions().back()), 0.05);
    EXPECT_EQ(tip.Position(), dot.GetNode().Position());
    EXPECT_NEAR(dot.GetNode().LocalRotation().ToEuler().z, 270, 2);
    EXPECT_NEAR(dot.GetNode().LocalScale().x, 0.55, 0.001);
    EXPECT_EQ(dot.GetColor(), Color(1, 0, 0, 1));
    EXPECT_EQ(dot.SortingOrder(), Lines()[0]->SortingOrder() + 2);
    EXPECT_THAT(Marker("Pencil").GetSprite()->Name(), testing::HasSubstr("Square"));

    RunUntil([&] { return !IsPenDown(); });
    RunUntil([&] { return Distance(tip.Position(), {0, 4}) < 0.1f; });
    EXPECT_FALSE(IsPenDown());
}

TEST_F(Ghost, LooksAtAStrokeBeforeItTakesItBack) {
    Start({Stroke(0, 1, DeletionReason::Undo), Stroke(0, 6), Stroke(0, 7, DeletionReason::Undo)});
    RunIntoAStroke();
    RunUntil([&] { return !IsPenDown(); });
    const double seen = RunUntil([&] { return Lines().empty(); });
    const double gone = RunUntil([&] { return IsPenDown(); });
    EXPECT_NEAR(seen + gone, 4, 0.6);
    EXPECT_NEAR(seen / (seen + gone), 0.5, 0.16);
    RunToTheEnd();
    EXPECT_EQ(Lines().size(), 1u);
}

TEST_F(Ghost, ARejectedStrokeDissolvesAlsoWhereStampsArePlainLines) {
    DevicePerformanceManager::ForceLevelForTesting(PerformanceLevel::Low);
    LineDataForSave crayon = Stroke(0, 2, DeletionReason::AutoClearByError);
    crayon.LineType = LineDrawnType::StampCrayon;
    Start({Stroke(0, 1, DeletionReason::ModerationRejected), crayon});
    RunUntil([&] { return display->GetNode().GetBelow<MeshLineRemovalAnimator>(); });
    RunUntil([&] { return display->GetNode().GetBelow<LineRemovalAnimator>(); });
    RunUntil([&] { return display->GetNode().FindBelow("Step_00")->Children().empty(); });
}

TEST_F(Ghost, WithNothingToReplayEndsAtOnce) {
    Start({});
    Start({SavedPixels({{1, 1}}, 0.1f), LineDataForSave{}});
    display->StartDisplay(nullptr);
    EXPECT_EQ(completions, 3);
    EXPECT_TRUE(display->IsCompleted());
}

TEST_F(Ghost, PausedItKeepsWhatItHasAndNeverGoesOn) {
    Start({Stroke(0, 1), Stroke(0, 3)});
    RunIntoAStroke();
    const int points = Lines()[0]->PositionCount();
    display->PauseForAd();
    game->loop.StepFor(5);
    ASSERT_EQ(Lines().size(), 1u);
    EXPECT_EQ(Lines()[0]->PositionCount(), points);
    EXPECT_FALSE(display->IsCompleted() || IsPenDown() || Marker("Pencil").IsVisible());
    display->StopAndClearForAd();
    EXPECT_TRUE(Lines().empty());
}

TEST_F(Ghost, MayBeStoppedByWhoeverHearsOfItsProgress) {
    display->OnRemoteProgressChanged.Subscribe(this, [this](int, float) { display->StopDisplay(); });
    Start({Stroke(0, 1), Stroke(1, 2)});
    game->loop.StepFor(5);
    EXPECT_TRUE(Lines().empty());
    EXPECT_EQ(completions, 0);
}

TEST_F(Ghost, ToldToCompleteItShowsEachKeptStrokeOnce) {
    Start({Stroke(0, 1), Stroke(0, 3, DeletionReason::Undo), Stroke(1, 5)});
    RunIntoAStroke();
    display->CompleteAllRemainingSteps();
    game->loop.StepFor(7);
    EXPECT_EQ(Lines().size(), 2u);
    EXPECT_EQ(completions, 1);
}

// --- with its name and its emoji -------------------------------------------------------------------------------------

class Opponent : public Ghost {
protected:
    struct TwoEmoji : IEmojiCatalog {
        int Count() const override { return 2; }
    };
    // One that draws for 40 seconds.
    GhostOpponent& Make(GhostOpponentEmojiConfig config = {}) {
        Random::Seed(1);
        record->Lines = {Stroke(0, 1), Stroke(0, 39)};
        ghost = std::make_unique<GhostOpponent>(1, " ", "path", display.Get(), record, std::make_shared<TwoEmoji>(),
                                                config);
        ghost->EmojiSent.Subscribe(this, [this, start = Time::Now()](int, int id) {
            emoji.push_back(id);
            sentAt.push_back(Time::Now() - start);
        });
        return *ghost;
    }
    static constexpr GhostOpponentEmojiConfig kChatty{
        .ReplyChance = 1, .AutoSendChance = 1, .AutoSendChancePerSlot = 1};
    std::unique_ptr<GhostOpponent> ghost;
    std::vector<int> emoji;
    std::vector<double> sentAt;
};

TEST_F(Opponent, AlwaysHasAName) {
    Make().SetName("");
    EXPECT_EQ(ghost->BuildResult().ResolvedName(), "Player 2");
    ghost->SetName("Ada");
    EXPECT_EQ((MultiplayerOpponentResult{.Data = record}).ResolvedName(), "Ada");
    EXPECT_EQ((MultiplayerOpponentResult{.Index = 2}).ResolvedName(), "Player 3");
}

TEST_F(Opponent, SendsThreeEmojiInTheMiddleOfItsDrawingAndNoFourth) {
    Make(kChatty).StartReplay();
    RunUntil([&] { return emoji.size() == 3; });
    ghost->OnLocalPlayerSentEmoji(0);
    RunToTheEnd();
    EXPECT_EQ(emoji.size(), 3u);
    EXPECT_THAT(sentAt, testing::Each(testing::AllOf(testing::Ge(0.18 * 40), testing::Le(0.85 * 40 + 0.1))));
}

TEST_F(Opponent, AnswersOnlyTheLatestEmojiAndWithAnotherOne) {
    Make({.ReplyChance = 1, .ReplyDelayRange = {3, 2}, .MaxEmojisPerMatch = 9, .AutoSendChance = 0}).StartReplay();
    for (int round = 0; round < 6; ++round) {
        ghost->OnLocalPlayerSentEmoji(1);
        game->loop.StepFor(1);
        ghost->OnLocalPlayerSentEmoji(0);
        EXPECT_NEAR(RunUntil([&] { return std::ssize(emoji) > round; }), 2.5, 0.52);
    }
    EXPECT_EQ(emoji, std::vector<int>(6, 1));
}

TEST_F(Opponent, ReportedItVanishesAndFallsSilent) {
    Make(kChatty).StartReplay();
    RunIntoAStroke();
    ghost->OnLocalPlayerSentEmoji(0);
    ghost->Report();
    EXPECT_TRUE(ghost->BuildResult().IsReplayCompleted());
    game->loop.StepFor(41);
    EXPECT_TRUE(Lines().empty() && emoji.empty() && !Marker("Pencil").IsVisible());
    EXPECT_EQ(record->DrawingDurationSeconds, 0);
    EXPECT_EQ(completions, 1);
}

TEST_F(Opponent, ReportedDuringTheCountdownItNeverBegins) {
    Make().Report();
    ghost->StartReplay();
    game->loop.StepFor(2);
    EXPECT_TRUE(Lines().empty() && display->IsCompleted());
}

TEST_F(Opponent, MayOutliveTheWorldWhenTheGameIsClosedInAMatch) {
    Make(kChatty).StartReplay();
    ghost->OnLocalPlayerSentEmoji(0);
    game.reset();
    ghost.reset();
}

TEST_F(Opponent, ItsDisplayDrawsOnWhenItIsGone) {
    Make(kChatty).StartReplay();
    const MultiplayerOpponentResult result = ghost->BuildResult();
    ghost.reset();
    EXPECT_FALSE(result.IsReplayCompleted());
    RunToTheEnd();
    EXPECT_TRUE(emoji.empty());
}

}  // namespace
}  // namespace quenrel
