// Two components to leave in a scene while looking for a fault.
#pragma once

#include "Engine/Base/Fields.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/Files.h"
#include "Engine/Scene/Node.h"
#include "Game/Services/Device/DevicePerformanceManager.h"

namespace quenrel {

// Tells where the debug image of drawn lines belongs. It writes none itself.
class FilePathLogger : public Component {
public:
    void OnStarted() override {
        LogInfo("Image saved to: " + (Files::CacheFolder() / "drawnLineRenderers.png").string());
    }
};

// Only keeps a level: it takes its node away at once, so that a forgotten one changes nothing.
class PerformanceProfileDebugManager : public Component {
public:
    explicit PerformanceProfileDebugManager(PerformanceLevel level = PerformanceLevel::High)
        : _lastAppliedLevel(level) {}
    FIELDS(_dontDestroyOnPlay, _lastAppliedLevel)

    PerformanceLevel LastAppliedLevel() const { return _lastAppliedLevel; }
    void OnCreated() override { GetNode().Destroy(); }

private:
    bool _dontDestroyOnPlay = true;
    PerformanceLevel _lastAppliedLevel;
};

}  // namespace quenrel
