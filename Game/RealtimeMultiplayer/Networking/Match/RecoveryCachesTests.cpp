/*
 * Checks how long a saved session lasts and which key finds a player's progress. The first test
 * depends on its order, since each Frame adds to the age of what was saved before it.
 */
#include "Game/RealtimeMultiplayer/Networking/Match/RecoveryCaches.h"

#include "Engine/Testing/TestWorld.h"

namespace quenrel {
namespace {

using RecoveryCaches = TestWorld;

TEST_F(RecoveryCaches, KeepTheLastUsableSessionForNinetySeconds) {
    RealtimeLobbyRecoveryCache cache;
    cache.Save({.EntryPayload = MultiplayerEntryPayload{}, .InviteCode = "eu|Lions"});
    Frame(50);
    EXPECT_TRUE(cache.HasSession());
    cache.Save({.EntryPayload = MultiplayerEntryPayload{}, .RoomName = "Tigers"});
    // The second save starts the age anew: "Tigers" is exactly 90 s old here and still counts.
    Frame(90);
    // Neither of these may renew the age, or 0.1 s more would not end it.
    cache.Save({.RoomName = "No payload"});
    cache.Save({.EntryPayload = MultiplayerEntryPayload{}, .RoomName = " "});
    EXPECT_EQ(cache.TryPeek().value().RoomName, "Tigers");
    Frame(0.1f);
    EXPECT_FALSE(cache.TryPeek());
}

TEST_F(RecoveryCaches, FindProgressByThePlayersNumberBeforeTheirAccount) {
    RealtimeProgressRecoveryCache cache;
    cache.Store(3, "mia", 0.4f);
    cache.Store(8, "mia", 1.4f);  // on her other machine
    cache.Store(0, " ", 0.7f);
    EXPECT_EQ(cache.TryGet(3, "mia"), 0.4f);
    // Nobody has number 9, so the account answers with its latest value, 1.4 held to 1.
    EXPECT_EQ(cache.TryGet(9, "mia"), 1);
    EXPECT_FALSE(cache.TryGet(0, " "));
    cache.Clear();
    EXPECT_FALSE(cache.TryGet(8, "mia"));
}

}  // namespace
}  // namespace quenrel
