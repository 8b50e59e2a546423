/*
 * Implements the line type settings on top of a configuration asset, with an index by type for
 * quick lookup.
 */
#pragma once

#include <map>

#include "Game/DrawScripts/Brushes/ILineTypeSettingsService.h"
#include "Game/DrawScripts/Brushes/LineTypeSettings.h"

namespace quenrel {

class IAssetProvider;

class LineTypeSettingsService : public ILineTypeSettingsService {
public:
    explicit LineTypeSettingsService(IAssetProvider* assetProvider) : _assetProvider(assetProvider) {}

    void Load() override;
    std::shared_ptr<LineRuntimeSettings> GetBase(LineDrawnType lineType) override;
    std::shared_ptr<LineRuntimeSettings> CreateRuntime(LineDrawnType lineType, Color color, float width,
                                                       LineAnimationType animationType) override;

private:
    // Not owned; it has to be alive whenever Load runs.
    IAssetProvider* _assetProvider;
    std::shared_ptr<const LineTypeSettingsConfig> _config;
    // Points into _config->items, so the entries are valid only while _config holds that same
    // object.
    std::map<LineDrawnType, const LineTypeSettings*> _byType;
};

}  // namespace quenrel
