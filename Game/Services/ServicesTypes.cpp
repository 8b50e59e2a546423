/*
 * Registers advert and device components under fixed names; templates refer to these strings, so a
 * changed name must be changed there as well.
 */
#include "Game/Services/ServicesTypes.h"

#include "Engine/Scene/ComponentTypes.h"
#include "Game/Services/Adverts/AdsConsentEntryDialog.h"
#include "Game/Services/Adverts/AdvertCard.h"
#include "Game/Services/Device/KeepScreenOn.h"

namespace quenrel {

void AddServicesTypes() {
    ComponentTypes::Add<AdsConsentEntryDialog>("AdsConsentEntryDialog");
    ComponentTypes::Add<AdvertCard>("AdvertCard");
    ComponentTypes::Add<KeepScreenOn>("KeepScreenOn");
}

}  // namespace quenrel
