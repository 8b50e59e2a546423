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
    std::string Password;
    std::string DrawingId;
};

// Links that lead into the game.
class IDeepLinkService {
public:
    virtual ~IDeepLinkService() = default;
    Event<const DeepLinkResult&> Received;
    virtual std::optional<DeepLinkResult> Consume() = 0;  // the oldest that still waits
};

}  // namespace quenrel
