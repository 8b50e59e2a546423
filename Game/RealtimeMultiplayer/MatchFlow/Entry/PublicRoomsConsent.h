// Only adults may open a room to strangers, and only after they have been told once what that means.
#pragma once

#include <functional>

#include "Engine/Async/Task.h"

namespace quenrel {

class IDialogService;
class ILocalizationService;
class IProfileService;

class PublicRoomsConsent {
public:
    static constexpr int PublicConsentVersion = 1;  // raise it, and everybody is asked again

    PublicRoomsConsent(IProfileService* profile, ILocalizationService* localization, IDialogService* dialogs)
        : _profile(profile), _localization(localization), _dialogs(dialogs) {}

    bool CanCreatePublicRooms() const;
    // Always answers: no, too, when the dialog has to make way for another.
    Task<> AskAsync(std::function<void(bool)> answer);

private:
    bool IsGiven() const;
    Task<> ShowDialogAsync();

    IProfileService* _profile;
    ILocalizationService* _localization;
    IDialogService* _dialogs;
};

}  // namespace quenrel
