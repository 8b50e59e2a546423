/*
 * Builds room and friend links on one shared join address and escapes the values that go into the
 * query. Friend codes are first brought to one form, so that different spellings give the same
 * link.
 */
#include "Game/Services/Outreach/InviteLinks.h"

#include "Engine/Base/Text.h"
#include "Game/Services/Device/Settings.h"
#include "Game/Social/Cloud/IGameServer.h"

namespace quenrel {

std::string InviteLinks::JoinUrl() const {
    // The host is used as it stands and "/join" is added, so it should not end in a slash.
    const std::string host = _settings->webHost.empty() ? _server->PublicAddress() : _settings->webHost;
    return host.empty() ? "quenrel://join" : host + "/join";
}

std::string InviteLinks::Room(const std::string& inviteCode, const std::string& password,
                              const std::string& drawingId) const {
    return JoinUrl() + "?invite=" + EscapeUrlPart(inviteCode) + "&pwd=" + EscapeUrlPart(password) +
           "&did=" + EscapeUrlPart(drawingId);
}

std::string FriendInviteLinkBuilder::Build(const std::string& friendCode) const {
    return BaseUrl() + EscapeUrlPart(NormalForm(friendCode));
}

std::string FriendInviteLinkBuilder::NormalForm(const std::string& friendCode) {
    std::string code = ToUpperInvariant(Trim(friendCode));
    // A code that has its prefix already is left alone, so a second pass changes nothing.
    if (code.empty() || code.starts_with("JQ-")) return code;
    if (code.starts_with("JQ")) code.erase(0, 2);
    return "JQ-" + code.erase(0, code.find_first_not_of('-'));
}

}  // namespace quenrel
