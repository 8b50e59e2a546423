#pragma once

#include "Game/DrawingLibrary/Catalogue/DrawingCatalogue.h"

namespace quenrel {

// Where a drawing's file is.
struct DrawingContentRef {
    std::string DrawingId;
    std::string GroupId;
    std::string Address;       // in the content catalogue
    std::string ResourcePath;  // where it is looked for when the catalogue doesn't know it
    std::string AssetPackName;
    DrawingDeliveryMode DeliveryMode = DrawingDeliveryMode::Resources;

    bool RequiresAssetPackDelivery() const {
        return DeliveryMode == DrawingDeliveryMode::PadFastFollow || DeliveryMode == DrawingDeliveryMode::PadOnDemand;
    }
};

}  // namespace quenrel
