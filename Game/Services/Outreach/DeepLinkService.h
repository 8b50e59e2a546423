#pragma once

#include <deque>

#include "Game/Services/Outreach/IDeepLinkService.h"

namespace quenrel {

class IAppNotificationService;

// Knows a link by its query alone, whatever its scheme and host. The query may hold a password and is never logged.
class DeepLinkService : public IDeepLinkService {
public:
    explicit DeepLinkService(IAppNotificationService* banners);  // takes the link that the game was started with
    ~DeepLinkService() override;

    std::optional<DeepLinkResult> Consume() override;
    void Refuse() override;

private:
    void OnDeepLinkActivated(const std::string& url);
    static std::optional<DeepLinkResult> Parse(const std::string& url);

    IAppNotificationService* _banners;
    std::deque<std::string> _pendingUrls;
    std::string _lastUrl;
    double _lastTaken = 0;
};

}  // namespace quenrel
