/*
 * Makes the tag from a password, reads invite text back into its three fields, and tidies and
 * compares room names.
 */
#include "Game/RealtimeMultiplayer/Networking/Rooms/InviteCode.h"

#include <fmt/format.h>

#include <sstream>

#include "Engine/Base/Hash.h"
#include "Engine/Base/Text.h"
#include "Game/RealtimeMultiplayer/Networking/Client/RegionDirectory.h"

namespace quenrel {

std::string PasswordTag(std::string_view password) { return fmt::format("{:08X}", Fnv1a32(password)); }

bool LooksLikeInvite(std::string_view text) { return text.find('|') != text.npos || text.find("%7C") != text.npos; }

std::optional<InviteCode> TryParseInvite(std::string_view invite) {
    std::string text = UnescapeUrlPart(invite);
    std::erase_if(text, [](char c) { return c == '\n' || c == '\r'; });
    std::istringstream fields(text);
    const auto next = [&fields] {
        std::string field;
        std::getline(fields, field, '|');
        return std::string(Trim(field));
    };
    // Braces evaluate their initializers from left to right, so the three calls of next() take
    // region, room and tag in that order. In "eu|Alpha" the third call finds nothing and leaves
    // the tag empty, which is accepted; whatever follows a third '|' is ignored.
    const InviteCode code{NormalizeRegionCode(next()), next(), next()};
    if (code.region.empty() || code.room.empty()) return std::nullopt;
    return code;
}

bool IsSameRoomName(std::string_view a, std::string_view b) { return ToLowerInvariant(a) == ToLowerInvariant(b); }

std::string NormalizeRoomName(std::string_view value) {
    return ReplaceAll(ReplaceAll(std::string(Trim(value)), "\u00A0", ""), "\u200B", "");
}

}  // namespace quenrel
