/*
 * Makes the main menu's tiles, fills them with entries and loads their pictures in the background.
 * A bind shows at once what is known, with the picture if the cache has it; otherwise
 * LoadSpriteAsync brings it later. Each load carries the number its tile had in _bindVersions,
 * which tells whether the tile still shows what the load was started for. Loaded pictures stay in
 * _spriteCache, by path, for later binds.
 */
#include "Game/DrawingLibrary/Menu/MainMenuPreviewGridAdapter.h"

#include <fmt/format.h>

#include "Engine/Base/Log.h"
#include "Engine/Base/Text.h"
#include "Game/DrawingLibrary/Catalogue/GuidedPreviewPathHelper.h"
#include "Game/DrawingLibrary/Packs/AssetPackLocalStatusCache.h"
#include "Game/DrawingLibrary/Tiles/PreviewGroupView.h"
#include "Game/Infrastructure/Assets/IAssetProvider.h"
#include "Game/Infrastructure/Widgets/IUIFactory.h"

namespace quenrel {

namespace {

// A group with isDeveloped set has a picture under its own id, as "Preview/RiViv/cats" for "cats".
// Other groups borrow that of their first drawing, and one without drawings gets an empty path,
// which BindView takes as no picture to load.
std::string SpritePathOf(const MainMenuPreviewEntry& entry) {
    if (entry.Type != MainMenuPreviewEntryType::Group) return entry.PreviewSpritePath;
    const PreviewGroupConfig& group = *entry.Group;
    if (group.isDeveloped) return "Preview/RiViv/" + group.groupId;
    if (group.previewItems.empty()) return {};
    return GuidedPreviewPathHelper::GetSpritePath(group.groupId, group.previewItems.front().drawingId);
}

// Its drawings have to be fetched first.
bool ShouldShowCloudIcon(const PreviewGroupConfig& group) {
    const bool comesFromStore = group.deliveryMode == DrawingDeliveryMode::PadFastFollow ||
                                group.deliveryMode == DrawingDeliveryMode::PadOnDemand;
    // The pack cache is asked last, and only with a name that is not blank.
    return comesFromStore && !group.isDeveloped && !IsBlank(group.assetPackName) &&
           !AssetPackLocalStatusCache::IsAvailable(group.assetPackName);
}

}  // namespace

MainMenuPreviewGridAdapter::MainMenuPreviewGridAdapter(IUIFactory* uiFactory, IAssetProvider* assetProvider,
                                                       ILocalizationService* localizationService, Taps taps)
    : _uiFactory(uiFactory),
      _assetProvider(assetProvider),
      _localizationService(localizationService),
      _taps(std::move(taps)) {}

PreviewGroupView* MainMenuPreviewGridAdapter::CreateView(const MainMenuPreviewEntry& entry, Node* parent) {
    // Each tile has its own copy of what a tap does: leaving the menu ends this adapter in the middle of it.
    PreviewGroupView* view = nullptr;
    switch (entry.Type) {
        case MainMenuPreviewEntryType::Group:
            // The entry must have its group here, as those made by GroupEntry do.
            view = _uiFactory->CreateGroupView(parent, *entry.Group, nullptr, false);
            if (view) view->GroupClick.Subscribe(this, _taps.onGroupClick);
            break;
        case MainMenuPreviewEntryType::DadiZaze:
            view = _uiFactory->CreateDadiZazeEntryView(parent);
            if (view) view->GroupClick.Subscribe(this, [tap = _taps.onDadiZazeClick](const std::string&) { tap(); });
            break;
        case MainMenuPreviewEntryType::ArtBattle:
            view = _uiFactory->CreateArtBattleGroupView(parent);
            if (view) view->GroupClick.Subscribe(this, [tap = _taps.onMultiplayerClick](const std::string&) { tap(); });
            break;
    }
    return view;
}

void MainMenuPreviewGridAdapter::BindView(PreviewGroupView* view, int index, const MainMenuPreviewEntry& entry,
                                          float width, float height, CancelToken ct) {
    if (!view) return;
    // Counts from 1 for a new tile. If A is bound as 1, unbound as 2 and B bound as 3, A's late
    // picture still carries 1 and is not put on B's tile.
    const int version = ++_bindVersions[view];
    const std::string path = SpritePathOf(entry);
    const auto cached = _spriteCache.find(path);
    const std::shared_ptr<Sprite> icon = cached != _spriteCache.end() ? cached->second : nullptr;
    view->SetVirtualizedSize(width, height);
    view->SetPlace(index);
    if (entry.Type == MainMenuPreviewEntryType::Group) {
        view->BindVirtualizedGroup(entry.Group, icon, ShouldShowCloudIcon(*entry.Group), nullptr, _localizationService);
    } else {
        view->BindVirtualizedSpecial(entry.GroupId, entry.Title, icon, nullptr);
    }
    if (icon || path.empty()) return;
    const char* kind = entry.Type == MainMenuPreviewEntryType::Group ? "preview" : "special preview";
    RunSafe(LoadSpriteAsync(view, version, path, ct),
            fmt::format("[MainMenuPreviewGridAdapter] Failed to load {} sprite '{}'", kind, path));
}

void MainMenuPreviewGridAdapter::UnbindView(PreviewGroupView* view) {
    if (!view) return;
    // Makes a load still under way out of date, so it cannot put its picture on an unbound tile.
    ++_bindVersions[view];
    view->UnbindVirtualized();
}

// A load keeps the adapter alive, so dropping the pointer would not stop it; without the numbers
// it finds no tile to fill.
void MainMenuPreviewGridAdapter::Dispose() { _bindVersions.clear(); }

// View reference and path are taken by value, since they have to last across the wait.
Task<> MainMenuPreviewGridAdapter::LoadSpriteAsync(Ref<PreviewGroupView> view, int version, std::string path,
                                                   CancelToken ct) {
    const auto self = shared_from_this();  // the menu may be gone before its pictures are there
    const std::shared_ptr<Sprite> sprite = co_await _assetProvider->LoadAssetAsync<Sprite>(path, ct);
    if (ct.IsCancelled()) co_return;
    if (sprite) {
        _spriteCache[path] = sprite;
    } else {
        // A missing picture is not put in the cache, so the next bind with this path tries again.
        LogWarning("[MainMenuPreviewGridAdapter] There is no picture " + path);
    }
    const auto bound = _bindVersions.find(view.Get());
    if (bound != _bindVersions.end() && bound->second == version) view->SetIcon(sprite);
}

}  // namespace quenrel
