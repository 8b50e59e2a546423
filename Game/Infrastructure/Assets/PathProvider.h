/*
 * Asks Files for both folders in Initialize and keeps the answers, so the getters hand out
 * references that stay valid as long as the provider lives.
 */
#pragma once

#include "Game/Infrastructure/Assets/IPathProvider.h"

namespace quenrel {

class PathProvider : public IPathProvider {
public:
    void Initialize() override {
        _persistentDataPath = Files::DataFolder();
        _temporaryCachePath = Files::CacheFolder();
    }
    const Path& PersistentDataPath() const override { return _persistentDataPath; }
    const Path& TemporaryCachePath() const override { return _temporaryCachePath; }

private:
    Path _persistentDataPath;
    Path _temporaryCachePath;
};

}  // namespace quenrel
