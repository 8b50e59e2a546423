// How scripts are read, and that lines fail which should. Game/Robot/Practice plays those that hold.
#include "Engine/Platform/Robot.h"

#include "Engine/Async/Scheduler.h"
#include "Engine/Base/Time.h"
#include "Engine/Platform/RobotSight.h"
#include "Engine/Testing/UiTests.h"

namespace quenrel {
namespace {

using namespace testing;

// Values are put in after a line is parted into words, so the quotes, the space and the # in `A
// "B" #1` neither part a word nor begin a comment. What is put in isn't read again: $n gives
// "$name" and stays so. $5 and $names aren't in the memory and stay as written. The blank line
// gives no words, and nothing after quit is played.
TEST(RobotScriptTest, PartsWordsAndRecallsWhatWasRemembered) {
    const RobotScript::Memory memory = {{"name", "A \"B\" #1"}, {"n", "$name"}};
    std::vector<RobotScript::Words> lines;
    RobotScript::Play("tap Row[$name]/Go # why\n\nwait Row[Old Owl]\ntype X \"$n, $5 $names\\n\" \"\"\nquit\nnever",
                      memory, [&](const RobotScript::Words& words) { lines.push_back(words); });
    EXPECT_THAT(lines, ElementsAre(ElementsAre("tap", "Row[A \"B\" #1]/Go"), ElementsAre("wait", "Row[Old Owl]"),
                                   ElementsAre("type", "X", "$name, $5 $names\n", "")));
}

class RobotTest : public UiTest {
protected:
    Node& MakeRow(Node& list, const std::string& text) {
        Node& row = Make("Entry", "600 100", &list);
        Make("NameText", "left 300 100", &row).Add<Label>().SetText(text);
        MakeButton("AcceptButton", "right 100 100", &row);
        return row;
    }
};

// An exact text goes before one that contains it: "Mia" is also part of "Miamia", while "amia" can
// mean the second row alone. The banner shows "Mia" too but is no row, so it must not be taken for
// one.
TEST_F(RobotTest, ARowNeverLendsItsButtonToAnother) {
    Node& list = Make("List", "fill");
    Node& mia = MakeRow(list, "Mia");
    Node& miamia = MakeRow(list, "Miamia");
    Make("Banner", "top 600 100").Add<Label>().SetText("Mia");

    EXPECT_EQ(RobotSight::Find("Row[Mia]"), &mia);
    EXPECT_EQ(RobotSight::Find("Row[Mia]/AcceptButton"), mia.FindChild("AcceptButton"));
    EXPECT_EQ(RobotSight::Find("Row[amia]/AcceptButton"), miamia.FindChild("AcceptButton"));
    // A row whose button is hidden gives nullptr. Going on to the next row would tap Accept for
    // somebody else.
    miamia.FindChild("AcceptButton")->SetActive(false);
    EXPECT_EQ(RobotSight::Find("Row[Miamia]/AcceptButton"), nullptr);
    // Now the other way round: "Miamia" contains "Mia" and has its button, yet the exact row
    // decides.
    mia.FindChild("AcceptButton")->SetActive(false);
    miamia.FindChild("AcceptButton")->SetActive(true);
    EXPECT_EQ(RobotSight::Find("Row[Mia]/AcceptButton"), nullptr);
    mia.Destroy();
    EXPECT_EQ(RobotSight::Find("Row[Miamia]/AcceptButton"), miamia.FindChild("AcceptButton"));
}

TEST_F(RobotTest, WaitsForALabelToBeSeenAndForAButtonToBeEnabled) {
    Make("Status", "top 600 100").Add<Label>().SetText("All is well");
    Button& button = MakeButton("Go", "200 100");
    int taps = 0;
    button.Clicked.Subscribe(this, [&] { ++taps; });
    button.SetInteractable(false);
    Scheduler::PostAt(Time::RealNow() + 3, [&] { button.SetInteractable(true); });
    Robot(loop).Play("wait Status 1\nwait Go 1\ntap Go");
    EXPECT_EQ(taps, 1);

    // The cover is made later and is larger, so it lies over Go. Go is still enabled, but a tap
    // would no longer reach it, and the wait has to fail.
    MakeButton("Cover", "400 200");
    EXPECT_THROW(Robot(loop).Play("wait Go 1"), RobotError);
}

// Lets a test look at the devices from within each frame, while Robot::Draw is still running its
// own loop.
struct Witness : Component {
    std::function<void()> seesFrame;
    void OnUpdate() override { seesFrame(); }
};

// The hand reports its place every 10 units however often frames come: at 2400 units a second a
// frame at 60 Hz holds about four reports, one at 30 Hz about eight. The places, strung together
// over all frames, have to be the same at each rate.
TEST_F(RobotTest, AHandMovesAlikeHoweverLongTheFramesAre) {
    constexpr float kSpeed = 2400, kBetweenReports = 10;
    constexpr Vec2 kStart{100, 100}, kEnd{1005, 600};
    std::vector<Vec2> first;
    for (const char* rate : {"60", "30", "144", "uneven"}) {
        SCOPED_TRACE(rate);
        std::vector<Vec2> places{kStart};
        std::optional<double> moving;  // since when
        auto& witness = Node::Create("Witness").Add<Witness>();
        witness.seesFrame = [&] {
            for (const auto& touch : Devices::Current().touches) {
                if (touch.phase != TouchPhase::Moved) continue;
                // A frame's way begins with the place where the last frame left the finger. That
                // one is checked and then skipped, so no place is counted twice.
                ASSERT_EQ(touch.way.front(), places.back());
                places.insert(places.end(), touch.way.begin() + 1, touch.way.end());
                places.push_back(touch.position);
                // The last step may be shorter than 10 units, so from here the number of places no
                // longer tells the length.
                if (touch.position == kEnd) continue;
                const double way = kBetweenReports * static_cast<double>(places.size() - 1);
                // Reckoned back from the first frame that saw a move: 40 units done by then mean a
                // start 40 / 2400 s, a sixtieth of a second, earlier.
                if (!moving) moving = Time::Now() - way / kSpeed;
                EXPECT_NEAR(way, (Time::Now() - *moving) * kSpeed, 2 * kBetweenReports);
            }
        };
        Robot robot(loop);
        robot.SetFrameRate(rate);
        robot.Draw(Robot::Tool::Finger, {kStart, {kEnd.x, kStart.y}, kEnd}, kSpeed);
        witness.GetNode().Destroy();
        if (first.empty()) first = places;
        EXPECT_EQ(places, first);
    }
    // Without any move each list would hold just kStart, and all would agree. The way is 905 + 500
    // = 1405 units, so about 140 places are due.
    EXPECT_GT(first.size(), 100u);
}

TEST_F(RobotTest, ALineThatDoesNotHoldSaysWhatItFound) {
    MakeButton("Go", "200 100");
    Make("Status", "top 600 100").Add<Label>().SetText("All is well");
    // A script, and a part of the complaint it has to raise. "on" fails against "one" since the
    // clipboard has to match in full unless the line says contains, and the complaint names the
    // line of the script, here the second.
    const std::pair<const char*, const char*> cases[] = {
        {"expect Go disabled", "'Go' is enabled"},
        {"expect Status enabled", "'Status' is no control"},
        {"expect Status contains \"ill\" within 2", "'Status' is \"All is well\""},
        {"expect Status text \"All\" within", "expect NAME"},
        {"clipboard one\nexpect clipboard \"on\"", "line 2"},
        {"type Go \"x\"", "takes no text"},
        {"choose Go \"x\"", "doesn't offer"},
        {"remember word text Nothing", "no text to remember"},
        {"key shift", "key enter"},
    };
    for (const auto& [script, complaint] : cases) {
        EXPECT_THAT([&] { Robot(loop).Play(script); }, ThrowsMessage<RobotError>(HasSubstr(complaint))) << script;
    }
}

}  // namespace
}  // namespace quenrel
