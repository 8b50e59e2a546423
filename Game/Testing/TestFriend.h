// For tests: a player with the friends services, on the server's library.
#pragma once

#include "Game/Social/Friends/FirebaseFriendCodeService.h"
#include "Game/Social/Friends/FirebaseFriendsBackend.h"
#include "Game/Social/Friends/FirebaseGameInviteService.h"
#include "Game/Social/Friends/FriendsService.h"
#include "Game/Social/Friends/LocalFriendsStorage.h"
#include "Game/Testing/TestPlayer.h"

namespace quenrel {

// Passes calls on to the server, but for the functions that a test answers itself.
struct TappedCallable : IFirebaseCallable {
    explicit TappedCallable(IFirebaseCallable& server) : _server(server) {}

    Task<nlohmann::json> CallAsync(std::string function, nlohmann::json payload, CancelToken ct) override {
        sent[function].push_back(payload);
        return answers.contains(function) ? answers[function] : _server.CallAsync(function, payload, ct);
    }
    void Answer(const std::string& function, const char* json) {
        answers[function] = FromResult(nlohmann::json::parse(json));
    }
    void Refuse(const std::string& function, const std::string& code) {
        const CompletionSource<nlohmann::json> refusal;
        refusal.TrySetFault(std::make_exception_ptr(FirebaseCallableException(code, "refused")));
        answers[function] = refusal.GetTask();
    }

    std::map<std::string, Task<nlohmann::json>> answers;
    std::map<std::string, std::vector<nlohmann::json>> sent;

private:
    IFirebaseCallable& _server;
};

struct TestFriend : TestPlayer {
    using TestPlayer::TestPlayer;

    TappedCallable calls{callable};
    FirebaseFriendCodeService codes{&auth, &calls};
    FirebaseFriendsBackend backend{&calls};
    LocalFriendsStorage file{folder};
    FriendsService friends{&auth, &codes, &backend, &file};
    FirebaseGameInviteService invites{&auth, &calls};
};

}  // namespace quenrel
