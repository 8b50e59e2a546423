#include "Game/Social/Cloud/FirebaseFunctionsCallable.h"

#include "Engine/Async/Workers.h"
#include "Engine/Base/Text.h"
#include "Game/Social/Cloud/FirebaseValue.h"
#include "Game/Social/Cloud/ServerConnection.h"

namespace quenrel {

namespace {

constexpr size_t kLargestResult = 4 << 20;  // 200 friends and their requests, each with the largest avatar
constexpr size_t kQuicklyRead = 16 << 10;   // a longer answer would hold up a frame, and is read by a worker

constexpr std::string_view kCategories[] = {
    "Cancelled",     "Unknown",          "InvalidArgument", "DeadlineExceeded",  "NotFound",
    "AlreadyExists", "PermissionDenied", "Unauthenticated", "ResourceExhausted", "FailedPrecondition",
    "Aborted",       "OutOfRange",       "Unimplemented",   "Internal",          "Unavailable",
    "DataLoss"};

bool IsWrittenFormOf(std::string_view category, std::string_view code) {
    const std::string written = ToLowerInvariant(Trim(code));
    for (const char* joint : {"", "-", "_"}) {
        std::string form;
        for (const char letter : category) {
            if (!form.empty() && letter >= 'A' && letter <= 'Z') form += joint;
            form += letter;
        }
        if (written == ToLowerInvariant(form)) return true;
    }
    return false;
}

FirebaseCallableException RefusalIn(const HttpAnswer& answer) {
    const nlohmann::json error = FirebaseValue::At(ReadAnswer(answer), "error");
    const std::string code = FirebaseValue::AsString(error, "code");
    const std::string message = FirebaseValue::AsString(error, "message", "HTTP " + std::to_string(answer.status));
    for (const std::string_view category : kCategories) {
        if (IsWrittenFormOf(category, code)) return {std::string(category), message};
    }
    // A proxy spoke, whose 404 doesn't mean that there is no such friend.
    return {answer.status == 429 ? "ResourceExhausted" : answer.status >= 500 ? "Unavailable" : "Unknown", message};
}

}  // namespace

bool FirebaseCallableException::Is(std::string_view category) const { return IsWrittenFormOf(category, _code); }

Task<nlohmann::json> FirebaseFunctionsCallable::CallAsync(std::string functionName, nlohmann::json payload,
                                                          CancelToken ct) {
    ct.ThrowIfCancelled();
    if (IsBlank(functionName)) throw std::invalid_argument("Function name is null or empty.");
    if (payload.is_null()) payload = nlohmann::json::object();
    try {
        const HttpRequest request{.method = "POST",
                                  .url = "/v1/call/" + EscapeUrlPart(functionName),
                                  .body = nlohmann::json::object({{"data", std::move(payload)}}).dump(),
                                  .largestAnswer = kLargestResult};
        HttpAnswer answer =
            co_await (_auth->IsSignedIn() ? _server->SendAsPlayerAsync(request, {}) : _server->SendAsync(request, {}));
        if (!answer.IsSuccess()) throw RefusalIn(answer);
        nlohmann::json body;
        if (answer.body.size() <= kQuicklyRead) {
            body = ReadAnswer(answer);
        } else {
            body = co_await Background([answer = std::move(answer)] { return ReadAnswer(answer); });
        }
        if (body.is_null()) throw FirebaseCallableException("Internal", "The answer is not a JSON object");
        ct.ThrowIfCancelled();
        co_return std::move(body["result"]);
    } catch (const NetworkError& error) {
        throw FirebaseCallableException("Unavailable", error.what());
    } catch (const FirebaseCallableException&) {
        throw;
    } catch (...) {
        LogError("[FirebaseFunctionsCallable] Exception in '" + functionName + "': " + Describe());
        throw;
    }
}

}  // namespace quenrel
