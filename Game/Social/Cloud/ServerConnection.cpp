/*
 * Sends requests to a server whose address may not be known yet, and reads its answers. SendAsync
 * puts one time limit around both finding the address and sending. The two readers below turn a
 * body that can't be used into null, not into an exception.
 */
#include "Game/Social/Cloud/ServerConnection.h"

#include "Game/Social/Cloud/FirebaseValue.h"

namespace quenrel {

namespace {

// Copying and printing a value go down by recursion.
bool IsTooDeep(std::string_view json) {
    constexpr int kDeepest = 64;
    int depth = 0;
    bool inText = false;
    for (size_t i = 0; i < json.size() && depth <= kDeepest; ++i) {
        const char c = json[i];
        // Skips the escaped character, so that \" doesn't end the text and let its brackets count.
        if (c == '\\') ++i;
        if (c == '"') inText = !inText;
        if (!inText) depth += (c == '[' || c == '{') - (c == ']' || c == '}');
    }
    return depth > kDeepest;
}

}  // namespace

Task<HttpAnswer> ServerConnection::SendAsync(HttpRequest request, CancelToken ct) {
    return AnswerWithin(request.seconds, ct,
                        [&](CancelToken giveUp) { return FindAndSend(std::move(request), giveUp); });
}

Task<HttpAnswer> ServerConnection::FindAndSend(HttpRequest request, CancelToken giveUp) {
    request.url = co_await _address->FindAsync() + request.url;
    // FindAsync takes no token, so a request given up during that wait is stopped here, before it
    // is sent.
    giveUp.ThrowIfCancelled();
    co_return co_await _network->Send(std::move(request), giveUp);
}

nlohmann::json ReadAnswer(const HttpAnswer& answer) {
    if (IsTooDeep(answer.body)) return nullptr;
    // With exceptions off, bad JSON comes back as a discarded value, which is no object and so
    // gives null.
    nlohmann::json body = nlohmann::json::parse(answer.body, nullptr, false);
    return body.is_object() ? std::move(body) : nullptr;
}

std::string RefusalCode(const HttpAnswer& answer) {
    if (answer.IsSuccess()) return {};
    return FirebaseValue::AsString(FirebaseValue::At(ReadAnswer(answer), "error"), "code");
}

}  // namespace quenrel
