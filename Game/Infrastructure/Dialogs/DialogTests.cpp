/*
 * Tests the dialog service in a running game, with real touches and frames. Open shows a confirm
 * dialog and counts its OK answers, and Tap presses a node by name. The times stepped between them
 * matter, since dialogs open and close with animations.
 */
#include <gtest/gtest.h>

#include "Engine/UI/Devices.h"
#include "Game/Infrastructure/Dialogs/ConfirmDialogView.h"
#include "Game/Infrastructure/Dialogs/DialogContainer.h"
#include "Game/Infrastructure/Widgets/IUIFactory.h"
#include "Game/Testing/RunningGame.h"

namespace quenrel {
namespace {

class DialogTests : public RunningGame {
protected:
    DialogTests() { game->loop.StepFor(0.1); }

    ConfirmDialogView* Open() {
        auto* dialog = dynamic_cast<ConfirmDialogView*>(dialogs.ShowDialog(Dialogs::PublicRoomsConsent));
        dialog->Setup("Title", "Body", "Yes", "No");
        dialog->OnOk.Subscribe(this, [this] { ++accepted; });
        return dialog;
    }
    static Vec2 PlaceOf(const std::string& name) {
        return Rectangle::Of(*World::Current().FindNode(name))->WorldRect().Center();
    }
    // Began and Ended each get a frame of their own, so that the game sees a press and then a
    // release.
    void Tap(const std::string& name) {
        const Vec2 place = PlaceOf(name);
        auto& touches = Devices::Current().touches;
        touches = {{1, TouchPhase::Began, place, {}}};
        game->loop.Step();
        touches = {{1, TouchPhase::Ended, place, {}}};
        game->loop.Step();
        touches.clear();
    }
    static size_t Layers() { return World::Current().FindAll<DialogContainer>().size(); }

    // Members are initialized before the constructor's body runs, so the game is launched here
    // before the body steps it.
    IDialogService& dialogs = Launch().services.Get<IDialogService>();
    int accepted = 0;
};

// A tap 0.2 s after opening is ignored, and one just after 0.3 s counts.
TEST_F(DialogTests, TakesTapsOnceItStands) {
    Open();
    game->loop.StepFor(0.2);
    Tap("OkButton");
    EXPECT_EQ(accepted, 0);
    game->loop.StepFor(0.1);
    Tap("OkButton");
    EXPECT_EQ(accepted, 1);
    dialogs.HideCurrentDialog();
    // The button still exists while the dialog fades, but it must not answer any more.
    Tap("OkButton");
    EXPECT_EQ(accepted, 1);
}

// Both buttons are pressed and released in the same frames. The first answer hides the dialog, and
// the other button must then stay silent.
TEST_F(DialogTests, TwoFingersGiveOneAnswer) {
    ConfirmDialogView* dialog = Open();
    int answers = 0;
    for (Event<>* answer : {&dialog->OnOk, &dialog->OnCancel}) {
        answer->Subscribe(&answers, [&] {
            ++answers;
            dialogs.HideCurrentDialog();
        });
    }
    game->loop.StepFor(0.5);
    for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended}) {
        Devices::Current().touches = {{1, phase, PlaceOf("OkButton"), {}}, {2, phase, PlaceOf("CancelButton"), {}}};
        game->loop.Step();
    }
    Devices::Current().touches.clear();
    EXPECT_EQ(answers, 1);
}

TEST_F(DialogTests, TheNextOneTakesThePlaceOfTheLast) {
    const Ref<ConfirmDialogView> first = Open();
    game->loop.StepFor(1);
    const Ref<ConfirmDialogView> second = Open();
    // The old dialog is still shrinking at 0.25 s and gone by 0.35 s.
    game->loop.StepFor(0.25);
    EXPECT_TRUE(first) << "it shrinks and fades";
    EXPECT_LT(first->GetNode().LocalScale().x, 1);
    game->loop.StepFor(0.1);
    EXPECT_FALSE(first);
    // Replacing a dialog keeps the layer; only hiding gives it up.
    EXPECT_EQ(Layers(), 1u);

    // One that opens while the last layer still fades gets a layer of its own.
    dialogs.HideCurrentDialog();
    const Ref<ConfirmDialogView> third = Open();
    EXPECT_EQ(Layers(), 2u);
    game->loop.StepFor(1);
    EXPECT_EQ(Layers(), 1u);
    EXPECT_FALSE(second);
    EXPECT_TRUE(third);

    // The second call finds neither layer nor dialog and does nothing.
    dialogs.HideCurrentDialog();
    dialogs.HideCurrentDialog();
    game->loop.StepFor(1);
    EXPECT_EQ(Layers(), 0u);
}

// All three wait for the first dialog, and the middle one's screen is left meanwhile.
TEST_F(DialogTests, ThoseThatComeLateWaitForTheirTurnUnlessTheirScreenIsLeft) {
    const Ref<ConfirmDialogView> first = Open();
    std::vector<Ref<ConfirmDialogView>> late(3);
    const CancelSource left;
    for (Ref<ConfirmDialogView>& dialog : late) {
        RunSafe(dialogs.WhenFree(&dialog == &late[1] ? left.Token() : CancelToken(), [&] { dialog = Open(); }), "");
    }
    game->loop.StepFor(1);
    EXPECT_TRUE(first);
    left.Cancel();
    // Each hide lets just one waiter through: it opens its dialog in the same step as its last
    // look, so the others find the place taken again.
    for (const int next : {0, 2}) {
        EXPECT_FALSE(late[next]);
        dialogs.HideCurrentDialog();
        game->loop.StepFor(1);
        EXPECT_EQ(dialogs.CurrentDialog(), late[next].Get());
    }
    EXPECT_FALSE(late[1]);
}

// The veil stops catching touches when it begins to fade, so the tap reaches the group though the
// layer is still there.
TEST_F(DialogTests, WhatIsBelowItTakesTouchesAsSoonAsItCloses) {
    Play("wait GroupView_Animals");
    Open();
    game->loop.StepFor(0.5);
    dialogs.HideCurrentDialog();
    Tap("GroupView_Animals");
    game->loop.Step();
    EXPECT_EQ(World::Current().SceneName(), "GroupPreview");
}

TEST_F(DialogTests, StaysWhileTheSceneChanges) {
    const Ref<ConfirmDialogView> dialog = Open();
    RunSafe(World::Current().LoadScene("MainMenu"), "Loading");
    game->loop.StepFor(0.5);
    EXPECT_TRUE(dialog);
}

// No template exists for 99. The layer is made before the dialog, so ShowDialog has to close it
// before passing the exception on; one second covers the fade.
TEST_F(DialogTests, LeavesNoVeilBehindWhenItCannotBeMade) {
    EXPECT_THROW(dialogs.ShowDialog(static_cast<Dialogs>(99)), MissingTemplate);
    game->loop.StepFor(1);
    EXPECT_EQ(Layers(), 0u);
}

}  // namespace
}  // namespace quenrel
