// The end of a ghost match in the running game, from the player's last stroke to the list.
#include "Game/Multiplayer/Match/MultiplayerDrawCompleteState.h"

#include "Game/Achievement/Awards/IAchievementService.h"
#include "Game/Achievement/Progress/ProgressService.h"
#include "Game/App/UIFactory.h"
#include "Game/DrawScripts/Brushes/ILineTypeSettingsService.h"
#include "Game/DrawScripts/Strokes/DrawnLine.h"
#include "Game/GuidedDrawing/FinalAnimation/IFinalDrawingAnimation.h"
#include "Game/Infrastructure/Assets/ISceneLoader.h"
#include "Game/Multiplayer/List/MultiplayerListState.h"
#include "Game/Multiplayer/Results/MultiplayerDrawCompleteHUD.h"
#include "Game/Multiplayer/Storage/IFirebaseMultiplayerService.h"
#include "Game/Services/Adverts/IAdService.h"
#include "Game/Services/Outreach/IInAppReviewService.h"
#include "Game/SoloDrawing/Easel/IDrawingFactory.h"
#include "Game/Testing/RunningGame.h"

namespace quenrel {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// They stay until the test closes them.
struct Adverts : IAdService {
    std::vector<InterstitialSlot> shown;
    CompletionSource<bool> closed;
    void Initialize() override {}
    bool IsReady() const override { return true; }
    Task<bool> ShowInterstitialAsync(CancelToken ct, InterstitialSlot slot) override {
        shown.push_back(slot);
        closed = {};
        return OrCancelled(closed.GetTask(), ct);
    }
};
struct Storage : IFirebaseMultiplayerService {
    std::vector<std::string> uploads;
    void Init() override {}
    bool IsFirebaseReady() const override { return true; }
    Task<bool> WaitUntilReady(CancelToken) override { return FromResult(true); }
    Task<bool> UploadPlayerDrawing(std::string drawingId, int partIndex, std::string json) override {
        uploads.push_back(drawingId + "/" + std::to_string(partIndex) + " " + json);
        return FromResult(true);
    }
    Task<std::optional<ApprovedPartJson>> LoadApprovedPartJson(std::string, int, CancelToken) override {
        return FromResult(std::optional<ApprovedPartJson>());
    }
};
struct Reviews : IInAppReviewService {
    std::vector<bool> askedAsWinner;
    void NotifyFocusChanged() override {}
    bool HasAttemptedReview() const override { return false; }
    bool TryRequestReview(const ReviewRequestContext& context) override {
        askedAsWinner.push_back(context.IsWinner);
        return false;
    }
};

class MultiplayerDrawCompleteStateTests : public RunningGame {
protected:
    MultiplayerDrawCompleteStateTests() { Start(); }

    void Start(const Adapt& adapt = [](Container&) {}) {
        Launch([&](Container& services) {
            services.Single<IAdService, Adverts>();
            services.Single<IFirebaseMultiplayerService, Storage>();
            services.Single<IInAppReviewService, Reviews>();
            adapt(services);
        });
        game->loop.StepFor(3);
    }

    static RemoteDrawingData Record(float accuracy, float x) {
        RemoteDrawingData record;
        record.Lines.assign(3, {.Points = {{x, 0, 0}, {x, 1.234567f, 0}}, .LineWidth = 0.1f, .DurationMs = 3000});
        record.Accuracy = accuracy;
        record.DrawingDurationSeconds = 75;
        return record;
    }

    // The player has finished; ghosts with these accuracies have just begun, at `ghostX` in the world.
    void Finish(float accuracy, const std::vector<float>& ghostAccuracies, float ghostX = 1) {
        RunSafe(Get<ISceneLoader>().LoadAsync(SceneEnum::MultiplayerGame), "The test's scene");
        game->loop.StepFor(0.2);
        MultiplayerDrawingResult result;
        result.DrawingId = "WaterAndFire";
        result.PartIndex = 1;
        result.InitialCameraSize = Camera::Main()->orthographicSize;
        result.LocalDrawingData = Record(accuracy, 0);
        result.Lines = {DrawnLine::FromEngineLine(&Node::Create("Line").Add<LineRenderer>())};
        ghosts.clear();
        for (const float ghostAccuracy : ghostAccuracies) {
            const int slot = static_cast<int>(ghosts.size());
            const auto record = std::make_shared<RemoteDrawingData>(Record(ghostAccuracy, ghostX));
            RemoteDrawingDisplay* display = Get<IDrawingFactory>().CreateRemoteDrawingDisplay();
            display->Construct(&Get<IFinalDrawingAnimationPlaybackService>(), &Get<ILineTypeSettingsService>());
            display->SetOpponentIndex(slot);
            display->StartDisplay(record);
            ghosts.emplace_back(display);
            result.Opponents.push_back(
                {.Index = slot, .Name = slot == 0 ? "  <b>Ana " : "", .Data = record, .Display = ghosts.back()});
        }
        Get<StateMachine>().Enter<MultiplayerDrawCompleteState>(std::move(result));
    }
    void FinishGhosts() {
        for (const auto& ghost : ghosts) ghost->CompleteAllRemainingSteps();
        game->loop.StepFor(1);
    }
    void MakeAnAdvertDue() {
        for (int i = 0; i < 2; ++i) progress().IncrementCompletedDrawings();
    }

    IProgressService& progress() { return Get<IProgressService>(); }
    Adverts& adverts() { return dynamic_cast<Adverts&>(Get<IAdService>()); }
    auto& uploads() { return dynamic_cast<Storage&>(Get<IFirebaseMultiplayerService>()).uploads; }
    auto& reviews() { return dynamic_cast<Reviews&>(Get<IInAppReviewService>()).askedAsWinner; }

    LogCapture log;
    std::vector<Ref<RemoteDrawingDisplay>> ghosts;
};

TEST_F(MultiplayerDrawCompleteStateTests, CountsAndUploadsAtOnceButJudgesAfterTheLastGhost) {
    Finish(0.5f, {0.9f, 0.53f});
    EXPECT_EQ(progress().GetExperience(), 7);
    EXPECT_EQ(progress().GetCompletedDrawingsCount(), 1);
    ghosts[0]->CompleteAllRemainingSteps();
    Play(R"(sleep 2
            expect NameText text "<b>Ana"
            expect OpponentStats_1 hidden
            expect ResultText hidden
            expect ExperienceText text "XP: 0")");
    EXPECT_FALSE(Widget<Label>("NameText").markup);
    EXPECT_THAT(uploads(), ElementsAre(AllOf(testing::StartsWith("WaterAndFire/1 "), HasSubstr(":1.2345,"))));
    EXPECT_EQ(progress().GetArtBattlePlayed(), 0);

    FinishGhosts();
    Play(R"(expect ResultText text "Place 2"
            sleep 4
            expect ExperienceText text "XP: 7")");
    EXPECT_LT(ghosts[1]->Accuracy(), 0.5f) << "a close loss of the first drawing";
    EXPECT_EQ(progress().GetArtBattlePlayed(), 1);
    EXPECT_EQ(progress().GetArtBattleWins(), 0);
    EXPECT_THAT(reviews(), ElementsAre(false));
}

TEST_F(MultiplayerDrawCompleteStateTests, SaysItsWordAndCountsTheWins) {
    const struct {
        std::vector<float> ghosts;
        std::string word;
        int wins;
    } matches[] = {
        {{}, "", 1},
        {{0.83f}, "Defeat", 1},
        {{0.8f}, "Draw", 2},
        {{0.1f, 0.81f, 0.8f}, "Victory", 3},
    };
    int played = 0;
    for (const auto& match : matches) {
        Finish(0.8f, match.ghosts);
        FinishGhosts();
        Play(match.word.empty() ? "expect ResultText hidden" : "expect ResultText text \"" + match.word + "\"");
        EXPECT_EQ(progress().GetArtBattlePlayed(), ++played);
        EXPECT_EQ(progress().GetArtBattleWins(), match.wins) << match.word;
    }
}

TEST_F(MultiplayerDrawCompleteStateTests, OnlyWinsCountAsWinsAmongFourAndAsPreciseOnes) {
    struct Progress : ProgressService {
        using ProgressService::ProgressService;
        std::string counted;
        void IncrementArtBattle4PWin() override { counted += "four "; }
        void IncrementPrecision95Win() override { counted += "precise "; }
    };
    Start([](Container& services) { services.Single<IProgressService, Progress>(); });
    const auto countedFor = [&](float accuracy, const std::vector<float>& ghostAccuracies) {
        Finish(accuracy, ghostAccuracies);
        FinishGhosts();
        return std::exchange(dynamic_cast<Progress&>(progress()).counted, {});
    };
    EXPECT_EQ(countedFor(0.95f, {0, 0}), "precise ");
    EXPECT_EQ(countedFor(0.94f, {0, 0, 0}), "four ");
    EXPECT_EQ(countedFor(0.96f, {0, 0, 1}), "");
}

TEST_F(MultiplayerDrawCompleteStateTests, ShowsWhatTheGhostsHaveYetToDrawBetweenThePanels) {
    Finish(0.8f, {0.5f}, 8);
    game->loop.StepFor(1.5);
    const float fromMiddle = Camera::Main()->WorldToScreen({8, 0, 0}).x - Screen::Size().x / 2;
    EXPECT_LT(fromMiddle / Canvas::PixelsPerUnit(), Widget<PictureRoom>("Room").opening.x / 2);
}

TEST_F(MultiplayerDrawCompleteStateTests, MenuLeadsThroughOneAdvertAndEndsTheWaitForTheGhosts) {
    MakeAnAdvertDue();
    Finish(0.8f, {0.5f});
    Play("tap MenuButton\nexpect BlockingOverlay visible");
    Widget<MultiplayerDrawCompleteHUD>("MultiplayerCompleteHUD").MenuButtonClick.Raise();
    game->loop.StepFor(40);
    EXPECT_THAT(adverts().shown, ElementsAre(InterstitialSlot::Complete));
    EXPECT_FALSE(ghosts[0]->IsCompleted());

    Play("focus lost");
    adverts().closed.TrySetResult(true);
    game->loop.StepFor(10);
    EXPECT_TRUE(IsIn<MultiplayerDrawCompleteState>()) << "the list waits for the player";
    Play("focus gained\nsleep 1");
    EXPECT_TRUE(IsIn<MultiplayerListState>());
    EXPECT_FALSE(ghosts[0]);
    EXPECT_EQ(progress().GetArtBattlePlayed(), 0);
    EXPECT_TRUE(reviews().empty());
}

TEST_F(MultiplayerDrawCompleteStateTests, TheListFollowsWithoutAnAdvertAndAfterOneThatNeverEnds) {
    progress().IncrementCompletedDrawings();
    Finish(0.8f, {0.5f});
    Play("tap MenuButton");
    EXPECT_TRUE(IsIn<MultiplayerListState>());
    EXPECT_TRUE(adverts().shown.empty());

    game->loop.StepFor(1);
    Finish(0.8f, {0.5f});
    Play("tap MenuButton\nsleep 46");
    EXPECT_EQ(adverts().shown.size(), 1u);
    EXPECT_TRUE(IsIn<MultiplayerListState>());
}

TEST_F(MultiplayerDrawCompleteStateTests, WithoutItsScreenTheDrawingStillCounts) {
    struct Screens : UIFactory {
        using UIFactory::UIFactory;
        MultiplayerDrawCompleteHUD* CreateMultiplayerDrawCompleteHUD() override { throw MissingTemplate("none"); }
    };
    Start([](Container& services) { services.Single<IUIFactory, Screens>(); });
    Finish(1, {0.5f});
    game->loop.StepFor(1);
    EXPECT_TRUE(IsIn<MultiplayerListState>());
    EXPECT_EQ(progress().GetExperience(), 8);
    EXPECT_EQ(uploads().size(), 1u);
}

}  // namespace
}  // namespace quenrel
