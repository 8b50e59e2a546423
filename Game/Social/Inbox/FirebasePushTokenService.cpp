#include "Game/Social/Inbox/FirebasePushTokenService.h"

#include <climits>

#include "Engine/Base/Text.h"
#include "Engine/Base/Time.h"
#include "Engine/Data/Preferences.h"
#include "Engine/Platform/System.h"

namespace quenrel {

namespace {

constexpr const char* kLastTokenKey = "push_fcm_last_token_v1";
constexpr const char* kLastRegisterUnixKey = "push_fcm_last_register_unix_v1";
constexpr int64_t kRegisterRefreshIntervalSeconds = 7 * 24 * 3600;

bool IsUpToDate(const std::string& token, int64_t now) {
    const int registered = Preferences::GetInt(kLastRegisterUnixKey);
    return registered > 0 && Trim(Preferences::GetText(kLastTokenKey)) == token &&
           now - registered < kRegisterRefreshIntervalSeconds;
}

}  // namespace

Task<> FirebasePushTokenService::InitializeAsync(bool requestPermission, CancelToken ct) {
    if (_isInitialized) co_return co_await RegisterCurrentTokenAsync(false, ct);
    if (std::exchange(_initializing, true)) co_return;
    try {
        co_await _auth->EnsureSignedInAsync(ct);
        _messaging->TokenReceived.Subscribe(this, &FirebasePushTokenService::OnTokenReceived);
        _messaging->MessageReceived.Subscribe(this, &FirebasePushTokenService::OnMessageReceived);
        if (requestPermission) co_await _messaging->RequestPermissionAsync();
        ct.ThrowIfCancelled();
        _isInitialized = true;
        co_await RegisterCurrentTokenAsync(false, ct);
    } catch (...) {
    }
    _initializing = false;
}

Task<> FirebasePushTokenService::RegisterCurrentTokenAsync(bool force, CancelToken ct) {
    ct.ThrowIfCancelled();
    std::string token;
    try {
        token = co_await _messaging->GetTokenAsync();
    } catch (...) {
    }
    co_await RegisterTokenAsync(token, force, ct);
}

Task<> FirebasePushTokenService::RegisterTokenAsync(std::string token, bool force, CancelToken ct) {
    token = std::string(Trim(token));
    if (token.empty()) co_return;
    const int64_t now = WallClock::UnixSeconds();
    if (force || !IsUpToDate(token, now)) {
        const std::string uid = co_await _auth->EnsureSignedInAsync(ct);
        if (IsBlank(uid)) co_return;
        co_await _callable->CallAsync("friends_registerPushToken",
                                      {{"uid", uid},
                                       {"token", token},
                                       {"platform", "android"},
                                       {"appVersion", SystemInfo::AppVersion()},
                                       {"locale", SystemInfo::DeviceLanguage()}},
                                      ct);
        Preferences::SetText(kLastTokenKey, token);
        Preferences::SetInt(kLastRegisterUnixKey, static_cast<int>(std::clamp<int64_t>(now, 0, INT_MAX)));
        Preferences::Save();
    }
    _currentToken = token;
}

Task<> FirebasePushTokenService::UnregisterCurrentTokenAsync(CancelToken ct) {
    const std::string token(Trim(_currentToken.empty() ? Preferences::GetText(kLastTokenKey) : _currentToken));
    if (token.empty()) co_return;
    const std::string uid = co_await _auth->EnsureSignedInAsync(ct);
    if (IsBlank(uid)) co_return;
    try {
        co_await _callable->CallAsync("friends_unregisterPushToken", {{"uid", uid}, {"token", token}}, ct);
    } catch (...) {
    }
    Preferences::Delete(kLastTokenKey);
    Preferences::Delete(kLastRegisterUnixKey);
    Preferences::Save();
}

void FirebasePushTokenService::OnTokenReceived(const std::string& token) {
    const Task<> registering = RegisterTokenAsync(token, false, {});
    registering.Then([registering] { registering.Fault(); });  // the next start tries again
}

void FirebasePushTokenService::OnMessageReceived(const PushData& data) {
    if (data.contains("type") && data.at("type") == "game_invite") _gameInviteInboxController->BoostPolling();
}

}  // namespace quenrel
