// The way into rooms and out of them, for several players and the real server.
#include "Game/RealtimeMultiplayer/Networking/Rooms/InviteCode.h"
#include "Game/Testing/TestRoom.h"

namespace quenrel {
namespace {

using namespace testing;

class RoomsTest : public TestRoom {};

TEST_F(RoomsTest, PlayersMeetByNameAndByInviteCode) {
    Gather({&mia, &tom});
    zoe.service.JoinRoomByInvite(mia.invite, kPassword);
    EXPECT_THAT(News(zoe), ElementsAre("joined"));
    LoseConnection(tom);
    ComeBack(tom);
}

}  // namespace
}  // namespace quenrel
