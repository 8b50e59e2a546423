#pragma once

#include "Engine/Data/Files.h"

namespace quenrel {

// The player's folder and the cache; both empty until Initialize.
class IPathProvider {
public:
    virtual ~IPathProvider() = default;
    virtual void Initialize() = 0;
    virtual const Path& PersistentDataPath() const = 0;
    virtual const Path& TemporaryCachePath() const = 0;
};

}  // namespace quenrel
