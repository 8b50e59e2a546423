/*
 * Loads the configured look of the line types once and hands out runtime settings made from it.
 * Load fills an index by type that points into the loaded configuration, and it has to run before
 * GetBase can find anything. GetBase builds a new object on every call and puts unusable stamp
 * values right on the way, while the configuration itself stays untouched. CreateRuntime puts the
 * caller's colour, width and effect on top of that.
 */
#include "Game/DrawScripts/Brushes/LineTypeSettingsService.h"

#include <fmt/format.h>

#include "Engine/Base/Log.h"
#include "Engine/Graphics/Material.h"
#include "Game/Infrastructure/Assets/IAssetProvider.h"

namespace quenrel {

namespace {

constexpr const char* kConfigPath = "Configs/LineTypeSettingsConfig";
constexpr size_t kMaxLayers = 2;

// Whoever wrote the configuration may have left things out: a brush that draws nothing helps nobody.
BrushStampSettings Normalized(BrushStampSettings s, StrokeMeshMode mode) {
    // Zero or less counts as left out and gets the default, while a small positive value is merely
    // raised to the minimum further down: 0 becomes 0.28, but 0.01 becomes 0.05.
    if (s.spacingWidthMul <= 0) s.spacingWidthMul = 0.28f;
    if (s.alphaMax <= 0) s.alphaMax = 1;
    if (mode == StrokeMeshMode::Stamp && s.alphaMin <= 0) s.alphaMin = 0.45f;
    // Must come after both defaults. A stamp with alphaMax 0.3 and no alphaMin first gets 0.45,
    // which this lowers to 0.3, so the minimum doesn't exceed the maximum.
    s.alphaMin = std::min(s.alphaMin, s.alphaMax);
    if (s.randomSeed == 0) s.randomSeed = 12345;
    s.spacingWidthMul = std::max(s.spacingWidthMul, 0.05f);
    s.jitterWidthMul = std::max(s.jitterWidthMul, 0.0f);
    s.sizeJitter = std::max(s.sizeJitter, 0.0f);
    s.rotationJitterDeg = std::max(s.rotationJitterDeg, 0.0f);
    s.alphaMin = Clamp01(s.alphaMin);
    s.alphaMax = Clamp01(s.alphaMax);
    return s;
}

std::vector<BrushStampLayerSettings> Normalized(const std::vector<BrushStampLayerSettings>& configured) {
    // Taking the smaller count keeps the end iterator inside a list with fewer than two layers; an
    // empty list stays empty.
    std::vector<BrushStampLayerSettings> layers(configured.begin(),
                                                configured.begin() + std::min(configured.size(), kMaxLayers));
    for (BrushStampLayerSettings& layer : layers) {
        layer.widthMul = std::max(layer.widthMul, 0.01f);
        // A missing factor means unchanged opacity, not invisible: 0 becomes 1, while 3 is cut to
        // 2.
        layer.alphaMul = layer.alphaMul <= 0 ? 1 : std::min(layer.alphaMul, 2.0f);
        // Layers are treated as stamps whatever the mesh mode of the line type, so a missing
        // alphaMin becomes 0.45 here even for a ribbon.
        layer.stampSettings = Normalized(layer.stampSettings, StrokeMeshMode::Stamp);
    }
    return layers;
}

std::shared_ptr<LineRuntimeSettings> ToRuntime(const LineTypeSettings& configured) {
    return std::make_shared<LineRuntimeSettings>(LineRuntimeSettings{
        .lineType = configured.lineType,
        .lineMaterial = configured.lineMaterial.empty() ? nullptr : Material::Load(configured.lineMaterial),
        .lineColor = configured.lineColor,
        .lineWidth = configured.lineWidth,
        .animationType = configured.animationType,
        .sortingLayerName = configured.sortingLayerName,
        .meshMode = configured.meshMode,
        .stampSettings = Normalized(configured.stampSettings, configured.meshMode),
        .useLayeredStamp = configured.useLayeredStamp,
        .stampLayers = Normalized(configured.stampLayers),
    });
}

}  // namespace

void LineTypeSettingsService::Load() {
    if (_config) return;
    _config = _assetProvider->LoadAsset<LineTypeSettingsConfig>(kConfigPath);
    // After a failure _config stays null, so GetBase keeps refusing and another call of Load tries
    // again.
    if (!_config) {
        return LogError(fmt::format("LineTypeSettingsService: Could not load config from '{}'", kConfigPath));
    }
    for (const LineTypeSettings& item : _config->items) {
        // insert_or_assign returns false when the type was there already; by then the pointer has
        // been replaced with the later entry.
        if (!_byType.insert_or_assign(item.lineType, &item).second) {
            LogWarning(fmt::format("LineTypeSettingsService: Duplicate settings for '{}'. Last value wins.",
                                   ToString(item.lineType)));
        }
    }
}

std::shared_ptr<LineRuntimeSettings> LineTypeSettingsService::GetBase(LineDrawnType lineType) {
    if (!_config) {
        LogError("LineTypeSettingsService: Data not loaded. Call Load() first.");
        return nullptr;
    }
    const auto found = _byType.find(lineType);
    if (found == _byType.end()) {
        LogError(fmt::format("LineTypeSettingsService: Settings for '{}' not found.", ToString(lineType)));
        return nullptr;
    }
    return ToRuntime(*found->second);
}

std::shared_ptr<LineRuntimeSettings> LineTypeSettingsService::CreateRuntime(LineDrawnType lineType, Color color,
                                                                            float width,
                                                                            LineAnimationType animationType) {
    std::shared_ptr<LineRuntimeSettings> settings = GetBase(lineType);
    // Also reached when Load hasn't succeeded. The substitute has no material and no sorting layer
    // name, and its mesh mode is the default Ribbon.
    if (!settings) {
        settings = std::make_shared<LineRuntimeSettings>();
        settings->lineType = lineType;
        settings->stampSettings = BrushStampSettings::SafeDefault;
    }
    settings->lineColor = color;
    settings->lineWidth = width;
    settings->animationType = animationType;
    return settings;
}

}  // namespace quenrel
