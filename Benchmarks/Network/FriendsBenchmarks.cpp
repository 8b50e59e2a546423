// A long list of friends scrolls like a short one, and asking the server for news that there aren't holds up no frame.
#include <nlohmann/json.hpp>

#include "Benchmarks/Figure.h"
#include "Benchmarks/NewPlayer.h"
#include "Engine/Platform/Robot.h"
#include "Engine/UI/Widgets.h"
#include "Game/App/GameApp.h"
#include "Game/Avatar/Layers/IAvatarService.h"
#include "Game/Avatar/Service/AvatarRemoteSync.h"
#include "Game/Social/Cloud/IAuthService.h"
#include "Game/Social/Cloud/IGameServer.h"
#include "Game/Social/Friends/IFriendsService.h"

namespace quenrel {
namespace {

// Answers at once, so that only the game's own work is measured.
struct KnownAnswers : IGameServer, IAuthService {
    bool IsSignedIn() const override { return true; }
    std::string UserId() const override { return "me"; }
    Task<std::string> EnsureSignedInAsync(CancelToken) override { return FromResult(UserId()); }

    std::string PublicAddress() const override { return ""; }
    Task<std::string> ChannelUrlAsync(std::string url, CancelToken) override { return FromResult(url); }
    Task<HttpAnswer> SendAsPlayerAsync(HttpRequest request, CancelToken ct) override { return SendAsync(request, ct); }
    Task<HttpAnswer> SendAsync(HttpRequest request, CancelToken) override {
        if (!request.url.starts_with("/v1/call/")) throw NetworkError("only calls are answered");
        if (request.url.ends_with("friends_fetchSnapshot")) co_return HttpAnswer{200, snapshot};
        co_return HttpAnswer{200, R"({"result":{}})"};
    }

    std::string snapshot;
};

// The real tab off screen, with so many friends, each with an avatar of their own.
struct OpenTab : NewPlayer {
    explicit OpenTab(int64_t count) {
        IAvatarService& avatars = game.services.Get<IAvatarService>();
        nlohmann::json friends;
        for (int64_t i = 0; i < count; ++i) {
            avatars.RandomizeDraft();
            RunSafe(avatars.SaveDraftAsync({}), "Dressing a friend");
            const std::string avatar = CloudAvatarRemoteSyncService::BuildAvatarJson(avatars.CurrentConfig());
            friends.push_back({{"uid", "player" + std::to_string(i)},
                               {"displayName", "Little Fox " + std::to_string(i)},
                               {"isOnline", i % 3 == 0},
                               {"avatar", nlohmann::json::parse(avatar)}});
        }
        server.snapshot = R"({"result":{"friends":)" + friends.dump() + "}}";
        Robot(game.loop).Play("tap ProfileButton\ntap CancelButton\ntap FriendsTabButton\nwait MoreButton\nsleep 1");
        game.loop.paintEvery = 1;
        game.loop.StepFor(0.2);
        list = World::Current().FindNode("FriendList")->Get<ScrollView>();
    }

    KnownAnswers server;
    GameApp game{OpenOffscreen(1920, 1080), [this](Container& services) {
                     services.Use<IGameServer>(server);
                     services.Use<IAuthService>(server);
                 }};
    Ref<ScrollView> list;
};

// Frames of a list that moves 40 units in each, as under a quick finger.
void ScrollFriends(benchmark::State& state) {
    OpenTab tab(state.range(0));
    const float hidden = tab.list->Content()->Size().y - tab.list->Viewport()->Size().y;
    float offset = 0;
    const auto scroll = [&] {
        tab.list->SetVerticalPosition(1 - std::fmod(offset += 40, hidden) / hidden);
        tab.game.loop.Step();
    };
    for (int i = 0; i < 60; ++i) scroll();
    for (auto _ : state) scroll();
}
BENCHMARK(ScrollFriends)->Arg(20)->Arg(200)->Iterations(100)->Repetitions(2);

// All that the main thread does from the answer's text to the rows.
void RefreshFriends(benchmark::State& state) {
    OpenTab tab(200);
    const auto refresh = [&] {
        const Task<> refreshing = tab.game.services.Get<IFriendsService>().RefreshAsync({});
        do tab.game.loop.Step();
        while (!refreshing.IsDone());
    };
    for (int i = 0; i < 60; ++i) refresh();
    for (auto _ : state) refresh();
}
BENCHMARK(RefreshFriends)->Iterations(20)->Repetitions(2);

const std::string kScroll200 = "ScrollFriends/200/iterations:100/repeats:2",
                  kRefresh = "RefreshFriends/iterations:20/repeats:2";
const Figure kFigures[] = {
    Figure::Ratio("scroll-200-friends-vs-20", kScroll200, "ScrollFriends/20/iterations:100/repeats:2", 1.5),
    Figure::Microseconds("scroll-200-friends", kScroll200),
    Figure::Ratio("refresh-200-friends-vs-scrolling", kRefresh, kScroll200, 1),
    Figure::Microseconds("refresh-200-friends", kRefresh),
};

}  // namespace
}  // namespace quenrel
