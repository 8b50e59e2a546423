// The look of every line type, from Configs/LineTypeSettingsConfig.
#pragma once

#include <memory>

#include "Game/DrawScripts/Brushes/LineRuntimeSettings.h"

namespace quenrel {

class ILineTypeSettingsService {
public:
    virtual ~ILineTypeSettingsService() = default;

    virtual void Load() = 0;  // once; later calls cost nothing
    // A fresh copy each time, the caller's to change. None for a type that isn't configured.
    virtual std::shared_ptr<LineRuntimeSettings> GetBase(LineDrawnType lineType) = 0;
    // The same with this colour, width and effect; a plain ribbon for a type that isn't configured, never none.
    virtual std::shared_ptr<LineRuntimeSettings> CreateRuntime(LineDrawnType lineType, Color color, float width,
                                                               LineAnimationType animationType) = 0;
};

}  // namespace quenrel
