#include "Game/Social/Inbox/ServerPushMessaging.h"

#include "Engine/Base/Random.h"
#include "Engine/Data/Preferences.h"
#include "Game/Social/Cloud/FirebaseValue.h"
#include "Game/Social/Cloud/PushPoll.h"

namespace quenrel {

namespace {

// Between two questions, in seconds. Every failure doubles it.
constexpr float kShortestPause = 1, kLongestPause = 60;

PushData ToPushData(const nlohmann::json& push) {
    PushData data;
    for (const auto& entry : push.items()) data[entry.key()] = FirebaseValue::AsString(push, entry.key());
    return data;
}

}  // namespace

Task<std::string> ServerPushMessaging::GetTokenAsync() {
    if (!_auth->IsSignedIn()) throw NetworkError("A push token belongs to an account");
    if (!std::exchange(_isListening, true)) RunSafe(Listen(), "Waiting for push messages");
    co_return AccountToken();
}

std::string ServerPushMessaging::AccountToken() const {
    const std::string key = "push_device_token_" + _auth->UserId();
    if (!Preferences::Has(key)) {
        Preferences::SetText(key, NewGuid(false));
        Preferences::Save();
    }
    return Preferences::GetText(key);
}

Task<> ServerPushMessaging::Listen() {
    std::string token = AccountToken();
    float pause = kShortestPause;
    for (;;) {
        try {
            const std::vector<nlohmann::json> pushes = co_await NextPushesAsync(_server, token, {});
            for (const nlohmann::json& push : pushes) MessageReceived.Raise(ToPushData(push));
            pause = kShortestPause;
        } catch (const NetworkError&) {
            pause = std::min(2 * pause, kLongestPause);
        }
        co_await RealSeconds{pause};
        // A server that has lost the account has given a new one.
        if (token == AccountToken()) continue;
        token = AccountToken();
        TokenReceived.Raise(token);
    }
}

}  // namespace quenrel
