#pragma once

#include <functional>
#include <map>
#include <memory>

#include "Engine/Base/Ref.h"
#include "Game/DrawingLibrary/Menu/IMainMenuPreviewGridAdapter.h"

namespace quenrel {

class IAssetProvider;
class ILocalizationService;
class IUIFactory;
class Sprite;

// Pictures are loaded while the tile is already there. By then it may show something else: each bind has a number, and
// a picture that comes for an older one is only kept for later.
class MainMenuPreviewGridAdapter : public IMainMenuPreviewGridAdapter,
                                   public std::enable_shared_from_this<MainMenuPreviewGridAdapter> {
public:
    struct Taps {
        std::function<void(const std::string& groupId)> onGroupClick;
        std::function<void()> onDadiZazeClick;
        std::function<void()> onMultiplayerClick;
    };
    MainMenuPreviewGridAdapter(IUIFactory* uiFactory, IAssetProvider* assetProvider,
                               ILocalizationService* localizationService, Taps taps);

    PreviewGroupView* CreateView(const MainMenuPreviewEntry& entry, Node* parent) override;
    void BindView(PreviewGroupView* view, int index, const MainMenuPreviewEntry& entry, float width, float height,
                  CancelToken ct) override;
    void UnbindView(PreviewGroupView* view) override;
    void Dispose();  // no picture arrives after this

private:
    Task<> LoadSpriteAsync(Ref<PreviewGroupView> view, int version, std::string path, CancelToken ct);

    IUIFactory* _uiFactory;
    IAssetProvider* _assetProvider;
    ILocalizationService* _localizationService;
    Taps _taps;
    std::map<const PreviewGroupView*, int> _bindVersions;
    std::map<std::string, std::shared_ptr<Sprite>> _spriteCache;
};

}  // namespace quenrel
