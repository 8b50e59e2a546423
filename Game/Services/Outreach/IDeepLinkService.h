#pragma once

#include <optional>
#include <string>

#include "Engine/Base/Event.h"

namespace quenrel {

struct DeepLinkResult {
    enum class Type { Friend, Multiplayer };

    Type LinkType = Type::Friend;
    std::string Code;  // a friend's
    std::string Invite;
    std::string Password;  // this and the drawing may be empty
    std::string DrawingId;

    static DeepLinkResult Friend(std::string code) { return {.LinkType = Type::Friend, .Code = std::move(code)}; }
    static DeepLinkResult Multiplayer(std::string invite, std::string pwd, std::string did) {
        return {Type::Multiplayer, "", std::move(invite), std::move(pwd), std::move(did)};
    }
    bool operator==(const DeepLinkResult&) const = default;
};

// Links that lead into the game. One that comes twice within two seconds is one.
class IDeepLinkService {
public:
    virtual ~IDeepLinkService() = default;
    Event<const DeepLinkResult&> Received;
    virtual std::optional<DeepLinkResult> Consume() = 0;  // the oldest that still waits
    virtual void Refuse() = 0;                            // says that nobody can read the last one's code
};

}  // namespace quenrel
