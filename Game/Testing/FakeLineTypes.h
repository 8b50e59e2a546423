// For tests: line types without a configuration. Each is plain ink, or stamps of it.
#pragma once

#include "Engine/Graphics/Material.h"
#include "Game/DrawScripts/Brushes/ILineTypeSettingsService.h"

namespace quenrel {

class FakeLineTypes : public ILineTypeSettingsService {
public:
    // When false, settings are still made, but with a null material.
    bool hasMaterial = true;
    // Read at each CreateRuntime, so it has to be filled before. Once it isn't empty, all settings
    // made use layered stamps, those with a ribbon mesh too.
    std::vector<BrushStampLayerSettings> layers;

    void Load() override {}
    // Null for every type: code under test that asks for the base has to manage without one.
    std::shared_ptr<LineRuntimeSettings> GetBase(LineDrawnType) override { return nullptr; }
    std::shared_ptr<LineRuntimeSettings> CreateRuntime(LineDrawnType type, Color color, float width,
                                                       LineAnimationType animation) override {
        auto settings = std::make_shared<LineRuntimeSettings>();
        settings->lineType = type;
        settings->lineMaterial = hasMaterial ? Material::Make(Shader::Ink) : nullptr;
        settings->lineColor = color;
        settings->lineWidth = width;
        settings->animationType = animation;
        // The brush type alone decides the mesh, whatever `layers` holds.
        settings->meshMode = LineDrawnTypeUtility::IsStamp(type) ? StrokeMeshMode::Stamp : StrokeMeshMode::Ribbon;
        settings->useLayeredStamp = !layers.empty();
        settings->stampLayers = layers;
        return settings;
    }
};

}  // namespace quenrel
