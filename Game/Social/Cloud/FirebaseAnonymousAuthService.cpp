#include "Game/Social/Cloud/FirebaseAnonymousAuthService.h"

#include "Engine/Async/Workers.h"
#include "Engine/Base/Text.h"
#include "Engine/Data/Json.h"
#include "Engine/Data/SecretFile.h"
#include "Game/Social/Cloud/FirebaseValue.h"

namespace quenrel {

namespace {

std::string FileNameFor(const std::string& server) {
    return "account-" + (server.empty() ? "own" : EscapeUrlPart(ToLowerInvariant(server))) + ".json";
}

// A uid or a token. They go into headers, files and the log, so only plain words will do.
std::string WordIn(const HttpAnswer& answer, std::string_view key) {
    if (!answer.IsSuccess()) throw NetworkError("Signing in was refused with HTTP " + std::to_string(answer.status));
    std::string word = FirebaseValue::AsString(ReadAnswer(answer), key);
    if (word.empty() || word.size() > 4096 || !std::ranges::all_of(word, [](char c) { return c > ' ' && c <= '~'; })) {
        throw NetworkError("Sign-in completed but there is no current user");
    }
    return word;
}

}  // namespace

FirebaseAnonymousAuthService::FirebaseAnonymousAuthService(ServerConnection* connection, IServerAddress* address,
                                                           const Path& folder)
    : _connection(connection), _file(folder / FileNameFor(address->Public())) {
    TryLoad();
}

// False while there is a file that can't be read: a new account in its place would lose the old one's friends.
bool FirebaseAnonymousAuthService::TryLoad() {
    try {
        const Account stored = FromJson<Account>(Files::TryRead(_file).value_or("{}"));
        if (!stored.refreshToken.empty()) _account = stored;
    } catch (const JsonError&) {
        LogWarning(_file.string() + " is damaged");  // not why: that could quote the token
    } catch (const IoError& error) {
        LogWarning(error.what());
        return false;
    }
    return true;
}

Task<std::string> FirebaseAnonymousAuthService::EnsureSignedInAsync(CancelToken ct) {
    ct.ThrowIfCancelled();
    if (!_signingIn || _signingIn.IsDone()) {
        _signingIn = SignIn();
        _signingIn.Then([task = _signingIn] { task.Fault(); });  // no news for the log when all have given up
    }
    co_await OrCancelled(_signingIn, ct);
    ct.ThrowIfCancelled();
    co_return _account.uid;
}

Task<> FirebaseAnonymousAuthService::SignIn() {
    if (!IsSignedIn() && !TryLoad()) throw NetworkError("The player's account can't be read");
    if (!IsSignedIn() || !co_await Refresh()) co_await MakeAccount();
    if (!_isSaved) co_await Save();
}

Task<bool> FirebaseAnonymousAuthService::Refresh() {
    const std::map<std::string, std::string> body = {{"refreshToken", _account.refreshToken}};
    const HttpAnswer answer =
        co_await _connection->SendAsync({.method = "POST", .url = "/v1/auth/token", .body = ToJson(body)}, {});
    if (answer.status == 401 && RefusalCode(answer) == "unauthenticated") co_return false;
    _idToken = WordIn(answer, "idToken");
    co_return true;
}

Task<> FirebaseAnonymousAuthService::MakeAccount() {
    const HttpAnswer answer =
        co_await _connection->SendAsync({.method = "POST", .url = "/v1/auth/anonymous", .body = "{}"}, {});
    Account account{WordIn(answer, "uid"), WordIn(answer, "refreshToken")};
    _idToken = WordIn(answer, "idToken");
    _account = std::move(account);
    _isSaved = false;
}

// On a full disk the account serves for this run, and every sign-in tries again.
Task<> FirebaseAnonymousAuthService::Save() {
    try {
        co_await Background([file = _file, text = ToJson(_account)] { WriteSecretFile(file, text); });
        _isSaved = true;
    } catch (const IoError& error) {
        LogWarning(error.what());
    }
}

}  // namespace quenrel
