#include "Game/Social/Dialogs/ReportOpponentDialog.h"
#include "Game/Testing/RunningGame.h"

namespace quenrel {
namespace {

using namespace testing;

class ReportOpponentDialogTest : public RunningGame {
protected:
    void Open(const std::vector<std::string>& ids, const std::vector<std::string>& names) {
        Launch();
        Play("wait GroupView_Animals");
        auto& dialog = dynamic_cast<ReportOpponentDialog&>(*Get<IDialogService>().ShowDialog(Dialogs::ReportDialog));
        dialog.SetOpponents(ids, names);
        dialog.DrawingReportSubmitted.Subscribe(this, [this](const std::string& id) { reported.push_back(id); });
    }
    std::vector<std::string> reported;
};

TEST_F(ReportOpponentDialogTest, OneOpponentIsReportedOnce) {
    Open({"a", "b"}, {"<i>Fox</i>"});
    Play(R"(expect Row[<i>Fox</i>]/ReportButton visible
            expect Third hidden
            tap Row[Player 2]/ReportButton
            expect TitleText text "Thank you!")");
    Widget<Button>("ReportButton").Clicked.Raise();
    Play("expect ReportDialog hidden");
    EXPECT_THAT(reported, ElementsAre("b"));
}

TEST_F(ReportOpponentDialogTest, ClosingReportsNobody) {
    Open({"a", "b", "c", "one too many"}, {"Fox", "", "Bee"});
    Play("wait Row[Bee]/ReportButton\ntap CloseButton\nexpect ReportDialog hidden");
    EXPECT_THAT(reported, IsEmpty());
}

}  // namespace
}  // namespace quenrel
