// What leads a friend to a room: "region|room|tag".
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace quenrel {

struct InviteCode {
    std::string region;
    std::string room;
    std::string tag;  // nobody compares it, but it gives a short password away: it stays out of the log

    std::string ToText() const { return region + "|" + room + "|" + tag; }
};

std::string PasswordTag(std::string_view password);
// Whether what a player has typed is meant as a code, and not as the name of a room.
bool LooksLikeInvite(std::string_view text);
// Also as it comes out of a link or a chat: escaped, or broken into lines. None without a region and a room.
std::optional<InviteCode> TryParseInvite(std::string_view invite);
// Without the blanks, seen and unseen, that typing and pasting add.
std::string NormalizeRoomName(std::string_view value);
// As the server sees it: "alpha" leads to "Alpha".
bool IsSameRoomName(std::string_view a, std::string_view b);

}  // namespace quenrel
