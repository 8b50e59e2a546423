#include "Game/Social/Friends/FirebaseFriendCodeService.h"

#include "Engine/Base/PlainLine.h"
#include "Engine/Base/Text.h"
#include "Engine/Data/Preferences.h"
#include "Game/Social/Cloud/FirebaseValue.h"

namespace quenrel {

namespace {

using enum FriendCodeResolveError;

constexpr const char* kCachedFriendCodeUidKey = "friends_cached_code_uid_v1";
constexpr const char* kCachedFriendCodeValueKey = "friends_cached_code_value_v1";

std::string NormalizeFriendCode(std::string_view code) { return ToUpperInvariant(Trim(code)); }

FriendCodeResolveError MapError(const FirebaseCallableException& refusal) {
    if (refusal.Is("NotFound")) return NotFound;
    if (refusal.Is("InvalidArgument")) return EmptyOrInvalidFormat;
    return refusal.Is("ResourceExhausted") || refusal.Is("RateLimited") ? RateLimited : NetworkError;
}

}  // namespace

Task<std::string> FirebaseFriendCodeService::GetMyCodeAsync(CancelToken ct) {
    if (!_myCode.empty() && _myCodeUid == _auth->UserId()) co_return _myCode;
    const std::string uid = co_await _auth->EnsureSignedInAsync(ct);
    if (IsBlank(uid)) throw std::runtime_error("EnsureSignedInAsync returned null or empty uid.");

    if (Preferences::GetText(kCachedFriendCodeUidKey) == uid) {
        _myCode = NormalizeFriendCode(Preferences::GetText(kCachedFriendCodeValueKey));
        _myCodeUid = uid;
        if (!_myCode.empty()) co_return _myCode;
    }
    const nlohmann::json answer = co_await _callable->CallAsync("friends_getMyCode", {{"uid", uid}}, ct);
    const std::string code = NormalizeFriendCode(FirebaseValue::AsString(answer, "code"));
    if (code.empty()) throw std::runtime_error("friends_getMyCode returned empty code.");
    _myCode = code;
    _myCodeUid = uid;
    Preferences::SetText(kCachedFriendCodeUidKey, Trim(uid));
    Preferences::SetText(kCachedFriendCodeValueKey, code);
    Preferences::Save();
    co_return code;
}

Task<FriendCodeResolveResult> FirebaseFriendCodeService::ResolveAsync(std::string code, CancelToken ct) {
    if (IsBlank(code) || Utf16Length(code) < 4) co_return FriendCodeResolveResult::Fail(EmptyOrInvalidFormat);
    const std::string uid = co_await _auth->EnsureSignedInAsync(ct);
    try {
        const nlohmann::json answer =
            co_await _callable->CallAsync("friends_resolveCode", {{"uid", uid}, {"code", Trim(code)}}, ct);
        const auto text = [&answer](const char* key) {
            return std::string(Trim(FirebaseValue::AsString(answer, key)));
        };
        if (text("targetUid").empty()) co_return FriendCodeResolveResult::Fail(NotFound);
        co_return FriendCodeResolveResult::Success(text("targetUid"), PlainLine(text("displayName")));
    } catch (const FirebaseCallableException& refusal) {
        co_return FriendCodeResolveResult::Fail(MapError(refusal));
    } catch (...) {
        co_return FriendCodeResolveResult::Fail(Unknown);
    }
}

}  // namespace quenrel
