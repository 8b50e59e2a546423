/*
 * Drives the friend dialogs inside a running game, through scripted taps and keys and through text
 * fed to the input devices. Show opens a dialog and returns its view, on which the test calls Init
 * as a caller would. What the dialogs report is collected in `told` and compared at the end.
 */
#include "Engine/UI/Devices.h"
#include "Game/Social/Dialogs/AddFriendDialogView.h"
#include "Game/Social/Dialogs/FriendActionsDialogView.h"
#include "Game/Social/Dialogs/FriendInviteConfirmDialogView.h"
#include "Game/Social/Dialogs/FriendInviteDialogView.h"
#include "Game/Testing/RunningGame.h"

namespace quenrel {
namespace {

// Launches the game for each test and waits for the profile button before any dialog is opened.
class FriendDialogsTest : public RunningGame {
protected:
    FriendDialogsTest() {
        Launch();
        Play("wait ProfileButton");
    }

    template <class View>
    View& Show(Dialogs dialog) {
        // A cast to a reference throws if the dialog has another view, so a wrong pairing fails
        // here.
        return dynamic_cast<View&>(*Get<IDialogService>().ShowDialog(dialog));
    }
    // Into whatever has the keyboard, where its caret is.
    void Enter(const std::string& text, std::vector<Devices::Key> keys = {}) {
        // The input lasts for one step of the loop and is then cleared, or later frames would
        // enter it again.
        Devices::Current().typed = text;
        Devices::Current().keys = std::move(keys);
        game->loop.Step();
        Devices::Current().typed.clear();
        Devices::Current().keys.clear();
    }

    std::vector<std::string> told;
    const FriendDialogView::TextAction tell = [this](const std::string& text) { told.push_back(text); };
};

TEST_F(FriendDialogsTest, AWholeCodeArrivesHoweverItIsEntered) {
    const std::vector<std::vector<std::string>> ways = {
        {"JQ-C5KB27"},
        {" jq - c5k b27 "},
        {"j", "q", "-", "c", "5", "k", "b", "2", "7", "x"},
        {"c5kb27"},
        {"AB", "JQ-C5KB27"},
        {"Add me in Quenrel! My code: JQ-C5KB27 quenrel://join/?friendCode=JQ-C5KB27"},
    };
    for (const auto& pieces : ways) {
        Show<AddFriendDialogView>(Dialogs::AddFriendDialog).Init("", nullptr, nullptr, tell, nullptr);
        // Enter on the bare prefix must not close the dialog, and Backspace, which leaves "JQ",
        // must bring "JQ-" back.
        Play("sleep 0.5\nkey enter\nkey backspace\nexpect InputField text JQ-\nexpect MyCodeText text —");
        EXPECT_TRUE(Devices::Current().wantsLatin) << "also from a Russian keyboard";
        for (const std::string& piece : pieces) Enter(piece);
        // The second Enter comes after the code was accepted and must not report it twice.
        Play("expect AddButton enabled\nkey enter\nkey enter\nexpect AddFriendDialog hidden");
        // Emptied for the next way of entering.
        EXPECT_THAT(std::exchange(told, {}), testing::ElementsAre("JQ-C5KB27")) << pieces.back();
    }
}

TEST_F(FriendDialogsTest, AMistakeInTheMiddleOfACodeIsMendedWhereItIs) {
    constexpr Devices::Key kLeft{0x40000050, false, false}, kBackspace{8, false, false};
    Show<AddFriendDialogView>(Dialogs::AddFriendDialog).Init("", nullptr, nullptr, tell, nullptr);
    Play("sleep 0.5");
    // Three steps left put the caret before "B27", and two Backspaces remove "XX". The "5" and "k"
    // must then land there, not at the end.
    Enter("cxxb27", {kLeft, kLeft, kLeft, kBackspace, kBackspace});
    Enter("5");
    Enter("k");
    Play("expect InputField text JQ-C5KB27");
}

TEST_F(FriendDialogsTest, OnlyOneFriendIsInvitedAndOnlyOneWhoMayBe) {
    Show<FriendInviteDialogView>(Dialogs::FriendInviteDialog).Init({{"", "Nobody"}}, tell, nullptr);
    Play("expect EmptyRoot visible\nexpect InviteButton hidden");

    // Mia may not be invited, so her button is disabled. The second friend has no name and is
    // shown by the first ten characters of the uid, where "ą" counts as one though it takes two
    // bytes. The third has nothing visible in either.
    Show<FriendInviteDialogView>(Dialogs::FriendInviteDialog)
        .Init({{"mia", " Mia ", false, false}, {"ąbcdefghijkl", "", true, true}, {"\u3164", ""}}, tell, nullptr);
    Play(R"(expect EmptyRoot hidden
        expect Row[Mia]/InviteButton disabled
        expect Row[Mia]/OfflineMark visible
        expect Row[Unknown]/InviteButton visible
        tap Row[ąbcdefghij...]/InviteButton
        expect FriendInviteDialog hidden)");
    // The whole uid is reported, not the shortened one on the row.
    EXPECT_THAT(told, testing::ElementsAre("ąbcdefghijkl"));
}

TEST_F(FriendDialogsTest, WhatIsMissingIsLeftOutOrHasAWordInItsPlace) {
    Show<FriendActionsDialogView>(Dialogs::FriendActionsDialog)
        .Init(" ", [this] { tell("removed"); }, nullptr, nullptr);
    Play(
        "expect TitleText text Friend\nexpect BlockButton hidden\ntap RemoveButton\nexpect FriendActionsDialog hidden");
    EXPECT_THAT(told, testing::ElementsAre("removed"));

    // Even without an action, Decline closes the dialog.
    Show<FriendInviteConfirmDialogView>(Dialogs::FriendInviteConfirmDialog).Init("", nullptr, nullptr);
    Play("expect Message text \"Player wants to add you as a friend\"\ntap DeclineButton\nexpect Message hidden");
}

}  // namespace
}  // namespace quenrel
