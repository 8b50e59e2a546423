#pragma once

#include "Engine/Services/ShareSheet.h"
#include "Game/Infrastructure/Banners/AppNotification.h"
#include "Game/Services/Outreach/IShareService.h"

namespace quenrel {

class IAppNotificationService;

// A banner tells the player what came of it. Texts that leave the game are raw ones (GetRaw): other programs join and
// order Arabic themselves.
class ShareService : public IShareService {
public:
    ShareService(IShareSheet* sheet, ILocalizationService* localization, IAppNotificationService* banners)
        : _sheet(sheet), _localization(localization), _banners(banners) {}

    void ShareGeneratedImage(const std::string& filePath) override;
    void ShareRoomInvite(const std::string& deepLink, const std::string& roomName, const std::string& password,
                         const std::string& drawingTitleOrId) override;
    void ShareText(const std::string& subject, const std::string& text, const std::string& url,
                   const std::string& filePath) override;

private:
    Task<> Share(ShareRequest request, std::string operation);
    void Tell(AppNotificationType type, const char* key, const char* fallback, const TextArgs& args = {});
    void TellFailure();

    IShareSheet* _sheet;
    ILocalizationService* _localization;
    IAppNotificationService* _banners;
};

}  // namespace quenrel
