#include "Game/Social/Cloud/FirebaseAnonymousAuthService.h"

#include "Engine/Async/Workers.h"
#include "Engine/Data/Json.h"
#include "Engine/Data/Preferences.h"
#include "Game/Social/Cloud/FirebaseValue.h"

namespace quenrel {

namespace {

constexpr size_t kMostKept = 16;  // a server may forget all players every night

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
    : _connection(connection), _file(AccountsFile(folder, address->Public())) {
    TryLoad();
}

// False while there is a file that can't be read: a new account in its place would lose the old one's friends.
bool FirebaseAnonymousAuthService::TryLoad() {
    try {
        _accounts = ReadAccounts(_file);
        return true;
    } catch (const IoError& error) {
        LogWarning(error.what());
        return false;
    }
}

Task<std::string> FirebaseAnonymousAuthService::EnsureSignedInAsync(CancelToken ct) {
    ct.ThrowIfCancelled();
    if (!_signingIn || _signingIn.IsDone()) {
        _signingIn = SignIn();
        _signingIn.Then([task = _signingIn] { task.Fault(); });  // no news for the log when all have given up
    }
    co_await OrCancelled(_signingIn, ct);
    ct.ThrowIfCancelled();
    co_return _accounts.uid;
}

Task<> FirebaseAnonymousAuthService::SignIn() {
    if (!IsSignedIn() && !TryLoad()) throw NetworkError("The player's account can't be read");
    if (!co_await FindAccount()) co_await MakeAccount();
    if (!_isSaved) co_await Save();
}

// Those of before come first: the server may have had other data for a while.
Task<bool> FirebaseAnonymousAuthService::FindAccount() {
    for (const Account& account : _accounts.all) {
        if (!co_await Refresh(account)) continue;
        if (account.uid != _accounts.uid) _isSaved = false;
        _accounts.Use(account);
        co_return true;
    }
    co_return false;
}

Task<bool> FirebaseAnonymousAuthService::Refresh(const Account& account) {
    const std::map<std::string, std::string> body = {{"refreshToken", account.refreshToken}};
    const HttpAnswer answer =
        co_await _connection->SendAsync({.method = "POST", .url = "/v1/auth/token", .body = ToJson(body)}, {});
    if (answer.status == 401 && RefusalCode(answer) == "unauthenticated") co_return false;
    _idToken = WordIn(answer, "idToken");
    co_return true;
}

Task<> FirebaseAnonymousAuthService::MakeAccount() {
    const HttpAnswer answer =
        co_await _connection->SendAsync({.method = "POST", .url = "/v1/auth/anonymous", .body = "{}"}, {});
    const Account account{WordIn(answer, "uid"), WordIn(answer, "refreshToken")};
    _idToken = WordIn(answer, "idToken");
    _accounts.Use(account);
    _accounts.all.push_back(account);
    if (_accounts.all.size() > kMostKept) _accounts.all.erase(_accounts.all.end() - 2);  // the first may have friends
    _isSaved = false;
}

// On a full disk the account serves for this run, and every sign-in tries again.
Task<> FirebaseAnonymousAuthService::Save() {
    if (Preferences::AreAway()) co_return;  // and so may be the account with the friends
    try {
        co_await Background([file = _file, accounts = _accounts] { WriteAccounts(file, accounts); });
        _isSaved = true;
    } catch (const IoError& error) {
        LogWarning(error.what());
    }
}

}  // namespace quenrel
