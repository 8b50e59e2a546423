#pragma once

#include "Engine/UI/Graphic.h"
#include "Game/Infrastructure/Localization/ILocalizedTextApplier.h"

namespace quenrel {

// With whichever of the two services there is; in English without both.
inline void WriteLocalized(Label* label, ILocalizedTextApplier* applier, const ILocalizationService* localization,
                           const char* key, const char* fallback) {
    if (applier) {
        applier->Set(label, key, fallback);
    } else if (label) {
        label->SetText(localization ? localization->Get(key, fallback) : fallback);
    }
}

}  // namespace quenrel
