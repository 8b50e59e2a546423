#pragma once

#include <optional>
#include <string_view>

#include "Game/DrawingLibrary/Catalogue/IRegionService.h"

namespace quenrel {

// The player's country, as far as the device's settings tell.
class RegionService : public IRegionService {
public:
    std::string RegionCode() const override;
    void SetOverride(const std::string& regionCode) override;

    // "SA" of "ar-SA"; none for a name without a region.
    static std::optional<std::string> TryExtractRegionFromCultureName(std::string_view name);

private:
    std::string _override;
    mutable std::string _cached;
};

}  // namespace quenrel
