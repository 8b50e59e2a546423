// The sketchbook in the real game, with drawings from an earlier run.
#include "Game/DrawingLibrary/Menu/MainMenuState.h"
#include "Game/DrawingLibrary/Replay/DrawingReplayState.h"
#include "Game/DrawingLibrary/Saving/IDrawingSaveService.h"
#include "Game/DrawingLibrary/Sketchbook/SketchbookHUD.h"
#include "Game/DrawingLibrary/Sketchbook/SketchbookState.h"
#include "Game/DrawingLibrary/Tiles/SavedDrawingPreviewItemView.h"
#include "Game/Testing/RunningGame.h"
#include "Game/Testing/SavedDrawings.h"

namespace quenrel {
namespace {

// Starts the game with a sketchbook written to disk and drives it by script. A drawing's id is its
// place in the written list, while the cards run the other way, newest first: of three drawings,
// card 0 shows drawing 2.
class SketchbookTest : public RunningGame {
protected:
    // As quickly as one can: the game has not started its store yet.
    void Open() {
        Launch();
        Play("tap Saved\nwait BackButton\nsleep 0.5");
    }
    static Node& CardAt(int place) { return *World::Current().FindNode("SavedDrawing_" + std::to_string(place)); }
    // The id of the drawing whose preview it shows; -1 for a blank card.
    static int PreviewOn(const Node& card) {
        // The test previews are told apart by their width: drawing 5 has one 6 pixels wide, and 6
        // - 1 gives the id back.
        const auto& sprite = card.GetBelow<Image>()->GetSprite();
        return sprite ? static_cast<int>(sprite->Size().x) - 1 : -1;
    }
    static Color PaperOf(const Node& card) { return card.GetBelow<Card>()->paint; }
    static Path FileOf(const std::string& name) { return Files::DataFolder() / name; }
};

TEST_F(SketchbookTest, ShowsTheNewestFirstAndNeonOnBlackRightAfterTheStart) {
    WriteSketchbook({{}, {.Data = {.Neon = true}}, {}});
    Open();
    Play("expect NoDrawingsMessage hidden");
    for (int place = 0; place < 3; ++place) {
        EXPECT_EQ(PreviewOn(CardAt(place)), 2 - place);
        EXPECT_EQ(PaperOf(CardAt(place)), place == 1 ? kBlack : kWhite);
    }
}

// The first drawing written is the older one and so sits on card 1. Its 3725 seconds are an hour,
// 2 minutes and 5 seconds, shown as "02:05". The second has neither duration nor accuracy, and
// their lines are hidden instead of showing zeros.
TEST_F(SketchbookTest, DetailsTellWhatIsKnown) {
    WriteSketchbook(
        {{.Metadata = {.Title = "Daisy", .DrawingDuration = SavedDuration::OfSeconds(3725), .Accuracy = 0.5f}}, {}});
    Open();
    Play(R"(tap OptionsButton_1
            expect CreatedAtText text "Created: 2025-01-01"
            expect DurationText text "Duration: 02:05"
            expect AccuracyText text "Accuracy: 50.00%"
            tap CloseButton
            tap OptionsButton_0
            expect CreatedAtText text "Created: 2025-01-02"
            expect DurationText hidden
            expect AccuracyText hidden)");
    EXPECT_EQ(Get<IDrawingSaveService>().GetSavedDrawings().size(), 2u);
}

// A blank title gets the default, and a known name is shown in words with or without its "drw."
// prefix. A "_RT_" ending goes when the name before it is known; otherwise the saved title stays
// whole, as with "Gone_RT_1".
TEST_F(SketchbookTest, DetailsNameTheDrawingInThePlayersWords) {
    const std::pair<std::string, std::string> titles[] = {
        {" ", "Untitled Drawing"},
        {"NeonGuitar", "Neon Guitar"},
        {"drw.NeonGuitar", "Neon Guitar"},
        {"WaterAndFire", "Water and Fire"},
        {"drw.Unknown", "drw.Unknown"},
        {"Grandma", "Grandma"},
        {"TeaParty_RT_20250131_140509", "Tea Party"},
        {"Gone_RT_1", "Gone_RT_1"},
    };
    std::vector<FullDrawingData> drawings;
    // Each goes in at the front, so the first title ends up newest, on card 0, and the loop below
    // can count places upwards.
    for (const auto& [saved, shown] : titles) drawings.insert(drawings.begin(), {.Metadata = {.Title = saved}});
    WriteSketchbook(drawings);
    Open();
    for (int place = 0; const auto& [saved, shown] : titles) {
        Play("tap OptionsButton_" + std::to_string(place++) + "\nexpect DialogTitle text \"" + shown +
             "\"\ntap CloseButton");
    }
}

TEST_F(SketchbookTest, RemovingTakesCardAndFilesAndTheLastLeavesTheMessage) {
    WriteSketchbook({{}, {.Data = {.Neon = true}}});
    Open();
    Play(
        "tap OptionsButton_0\ntap DeleteButton\nsleep 0.5\nexpect SavedDrawing_1 hidden\nexpect NoDrawingsMessage "
        "hidden");
    // Card 0 was drawing 1, the neon one, so the white drawing 0 must be left.
    const Node& left = World::Current().Find<SavedDrawingPreviewItemView>(false)->GetNode();
    EXPECT_EQ(PreviewOn(left), 0);
    EXPECT_EQ(PaperOf(left), kWhite);

    Play("tap OptionsButton_0\ntap DeleteButton\nsleep 0.5\nexpect NoDrawingsMessage visible");
    for (const char* name : {"0.json", "0_preview.png", "1.json", "1_preview.png"}) {
        EXPECT_FALSE(Files::Exists(FileOf(name))) << name;
    }
    // A second launch reads the folder again, which shows that the removal lasted.
    Open();
    Play("expect NoDrawingsMessage visible");
}

TEST_F(SketchbookTest, DetailsDoNotStayOverTheNextScreen) {
    WriteSketchbook({{}});
    Open();
    Play("tap OptionsButton_0\nwait DeleteButton");
    // Entered directly, without a tap on the dialog, so it falls to Exit to close it.
    Get<StateMachine>().Enter<MainMenuState>();
    Play("expect DeleteButton hidden\nwait Saved");
}

// The second tap lands on the remove button 0.4 seconds after the first and must do nothing. A
// further second later the same tap counts, and 12 drawings become 11.
TEST_F(SketchbookTest, ADoubleTapOnTheDotsRemovesNothing) {
    WriteSketchbook(std::vector<FullDrawingData>(12));
    Open();
    const std::string tap = "stroke 1103,230 1103,230\n";  // the dots of a card, and then the remove button
    Play(tap + "sleep 0.4\n" + tap + "sleep 1");
    EXPECT_EQ(Get<IDrawingSaveService>().GetSavedDrawings().size(), 12u);
    Play(tap);
    EXPECT_EQ(Get<IDrawingSaveService>().GetSavedDrawings().size(), 11u);
}

TEST_F(SketchbookTest, ABadPreviewLeavesABlankCardThatStillOpens) {
    WriteSketchbook({{}, {}, {}});
    // One preview is missing, one is cut off after 50 bytes, and one is 2000 pixels wide, over the
    // grid's limit of 1024. All three must give a blank card and no log entry about a preview.
    Files::Delete(FileOf("0_preview.png"));
    Files::WriteAtomically(FileOf("1_preview.png"), EncodePng(Bitmap(64, 64)).substr(0, 50));
    Files::WriteAtomically(FileOf("2_preview.png"), EncodePng(Bitmap(2000, 2)));
    const LogCapture log;
    Open();
    for (int place = 0; place < 3; ++place) {
        EXPECT_EQ(PreviewOn(CardAt(place)), -1) << place;
        Play("tap SavedDrawing_" + std::to_string(place) + "\nwait SkipButton\ntap BackButton\nsleep 0.5");
    }
    EXPECT_EQ(log.Count("preview"), 0);
}

TEST_F(SketchbookTest, ADrawingThatCannotBeReadStaysUntilItIsRemoved) {
    WriteSketchbook({{}, {}});
    Files::Delete(FileOf("0.json"));
    Files::WriteAtomically(FileOf("1.json"), R"({"Lines": [{"Poi)");
    const LogCapture log;
    Open();
    Play("tap SavedDrawing_0\ntap SavedDrawing_1\nsleep 0.2");
    EXPECT_TRUE(IsIn<SketchbookState>());
    EXPECT_EQ(log.Count("0.json"), 1);
    EXPECT_EQ(log.Count("1.json"), 1);
    // Card 1 goes first, since removing card 0 would move the other one into its place.
    Play(
        "tap OptionsButton_1\ntap DeleteButton\ntap OptionsButton_0\ntap DeleteButton\nexpect NoDrawingsMessage "
        "visible");
}

TEST_F(SketchbookTest, AFlungListShowsEveryCardItsOwnPreviewAndKeepsItsPlaceOverAReplay) {
    WriteSketchbook(std::vector<FullDrawingData>(120));
    Open();
    for (const float position : {0.2f, 0.9f, 0.f, 0.5f}) {  // cards are bound anew while their previews are read
        World::Current().Find<SketchbookHUD>()->SetScrollPosition(position);
        // A single step does not wait for the previews, so one that arrives late must not land on
        // a card that has moved on.
        game->loop.Step();
    }
    Play("sleep 0.5");
    EXPECT_LE(World::Current().FindAll<SavedDrawingPreviewItemView>().size(), 30u);
    for (const auto* card : World::Current().FindAll<SavedDrawingPreviewItemView>()) {
        const Node& node = card->GetNode();
        const int place = std::stoi(node.Name().substr(node.Name().find('_') + 1));
        // Spare views stay in the scene but inactive, and must have let go of their preview.
        // Active card 60 shows drawing 119 - 60 = 59.
        EXPECT_EQ(PreviewOn(node), node.IsActive() ? 119 - place : -1) << place;
    }

    Play("tap SavedDrawing_60\nwait SkipButton\ntap BackButton\nsleep 0.5");
    EXPECT_NEAR(World::Current().Find<SketchbookHUD>()->GetScrollPosition(), 0.5f, 0.01f);
    Play("tap BackButton\ntap Saved\nsleep 0.5");
    EXPECT_EQ(World::Current().Find<SketchbookHUD>()->GetScrollPosition(), 1);
}

TEST_F(SketchbookTest, OnlyTheLastOfTwoQuickVisitsMakesAScreen) {
    Launch();
    Play("wait Saved");
    // No frame is stepped between the three changes, so the first visit ends before it can build
    // its screen.
    Get<StateMachine>().Enter<SketchbookState>();
    Get<StateMachine>().Enter<MainMenuState>();
    Get<StateMachine>().Enter<SketchbookState>();
    Play("sleep 0.5\nexpect NoDrawingsMessage visible");
    EXPECT_EQ(World::Current().FindAll<SketchbookHUD>().size(), 1u);
}

}  // namespace
}  // namespace quenrel
