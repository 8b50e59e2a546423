// Matches in which the lines of two to four players break at any time: in the lobby, amid the match and just after a
// return. One more takes the seat of whoever is away. Whoever stays has the same picture in the end, with all that they
// have drawn themselves.
//
// For more of them: QUENREL_MATCHES=1000 ./test RandomMatches
#include <random>

#include "Game/Testing/RoomStrokes.h"
#include "Game/Testing/TestRoom.h"

namespace quenrel {
namespace {

// Plays whole matches of two to four seats against a test server and compares what each game shows
// in the end. PlayMatch seeds the generator with the number of the match, so each match starts
// from a fixed series of choices. Play goes by turns: TakePart lets each child join, draw, undo or
// lose its line, and then the loop runs a few frames. When the breaks are over, a quiet minute
// lets the games catch up, and the test holds each picture against the others and against the
// child's own list.
int Matches() {
    const char* asked = std::getenv("QUENREL_MATCHES");
    return asked ? std::atoi(asked) : 30;
}

class RandomMatches : public NewPlayer {
protected:
    struct Child : RoomPlayer {
        using RoomPlayer::RoomPlayer;
        // The strokes it has drawn and not taken back, oldest first. The end of the match is
        // judged by this list.
        std::vector<int> drawn;
        int number = 0;
        // Both are moments of Time::RealNow. A nextTry above 0 means that it has tried to join
        // since it was last seen in the room.
        double onAgain = 0, nextTry = 0;
        bool hasLeft = false;
    };

    // The distribution includes both of its ends, so Below(3) gives 0, 1 or 2, and count must be
    // at least 1.
    int Below(int count) { return std::uniform_int_distribution(0, count - 1)(random); }
    bool IsOneIn(int count) { return Below(count) == 0; }

    void Break(Child& child) {
        if (IsOneIn(4)) return child.network.StrandLines();
        child.network.state = std::array{NetworkState::Off, NetworkState::Lost, NetworkState::Silent}[Below(3)];
        // From 0 to 14.9 seconds. TakePart turns the network on again once that time is over.
        child.onAgain = Time::RealNow() + 0.1 * Below(150);
    }
    void TakePart(Child& child) {
        const double now = Time::RealNow();
        if (now >= child.onAgain) child.network.state = NetworkState::On;
        if (!child.client.InRoom()) {
            if (now < child.nextTry || child.network.state != NetworkState::On) return;
            child.nextTry = now + 5;
            return child.service.JoinStartedRoom(room, "", child.service.Ticket());
        }
        const int number = child.service.LocalPlayer().Number;
        // Another number means that the old seat is gone, and the strokes with it. The list must
        // start anew, or the end would expect them.
        if (std::exchange(child.number, number) != number) child.drawn.clear();  // as somebody new
        // The exchange stands first, so that nextTry goes back to 0 in any case. It was above 0
        // only if this is the first turn after a join, which is when a line may break at once.
        if (std::exchange(child.nextTry, 0) > 0 && areLinesBreaking && IsOneIn(3)) return Break(child);
        if (!child.client.CurrentRoom()->HasBegun || !areLinesBreaking) return;
        // Of 15 turns, 5 draw a stroke on average, and 2 of the other 10 take one back. Neither
        // asks whether the network is on.
        if (IsOneIn(3)) {
            child.drawn.push_back(++strokes);
            child.service.SendFinalStroke(NumberedStroke(strokes));
        } else if (!child.drawn.empty() && IsOneIn(5)) {
            child.drawn.pop_back();
            child.service.SendRemoveLine();
        }
        if (IsOneIn(80)) Break(child);
    }
    void Play(double seconds) {
        for (const double end = Time::RealNow() + seconds; Time::RealNow() < end;) {
            for (Child& child : children) {
                if (!child.hasLeft) TakePart(child);
            }
            for (int frame = 0, count = 1 + Below(6); frame < count; ++frame) loop.Step(1 / 60.0f);
        }
    }

    // The numbers of the strokes by who drew them, with a + if they are painted.
    static std::map<int, std::string> PictureOf(const Child& child) {
        std::map<int, std::string> picture;
        for (const FinalStrokeData& stroke : child.service.BuildDrawingSnapshot().strokes) {
            // Stroke 3 with paint and stroke 4 in plain ink give "3+ 4 ".
            picture[stroke.actorNumber] += fmt::format("{}{} ", stroke.sortingOrder, stroke.isPlain ? "" : "+");
        }
        return picture;
    }

    void PlayMatch(int match) {
        random.seed(static_cast<unsigned>(match));
        strokes = 0;
        room = fmt::format("Room{}", match);
        const int count = 2 + Below(3);
        // One child more than there are seats: with a count of 2, Child0, Child1 and Child2. Only
        // the first creates the room, the others come in through TakePart.
        for (int i = 0; i <= count; ++i) children.emplace_back(server, fmt::format("Child{}", i));
        children[0].service.CreateRoom(room, static_cast<uint8_t>(count), "", false, "Tiger", true);
        loop.StepUntil([&] { return children[0].client.InRoom(); }, 5);
        areLinesBreaking = true;
        Play(2);
        for (Child& child : children) {
            if (IsOneIn(3)) Break(child);
        }
        Play(0.1 * Below(100));
        for (Child& child : children) {
            if (child.client.IsMasterClient()) child.service.SetRoomGo(true);
        }
        Play(30);
        // One leaves for good only where there are three seats or more, so a room of two never
        // loses a player this way.
        if (count > 2 && IsOneIn(2)) {
            Child& tired = children[static_cast<size_t>(Below(count))];
            tired.hasLeft = true;
            tired.service.SetNetworkingEnabled(false);
        }
        Play(5);
        areLinesBreaking = false;
        Play(60);
    }

    LogCapture log;
    TestServer server;
    std::deque<Child> children;
    std::mt19937 random;
    std::string room;
    bool areLinesBreaking = false;
    int strokes = 0;
};

TEST_F(RandomMatches, EndWithOnePictureForAllWhoStay) {
    for (int match = 1; match <= Matches(); ++match) {
        PlayMatch(match);
        const Child* first = nullptr;
        for (const Child& child : children) {
            // Whoever found no seat has no picture to compare.
            if (child.hasLeft || !child.client.InRoom()) continue;
            if (!first) first = &child;
            EXPECT_EQ(PictureOf(child), PictureOf(*first)) << child.number << " and " << first->number;
            std::string drawn;
            // Each stroke of their own must be there, in order and painted. One in plain ink would
            // lack the + and fail.
            for (const int number : child.drawn) drawn += fmt::format("{}+ ", number);
            EXPECT_EQ(PictureOf(child)[child.number], drawn);
        }
        // With nobody left in the room the loop above would have compared nothing and passed.
        ASSERT_TRUE(first);
        ASSERT_FALSE(HasFailure()) << "in match " << match;
        children.clear();
    }
}

}  // namespace
}  // namespace quenrel
