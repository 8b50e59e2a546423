/*
 * Plays the avatar editor in a launched game, by scripted taps and by direct calls to the service
 * and the state machine, and checks what the screens then show. Most checks compare looks: the
 * picture and colour of each avatar layer, taken before and after a save, a way back or a restart.
 * The service is swapped for one whose loading and saving can be tied to a task that the test ends
 * itself, which makes the busy screen and late failures visible. The fixture starts the game
 * first, and Open then enters the editor without going through the profile.
 */
#include "Engine/Data/Json.h"
#include "Game/Achievement/Profile/ProfileState.h"
#include "Game/Avatar/Editor/AvatarEditorMediator.h"
#include "Game/Avatar/Editor/AvatarEditorState.h"
#include "Game/Avatar/Service/AvatarService.h"
#include "Game/DrawingLibrary/Menu/MainMenuState.h"
#include "Game/Testing/RunningGame.h"

namespace quenrel {
namespace {

// The game's own service, but the test may say when and how loading and saving end.
struct SlowAvatars : AvatarService {
    using AvatarService::AvatarService;
    // An unset task counts as false, and the real work runs. Once a test sets one, each call gets
    // that same task until it is cleared, and the cancel token doesn't reach it: leaving the
    // editor doesn't end the wait.
    Task<> InitializeAsync(CancelToken ct) override { return loading ? loading : AvatarService::InitializeAsync(ct); }
    Task<> SaveDraftAsync(CancelToken ct) override { return saving ? saving : AvatarService::SaveDraftAsync(ct); }
    Task<> loading, saving;
};

class AvatarEditorTest : public RunningGame {
protected:
    // Picture and colour of every layer that the screen's avatar shows.
    using Look = std::map<std::string, std::pair<std::string, Color>>;

    // The service must be swapped while the game is launched, because Avatars() relies on its
    // type.
    AvatarEditorTest() {
        Launch([](Container& services) { services.Single<IAvatarService, SlowAvatars>(); });
        Play("tap AchievementsButton\ntap CancelButton\nsleep 2");
    }

    // The cast is unchecked. The restart in the first test launches without the swap, and doesn't
    // come here afterwards.
    SlowAvatars& Avatars() { return static_cast<SlowAvatars&>(Get<IAvatarService>()); }
    // Entering again while the editor is open starts a new visit with the new payload. The short
    // sleep leaves time for loading, unless the test holds it.
    void Open(AvatarEditorEntryPayload payload = {}) {
        Get<StateMachine>().Enter<AvatarEditorState>(payload);
        Play("sleep 0.2");
    }
    static Look Shown() {
        Look look;
        // Keyed by node name, which for a layer is its alias, so looks from different screens can
        // be compared. A layer without a sprite is left out.
        for (const Image* image :
             World::Current().Find<AvatarLayeredPreviewView>()->GetNode().GetAllBelow<Image>(false)) {
            if (image->GetSprite()) look[image->GetNode().Name()] = {image->GetSprite()->Name(), image->GetColor()};
        }
        return look;
    }
    static bool CanSave() { return Widget<Button>("SaveButton").IsInteractable(); }
    // Fails everything that waits for a task of `answer`, be it loading, saving or both.
    void Break() const { answer.TrySetFault(std::make_exception_ptr(std::runtime_error("out of order"))); }

    CompletionSource<> answer;
    LogCapture log;
};

TEST_F(AvatarEditorTest, WhatIsSavedShowsEverywhereAndAfterARestart) {
    Play("tap AvatarButton\ntap Category_HairStyle");
    EXPECT_FALSE(CanSave());
    // The second option and swatch replace the first ones, so the look to expect is option 4 in
    // colour 5, both counted from 0.
    Play("tap Option_1\ntap Swatch_2\ntap Option_4\ntap Swatch_5");
    const Look chosen = Shown();
    EXPECT_EQ(Avatars().GetDraftSelectedOptionId("HairStyle"), Avatars().GetOptions("HairStyle")[4].OptionId);
    EXPECT_EQ(Avatars().GetDraftHairColorVariantIndex(), 5);
    int hairParts = 0;
    for (const AvatarLayerSprite& layer : Avatars().GetDraftLayerSprites()) {
        if (!layer.Alias.starts_with("Hair_")) continue;
        ++hairParts;
        EXPECT_EQ(chosen.at(layer.Alias).second, Avatars().GetHairColorOptions()[5].Color) << layer.Alias;
    }
    // Without this the loop would also pass if the draft had no hair layers at all.
    EXPECT_GT(hairParts, 0);

    Play("tap SaveButton\nexpect NotificationView text \"Avatar saved.\"\ntap Option_4\ntap Swatch_5");
    EXPECT_FALSE(CanSave()) << "choosing the same again changes nothing";
    Play("tap BackButton\nwait AvatarButton");
    EXPECT_EQ(Shown(), chosen);
    Play("tap CloseButton\nwait AchievementsButton");
    EXPECT_EQ(Shown(), chosen);
    // A second launch has to find the look in what was stored, not in memory.
    Launch();
    Play("wait AchievementsButton");
    EXPECT_EQ(Shown(), chosen);
}

TEST_F(AvatarEditorTest, BackDropsWhatWasNotSaved) {
    // Taken in the main menu, before the editor opens, as the look that must come back.
    const Look old = Shown();
    Open();
    for (int i = 0; i < 5; ++i) Play("tap RandomButton");
    EXPECT_NE(Shown(), old);
    // Three legs: the profile, the editor once more, then the profile and the main menu. The
    // second shows that a new visit starts from the saved look and not from the dropped draft.
    for (const char* road : {"tap BackButton\nwait AvatarButton", "tap AvatarButton\nwait RandomButton",
                             "tap BackButton\ntap CloseButton\nwait AchievementsButton"}) {
        Play(road);
        EXPECT_EQ(Shown(), old) << road;
    }
}

TEST_F(AvatarEditorTest, EveryTileButNoneShowsItsPartAndOneIsChosen) {
    Open();
    for (const AvatarEditableCategory& category : Avatars().GetEditableCategories()) {
        SCOPED_TRACE(category.Alias);
        Play("tap Category_" + category.Alias);
        const std::vector<AvatarOptionInfo> options = Avatars().GetOptions(category.Alias);
        const auto tiles = World::Current().FindNode("OptionRoot")->Children();
        ASSERT_EQ(tiles.size(), options.size());
        for (size_t i = 0; i < tiles.size(); ++i) {
            // The tile for "none" must have no thumbnail, and the others must have one.
            EXPECT_EQ(tiles[i]->GetAllBelow<AvatarThumbnailGraphic>(false).empty(), options[i].IsNone) << i;
        }
        EXPECT_EQ(std::ranges::count_if(tiles, [](const Node* tile) { return tile->FindChild("Outline")->IsActive(); }),
                  1);
        // Swatches count from 0, so waiting for Swatch_7 asks for at least eight colours.
        const bool hasColors = category.Alias == "HairStyle" || category.Alias == "Clothes";
        Play(hasColors ? "wait Swatch_7" : "expect HairColorRoot hidden");
    }
}

TEST_F(AvatarEditorTest, ACategoryOpensAtWhatIsWorn) {
    Open();
    const int last = static_cast<int>(Avatars().GetOptions("HairStyle").size()) - 1;
    // Chosen behind the screen's back, so the list has to scroll by itself when the category
    // opens. The last check shows that it really scrolled, as the first tile is out of view.
    Avatars().SetDraftOption("HairStyle", Avatars().GetOptions("HairStyle").back().OptionId);
    Play("tap Category_HairStyle\nsleep 0.1");
    const Rect list = Widget<Rectangle>("OptionList").WorldRect();
    EXPECT_TRUE(list.Contains(Widget<Rectangle>("Option_" + std::to_string(last)).WorldRect().Center()));
    EXPECT_FALSE(list.Contains(Widget<Rectangle>("Option_0").WorldRect().Center()));
}

TEST_F(AvatarEditorTest, OpensWhereItIsToldAndReturnsThere) {
    // The leading blank makes this an unknown alias, and the editor falls back to the first
    // category.
    Open({.InitialCategoryAlias = " Clothes"});
    EXPECT_TRUE(Widget<Card>("Category_" + Avatars().GetEditableCategories()[0].Alias).chosen);
    Open({.InitialCategoryAlias = "Clothes", .ReturnToMainMenu = true});
    EXPECT_TRUE(Widget<Card>("Category_Clothes").chosen);
    Play("tap BackButton");
    EXPECT_TRUE(IsIn<MainMenuState>());
}

TEST_F(AvatarEditorTest, ASaveHoldsTheScreenAndMayBeTriedAgain) {
    Open();
    Avatars().saving = answer.GetTask();
    Play("tap RandomButton\ntap SaveButton\nexpect BusyOverlay visible");
    // Raised at the mediator and not tapped, so that it is the state that has to ignore it while
    // busy, whatever the overlay does to taps.
    World::Current().Find<AvatarEditorMediator>()->BackClicked.Raise();
    EXPECT_TRUE(IsIn<AvatarEditorState>());
    EXPECT_FALSE(Widget<Button>("Option_0").IsInteractable());
    Break();
    Play("expect NotificationView text \"Something went wrong. Try again later.\"\nexpect BusyOverlay hidden");
    // A failed save keeps the draft, so there is still something to save.
    EXPECT_TRUE(CanSave());
}

TEST_F(AvatarEditorTest, AFailedStartLeadsBackToTheProfile) {
    // Set before the editor opens, or loading would already have begun with the real service.
    Avatars().loading = answer.GetTask();
    Open();
    Break();
    Play("expect NotificationView text \"Something went wrong. Try again later.\"\nwait AvatarButton");
}

TEST_F(AvatarEditorTest, AFailureAfterLeavingIsOnlyLogged) {
    Open();
    Avatars().saving = answer.GetTask();
    Play("tap RandomButton\ntap SaveButton");
    // The save of the first visit is still waiting when a second visit begins to load, and both
    // hang on the same task.
    Avatars().loading = answer.GetTask();
    Open();
    // Cleared so that a later load doesn't wait for the same task. The load that has begun keeps
    // its own.
    Avatars().loading = {};
    Get<StateMachine>().Enter<MainMenuState>();
    Break();
    game->loop.StepFor(0.5);
    EXPECT_TRUE(IsIn<MainMenuState>());
    Play("expect NotificationView hidden");
    // One Break ends both waits after their visits are over: each is logged once, and the player
    // sees no message.
    EXPECT_EQ(log.Count("[AvatarEditorState] Save failed"), 1);
    EXPECT_EQ(log.Count("[AvatarEditorState] Initialize failed"), 1);
}

}  // namespace
}  // namespace quenrel
