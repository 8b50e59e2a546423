/*
 * Keeps one id in memory: the account's if there is one, else a local one that Preferences hold
 * across launches. PlayerId answers at once with what is known by then. InitializeAsync signs in
 * first and may replace a local id.
 */
#include "Game/Social/Cloud/RealtimePlayerIdentityService.h"

#include "Engine/Base/Random.h"
#include "Engine/Base/Text.h"
#include "Engine/Data/Preferences.h"

namespace quenrel {

namespace {

constexpr const char* kAccountPrefix = "uid:";

}  // namespace

std::string RealtimePlayerIdentityService::PlayerId() {
    if (!IsBlank(_playerId)) return _playerId;
    if (_auth && !IsBlank(_auth->UserId())) return _playerId = kAccountPrefix + _auth->UserId();
    _playerId = Preferences::GetText(LocalFallbackKey);
    if (IsBlank(_playerId)) {
        _playerId = "local:" + NewGuid(false);
        Preferences::SetText(LocalFallbackKey, _playerId);
        Preferences::Save();
    }
    return _playerId;
}

Task<> RealtimePlayerIdentityService::InitializeAsync(CancelToken ct) {
    // An account's id is final, so a later call doesn't sign in again.
    if (_playerId.starts_with(kAccountPrefix)) co_return;
    try {
        const std::string uid = _auth ? co_await _auth->EnsureSignedInAsync(ct) : "";
        if (!IsBlank(uid)) _playerId = kAccountPrefix + uid;
    } catch (...) {
        // Rooms work without an account.
    }
    // If signing in gave nothing, this still leaves the player with an id.
    PlayerId();
}

}  // namespace quenrel
