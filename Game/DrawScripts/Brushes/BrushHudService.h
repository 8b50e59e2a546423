/*
 * Declares the catalogue of brushes and the service that looks things up in it. The service holds
 * the catalogue, and its list and map only point into the catalogue's items.
 */
#pragma once

#include <map>

#include "Game/DrawScripts/Brushes/IBrushHudService.h"

namespace quenrel {

class IAssetProvider;

class BrushHudCatalogSO {
public:
    const std::vector<BrushHudOptionSO>& Items() const { return _items; }

    std::vector<BrushHudOptionSO> _items;
    FIELDS(_items)
};

class BrushHudService : public IBrushHudService {
public:
    explicit BrushHudService(IAssetProvider* assetProvider);

    // Calling it early only moves the work forward: the lookups call it themselves.
    void Load() override;
    const std::vector<const BrushHudOptionSO*>& GetStepDrawingOptions() override;
    const BrushHudOptionSO* Find(LineDrawnType lineType) override;
    std::shared_ptr<Sprite> LoadPreview(const BrushHudOptionSO* option) override;
    std::shared_ptr<Sprite> LoadPreview(LineDrawnType lineType) override { return LoadPreview(Find(lineType)); }
    // Sprites still held elsewhere live on through their shared pointers.
    void ClearPreviewCache() override { _previewCache.clear(); }

    // However whoever wrote the catalogue names the picture: "Assets/Resources/Brushes\Soft.png" is "Brushes/Soft".
    static std::string NormalizePreviewPath(std::string_view path);

private:
    IAssetProvider* _assetProvider;
    bool _loaded = false;
    // Must stay alive and unchanged while the two containers below hold pointers to its items.
    std::shared_ptr<const BrushHudCatalogSO> _catalog;
    std::vector<const BrushHudOptionSO*> _stepDrawingOptions;
    // If several options share a type, the first in the catalogue is kept.
    std::map<LineDrawnType, const BrushHudOptionSO*> _byLineType;
    std::map<std::string, std::shared_ptr<Sprite>> _previewCache;
};

}  // namespace quenrel
