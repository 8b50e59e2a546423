#pragma once

#include <string>

#include "Engine/Base/Event.h"

namespace quenrel {

class IRegionService {
public:
    virtual ~IRegionService() = default;
    Event<const std::string&> OnRegionChanged;
    virtual std::string RegionCode() const = 0;  // two letters, such as "DE"
    virtual void SetOverride(const std::string& regionCode) = 0;
};

}  // namespace quenrel
