/*
 * Reads the brush catalogue once and answers from it which brushes to list, which one belongs to a
 * line type and what its preview looks like. Each lookup calls Load first, so callers need no
 * fixed order. Previews are kept under their normalized path.
 */
#include "Game/DrawScripts/Brushes/BrushHudService.h"

#include <stdexcept>

#include "Engine/Base/Log.h"
#include "Engine/Base/Text.h"
#include "Game/Infrastructure/Assets/IAssetProvider.h"

namespace quenrel {

BrushHudService::BrushHudService(IAssetProvider* assetProvider) : _assetProvider(assetProvider) {
    if (!assetProvider) throw std::invalid_argument("assetProvider");
}

void BrushHudService::Load() {
    // Marked as loaded before the attempt, so a missing catalogue is reported once and not tried
    // again; lookups then find nothing.
    if (std::exchange(_loaded, true)) return;
    _catalog = _assetProvider->LoadAsset<BrushHudCatalogSO>("Configs/BrushHudCatalog");
    if (!_catalog) return LogError("[BrushHudService] Catalog not found at Resources/Configs/BrushHudCatalog");
    for (const BrushHudOptionSO& option : _catalog->Items()) {
        _byLineType.emplace(option.LineType(), &option);  // the first one of a type stays
        if (option.IsVisibleInStepDrawing()) _stepDrawingOptions.push_back(&option);
    }
}

const std::vector<const BrushHudOptionSO*>& BrushHudService::GetStepDrawingOptions() {
    Load();
    return _stepDrawingOptions;
}

const BrushHudOptionSO* BrushHudService::Find(LineDrawnType lineType) {
    Load();
    auto found = _byLineType.find(lineType);
    // A type the catalogue does not list gets a second chance under its classic alias.
    if (found == _byLineType.end()) found = _byLineType.find(LineDrawnTypeUtility::ToClassicHudAlias(lineType));
    return found == _byLineType.end() ? nullptr : found->second;
}

std::shared_ptr<Sprite> BrushHudService::LoadPreview(const BrushHudOptionSO* option) {
    Load();
    const std::string path = option ? NormalizePreviewPath(option->StrokePreviewResourcePath()) : "";
    if (path.empty()) return nullptr;
    if (const auto cached = _previewCache.find(path); cached != _previewCache.end()) return cached->second;
    std::shared_ptr<Sprite> preview = _assetProvider->LoadAsset<Sprite>(path);
    // Only sprites that were found are kept. A missing one is looked for, and warned about, at
    // each call.
    if (preview) {
        _previewCache[path] = preview;
    } else {
        LogWarning("[BrushHudService] Preview sprite not found at Resources/" + path);
    }
    return preview;
}

std::string BrushHudService::NormalizePreviewPath(std::string_view original) {
    std::string path = ReplaceAll(std::string(Trim(original)), "\\", "/");
    const std::string lower = ToLowerInvariant(path);
    constexpr std::string_view kFolder = "/resources/";
    if (StartsWith(lower, kFolder.substr(1))) {
        // At the very start the folder has no leading slash, so one character less is cut. The
        // search uses the lower-case copy, but the cut is made in path, which keeps its case.
        path.erase(0, kFolder.size() - 1);
    } else if (const size_t at = lower.find(kFolder); at != std::string::npos) {
        path.erase(0, at + kFolder.size());
    }
    const size_t dot = path.rfind('.'), slash = path.rfind('/');
    // Only a dot after the last slash begins an extension: "Brushes.v2/Soft" stays whole.
    if (dot != std::string::npos && (slash == std::string::npos || dot > slash)) path.erase(dot);
    const size_t first = path.find_first_not_of('/'), last = path.find_last_not_of('/');
    // A path of nothing but slashes comes out empty, which LoadPreview takes as no picture.
    return first == std::string::npos ? "" : path.substr(first, last - first + 1);
}

}  // namespace quenrel
