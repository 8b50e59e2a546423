// For tests: several players' realtime services and the real server's library, on one loop and on test time.
//
//   TEST_F(TestRoom, AnEmojiArrives) {
//       Gather({&mia, &tom});   // Mia is actor 1, and the master
//       mia.service.SendEmoji(7);
//       Settle();
//       ...
//   }
#pragma once

#include <fmt/format.h>

#include "Engine/Base/Enums.h"
#include "Game/RealtimeMultiplayer/Networking/Service/RealtimeMultiplayerService.h"
#include "Game/Testing/NewPlayer.h"
#include "Game/Testing/TestPlayer.h"

namespace quenrel {

struct TestIdentity : IRealtimePlayerIdentityService {
    explicit TestIdentity(std::string id) : id(std::move(id)) {}
    std::string PlayerId() override { return id; }
    Task<> InitializeAsync(CancelToken) override { return CompletedTask(); }
    std::string id;
};

// Its id is "uid:" and its name. The client is there for saying what an honest game would not.
struct RoomPlayer : TestPlayer {
    // `way` is another network to the rooms than the player's own.
    RoomPlayer(LocalServer& server, const std::string& name, INetwork* way = nullptr)
        : TestPlayer(server), identity("uid:" + name), client(way ? way : &network, &this->server) {
        service.Initialize(name);
        Note(service.OnLocalPlayerJoinedRoomEvent, "joined");
        Note(service.OnLeftRoomEvent, "left");
        Note(service.OnWrongMessage, "wrong: {}");
        Note(service.OnJoinRoomFailedEvent, "join failed: {1}");
        Note(service.OnCreateRoomFailedEvent, "create failed: {1}");
        service.OnDisconnectedEvent.Subscribe(
            this, [this](DisconnectCause cause) { news.push_back(fmt::format("disconnected: {}", EnumName(cause))); });
        service.OnInviteReady.Subscribe(this, [this](const std::string& code) { invite = code; });
    }

    TestIdentity identity;
    RoomClient client;
    RealtimeMultiplayerService service{&client, &identity, nullptr};
    std::vector<std::string> news;  // of its way into rooms and out of them
    std::string invite;             // to the last room that it created

private:
    template <class... Args>
    void Note(Event<Args...>& event, const char* form) {
        event.Subscribe(this, [this, form](Args... args) { news.push_back(fmt::format(fmt::runtime(form), args...)); });
    }
};

class TestRoom : public NewPlayer {
protected:
    static constexpr const char *kRoom = "Tigers", *kPassword = "4711-roar";

    // Long enough for all that was said to arrive, and for the answers to that.
    void Settle() { loop.StepFor(0.3); }

    // Waits for the player's next news, and takes it with all that follows at once.
    std::vector<std::string> News(RoomPlayer& player, double seconds = 15) {
        loop.StepUntil([&] { return !player.news.empty(); }, seconds);
        Settle();
        return std::exchange(player.news, {});
    }

    // The first creates the room, and the others join it in their order.
    void Gather(std::initializer_list<RoomPlayer*> players, uint8_t maxPlayers = 4) {
        for (RoomPlayer* player : players) {
            if (player == *players.begin()) {
                player->service.CreateRoom(kRoom, maxPlayers, kPassword, false, "Tiger", true);
            } else {
                player->service.JoinRoom(kRoom, kPassword);
            }
            ASSERT_THAT(News(*player), testing::ElementsAre("joined"));
        }
    }

    void LoseConnection(RoomPlayer& player) {
        player.network.state = NetworkState::Off;
        ASSERT_THAT(News(player), testing::ElementsAre("disconnected: ConnectionLost", "left"));
        player.network.state = NetworkState::On;
    }

    // Under a new actor number, and also into a match that has started. Who has never been there is new.
    void ComeBack(RoomPlayer& player) {
        player.service.JoinStartedRoom(kRoom, kPassword, player.service.Ticket());
        ASSERT_THAT(News(player), testing::ElementsAre("joined"));
    }

    LogCapture log;
    TestServer server;
    RoomPlayer mia{server, "Mia"}, tom{server, "Tom"}, zoe{server, "Zoe"};
};

}  // namespace quenrel
