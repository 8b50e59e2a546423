/*
 * Turns one long request for a device's pushes into the list of their data objects.
 */
#include "Game/Social/Cloud/PushPoll.h"

#include "Game/Social/Cloud/FirebaseValue.h"
#include "Game/Social/Cloud/ServerConnection.h"

namespace quenrel {

Task<std::vector<nlohmann::json>> NextPushesAsync(IGameServer* server, std::string deviceToken, CancelToken ct) {
    const HttpAnswer answer = co_await server->SendAsync(
        {.url = "/v1/push/next", .headers = {{"X-Device-Token", deviceToken}}, .seconds = 35}, ct);
    const nlohmann::json messages = FirebaseValue::AsList(ReadAnswer(answer), "messages");
    // An empty list isn't null, so a quiet poll ends in an empty vector, while an answer without a
    // list becomes an error that names its status.
    if (messages.is_null()) throw NetworkError("The poll was refused with HTTP " + std::to_string(answer.status));
    std::vector<nlohmann::json> pushes;
    for (const nlohmann::json& message : messages) {
        pushes.push_back(FirebaseValue::AsDict(FirebaseValue::At(message, "data")));
    }
    co_return pushes;
}

}  // namespace quenrel
