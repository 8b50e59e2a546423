/*
 * Takes links from the system, keeps those it can read and hands them on as friend or multiplayer
 * invites. Each link is parsed on arrival, queued as text and announced, and Consume later takes
 * the oldest and parses it again. The link that started the game goes the same way, from the
 * constructor. Links with no usable code are logged without their query and shown as an error
 * banner.
 */
#include "Game/Services/Outreach/DeepLinkService.h"

#include <algorithm>
#include <cctype>
#include <map>

#include "Engine/Base/Text.h"
#include "Engine/Base/Time.h"
#include "Engine/Network/Network.h"
#include "Engine/Platform/System.h"
#include "Game/Infrastructure/Banners/IAppNotificationService.h"
#include "Game/Infrastructure/Localization/LocKeys.h"
#include "Game/Services/Outreach/InviteLinks.h"

namespace quenrel {

namespace {

constexpr double kSecondsBetweenRepeats = 2;

using Query = std::map<std::string, std::string>;  // keys in lower case

bool IsControl(unsigned char c) { return c < ' ' || c == 127; }

// For the log, in which a stranger's link must not begin a line of its own.
std::string WithoutQuery(const std::string& url) {
    std::string shown = url.substr(0, url.find('?'));
    std::erase_if(shown, IsControl);
    return shown;
}

// Wants a scheme that begins with a letter and ends at a colon: "app:x" passes, "1a:x" and "app/x"
// do not. The test for the end comes first, so url[0] is not read from an empty text.
bool IsAbsolute(std::string_view url) {
    const auto endOfScheme = std::ranges::find_if_not(
        url, [](unsigned char c) { return std::isalnum(c) || c == '+' || c == '-' || c == '.'; });
    return endOfScheme != url.end() && *endOfScheme == ':' && std::isalpha(static_cast<unsigned char>(url[0]));
}

// What is no text is left out: it would go on to labels and to the server.
Query ParseQuery(std::string_view url) {
    url = url.substr(0, url.find('#'));
    Query query;
    // Skips repeated question marks. Without any, the search starts at npos and finds nothing, so
    // the loop does not run.
    for (size_t at = url.find_first_not_of('?', url.find('?')); at < url.size();) {
        // For the last piece find gives npos, and substr cuts the huge length down to what is
        // left.
        const std::string_view piece = url.substr(at, url.find('&', at) - at);
        at += piece.size() + 1;
        const size_t equals = piece.find('=');
        // Unescaped only after splitting, so an escaped "&" or "=" stays inside its value.
        const std::string key = UnescapeUrlPart(piece.substr(0, equals));
        const std::string value = equals == piece.npos ? "" : UnescapeUrlPart(piece.substr(equals + 1));
        if (!IsValidUtf8(key) || !IsValidUtf8(value) || std::ranges::any_of(Trim(value), IsControl)) continue;
        // The last of several equal keys wins, and keys that differ only in case are equal.
        query[ToLowerInvariant(key)] = Trim(value);
    }
    return query;
}

// The order of the list decides, not that of the link. Empty values are passed over: with
// "code=&friend=AB" the result is AB.
std::string GetFirstNonEmpty(const Query& query, std::initializer_list<const char*> keys) {
    for (const char* key : keys) {
        const auto found = query.find(ToLowerInvariant(key));
        if (found != query.end() && !found->second.empty()) return found->second;
    }
    return {};
}

std::string NormalizeFriendCode(const std::string& code) {
    return FriendInviteLinkBuilder::NormalForm(ReplaceAll(code, " ", ""));
}

}  // namespace

DeepLinkService::DeepLinkService(IAppNotificationService* banners) : _banners(banners) {
    Links::Opened().Subscribe(this, &DeepLinkService::OnDeepLinkActivated);
    // Nobody can be subscribed to Received yet, so this link reaches the game through Consume.
    OnDeepLinkActivated(Links::LaunchUrl());
}

// The event holds this object and would otherwise call it after its end.
DeepLinkService::~DeepLinkService() { Links::Opened().UnsubscribeAll(this); }

std::optional<DeepLinkResult> DeepLinkService::Consume() {
    if (_pendingUrls.empty()) return {};
    const std::string url = std::move(_pendingUrls.front());
    _pendingUrls.pop_front();
    // Only links that Parse accepted are queued, so an empty result means that none waits.
    return Parse(url);
}

void DeepLinkService::OnDeepLinkActivated(const std::string& url) {
    // A repeat does not renew the time: the same link at 0, 1.5 and 2.5 s is taken at 0 and again
    // at 2.5.
    const bool isRepeat = url == _lastUrl && Time::RealNow() - _lastTaken < kSecondsBetweenRepeats;
    if (IsBlank(url) || isRepeat) return;
    // Remembered before parsing, so an unreadable link sent twice in a row raises one banner.
    _lastUrl = url;
    _lastTaken = Time::RealNow();
    LogInfo("[DeepLinkService] Received: " + WithoutQuery(url));
    const std::optional<DeepLinkResult> link = Parse(url);
    if (!link) {
        LogWarning("[DeepLinkService] Unsupported deep link: " + WithoutQuery(url));
        return Refuse();
    }
    // Queued before it is announced, so a handler may call Consume at once.
    _pendingUrls.push_back(url);
    Received.Raise(*link);
}

void DeepLinkService::Refuse() {
    _banners->Enqueue({.DedupKey = "link_unreadable",
                       .Type = AppNotificationType::Error,
                       .Priority = AppNotificationPriority::High,
                       .TitleKey = LocKeys::Dialogs::GameInvite::Error,
                       .TitleFallback = "Invite error"});
}

std::optional<DeepLinkResult> DeepLinkService::Parse(const std::string& url) {
    if (!IsAbsolute(Trim(url))) {
        LogWarning("[DeepLinkService] Failed to parse url: " + WithoutQuery(url));
        return {};
    }
    const Query query = ParseQuery(url);
    const std::string code =
        NormalizeFriendCode(GetFirstNonEmpty(query, {"friendCode", "code", "friend_code", "friend"}));
    // A friend's code wins over an invite: "room=R1&code=AB" is a friend link.
    if (!code.empty()) return DeepLinkResult::Friend(code);
    const std::string invite = GetFirstNonEmpty(query, {"invite", "inviteCode", "room", "roomCode"});
    if (invite.empty()) return {};
    return DeepLinkResult::Multiplayer(invite, GetFirstNonEmpty(query, {"pwd", "password"}),
                                       GetFirstNonEmpty(query, {"did", "drawingId"}));
}

}  // namespace quenrel
