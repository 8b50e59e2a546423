#pragma once

#include <deque>

#include "Game/Services/Outreach/IDeepLinkService.h"

namespace quenrel {

// Knows a link by its query alone, whatever its scheme and host. The query may hold a password and is never logged.
class DeepLinkService : public IDeepLinkService {
public:
    DeepLinkService();  // takes the link that the game was started with
    ~DeepLinkService() override;

    std::optional<DeepLinkResult> Consume() override;

private:
    void OnDeepLinkActivated(const std::string& url);
    static std::optional<DeepLinkResult> Parse(const std::string& url);

    std::deque<std::string> _pendingUrls;
    std::string _lastUrl;
};

}  // namespace quenrel
