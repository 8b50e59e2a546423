/*
 * Makes screens, tiles, dialogs and banners from templates and fills them with texts and pictures.
 * Each method names a template by its path and the type expected on its root; Make or TryMake
 * loads and instantiates it, and where needed Construct then hands over data and services. Make
 * throws if the template is missing or has the wrong root, while TryMake logs that and returns
 * null, so its callers have to check. A missing picture is only logged, and the view is made
 * without it.
 */
#include "Game/App/UIFactory.h"

#include "Engine/Base/Enums.h"
#include "Game/Achievement/Awards/ToastPresenter.h"
#include "Game/Achievement/Awards/ToastView.h"
#include "Game/Achievement/Profile/ProfileMediator.h"
#include "Game/Achievement/Profile/StickerView.h"
#include "Game/Avatar/Editor/AvatarEditorMediator.h"
#include "Game/DrawingLibrary/Catalogue/GuidedPreviewPathHelper.h"
#include "Game/DrawingLibrary/Menu/GroupContentMediator.h"
#include "Game/DrawingLibrary/Menu/MainMenuMediator.h"
#include "Game/DrawingLibrary/Replay/DrawingReplay.h"
#include "Game/DrawingLibrary/Sketchbook/SketchbookHUD.h"
#include "Game/DrawingLibrary/Tiles/PreviewGroupView.h"
#include "Game/DrawingLibrary/Tiles/PreviewItemView.h"
#include "Game/Infrastructure/Banners/NotificationOverlay.h"
#include "Game/Infrastructure/Banners/NotificationView.h"
#include "Game/Infrastructure/Dialogs/DialogContainer.h"
#include "Game/Infrastructure/Dialogs/DialogView.h"
#include "Game/Infrastructure/Dialogs/IDialogService.h"
#include "Game/Infrastructure/Localization/LocKeys.h"
#include "Game/Multiplayer/Hud/EmojiRainSpawner.h"
#include "Game/Multiplayer/Hud/MultiplayerDrawHUD.h"
#include "Game/Multiplayer/List/MultiplayerItemView.h"
#include "Game/Multiplayer/List/MultiplayerListMediator.h"
#include "Game/Multiplayer/List/PublicRoomItemView.h"
#include "Game/Multiplayer/Results/MultiplayerDrawCompleteHUD.h"
#include "Game/Multiplayer/Storage/MultiplayerPreviewPathHelper.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Room/MultiplayerRoomMediator.h"
#include "Game/SoloDrawing/Controls/DrawHUD.h"
#include "Game/SoloDrawing/Flow/DrawCompleteHUD.h"

namespace quenrel {

// --- making ----------------------------------------------------------------------------------------------------------

template <class T>
T* UIFactory::Make(const std::string& path, Node* parent) {
    // The root is checked before anything is instantiated, so a wrong template throws without
    // leaving a node under `parent`.
    const TemplateRef source = _assets->LoadAsset<Template>(path);
    if (source && source->Has<T>()) return source->Instantiate<T>(parent);
    // Stands for both cases, no template at that path and a template whose root lacks the type,
    // and names the two so that either can be found.
    throw MissingTemplate("There is no template " + path + " with a " + TypeName(typeid(T)) + " on its root");
}

template <class T>
T* UIFactory::TryMake(const std::string& path, Node* parent) {
    // Catches only MissingTemplate; whatever else goes wrong while the view is made still reaches
    // the caller.
    try {
        return Make<T>(path, parent);
    } catch (const MissingTemplate& missing) {
        LogError(std::string("[UIFactory] ") + missing.what());
        return nullptr;
    }
}

std::shared_ptr<Sprite> UIFactory::LoadSprite(const std::string& path) {
    std::shared_ptr<Sprite> sprite = _assets->LoadAsset<Sprite>(path);
    // An empty path means that no picture is wanted and stays silent. Either way the caller gets
    // null and has to cope with it.
    if (!sprite && !path.empty()) LogWarning("[UIFactory] There is no picture " + path);
    return sprite;
}

// --- screens ---------------------------------------------------------------------------------------------------------

MainMenuMediator* UIFactory::CreateMainMenu() { return Make<MainMenuMediator>("UI/MainMenuHUD"); }
GroupContentMediator* UIFactory::CreateGroupContentMenu() { return Make<GroupContentMediator>("UI/GroupPreviewHUD"); }
// Like the other methods that use TryMake, this may return null, which the caller has to check
// before it opens the screen.
MultiplayerListMediator* UIFactory::CreateMultiplayerListMediator() {
    return TryMake<MultiplayerListMediator>("UI/Multiplayer/MultiplayerContentMenu");
}
MultiplayerRoomMediator* UIFactory::CreateMultiplayerRoomMediator() {
    return Make<MultiplayerRoomMediator>("UI/Multiplayer/MultiplayerRoomHUD");
}
ProfileMediator* UIFactory::CreateProfileView() { return TryMake<ProfileMediator>("UI/ProfileHUD"); }
AvatarEditorMediator* UIFactory::CreateAvatarEditorView() {
    return TryMake<AvatarEditorMediator>("UI/AvatarEditorHUD");
}
SketchbookHUD* UIFactory::CreateSavedDrawingsHUD() { return Make<SketchbookHUD>("UI/SketchbookHUD"); }
DrawingReplay* UIFactory::DrawingReplayHUD() { return Make<DrawingReplay>("UI/DrawingReplayHUD"); }
DrawHUD* UIFactory::CreateGameHUD() { return Make<DrawHUD>("UI/GameHUD"); }
MultiplayerDrawHUD* UIFactory::CreateMultiplayerHUD() { return Make<MultiplayerDrawHUD>("UI/MultiplayerHUD"); }
EmojiRainSpawner* UIFactory::CreateEmojiEffectsHud() { return Make<EmojiRainSpawner>("UI/Emoji/EmojiRainSpawner"); }
DrawCompleteHUD* UIFactory::CreateDrawCompleteHUD() { return Make<DrawCompleteHUD>("UI/DrawCompleteHUD"); }
MultiplayerDrawCompleteHUD* UIFactory::CreateMultiplayerDrawCompleteHUD() {
    return Make<MultiplayerDrawCompleteHUD>("UI/MultiplayerCompleteHUD");
}

// --- tiles and rows --------------------------------------------------------------------------------------------------

PreviewItemView* UIFactory::CreatePreview(Node* parent, const std::string& groupId, const PreviewItemConfig* config) {
    // The count goes on over all groups and parents and isn't reset here. After three tiles, left,
    // right and left, the next one is a right tile, even if it begins another group.
    const bool left = _previewItemCount++ % 2 == 0;
    auto* tile = Make<PreviewItemView>(left ? "Preview/PreviewItemLeft" : "Preview/PreviewItemRight", parent);
    // `config` may be null: the tile then gets an empty title and the picture for an empty drawing
    // id.
    std::string title = config ? config->title : "";
    if (config && !config->drawingId.empty()) {
        // A translation wins over the title in the config, which stays if there is none.
        title = _localization->TryGet(LocKeys::Content::Drawing(config->drawingId)).value_or(title);
    }
    tile->Construct(config, title, _textApplier);
    tile->Render(LoadSprite(GuidedPreviewPathHelper::GetSpritePath(groupId, config ? config->drawingId : "")));
    return tile;
}

PreviewGroupView* UIFactory::CreateGroupView(Node* parent, const PreviewGroupConfig& config,
                                             std::shared_ptr<Sprite> sprite, bool showCloudIcon) {
    auto* tile = Make<PreviewGroupView>("Preview/GroupView", parent);
    // The first drawing speaks for the whole group, and an empty group is never neon.
    const bool neon = !config.previewItems.empty() && config.previewItems.front().neon;
    tile->Construct(config.groupId, config.groupName, std::move(sprite), config.isDeveloped, neon, showCloudIcon,
                    _textApplier, _localization);
    return tile;
}

PreviewGroupView* UIFactory::CreateArtBattleGroupView(Node* parent) {
    auto* tile = Make<PreviewGroupView>("Preview/MultiplayerGroupView", parent);
    // The title has been looked up already, with the given text in reserve, so the view is passed
    // null in place of the localization.
    tile->Construct("art_battle", _localization->Get(LocKeys::MainMenu::ArtBattle, "Zar Urazuz"),
                    LoadSprite(MultiplayerPreviewPathHelper::GetSpritePath("WaterAndFire")), false, false, false,
                    _textApplier, nullptr);
    tile->SetColor("E4FACF");
    return tile;
}

PreviewGroupView* UIFactory::CreateDadiZazeEntryView(Node* parent) {
    auto* tile = Make<PreviewGroupView>("UI/DadiZaze/DadiZazeEntryView", parent);
    // Passes no picture, unlike the other group tiles, so what can be seen comes from the
    // template.
    tile->Construct("dadi_zaze", _localization->Get(LocKeys::DadiZaze::ModesTitle, "Dadi Zaze"), nullptr, false, false,
                    false, _textApplier, nullptr);
    return tile;
}

StickerView* UIFactory::CreateStickerView(Node* parent) {
    return TryMake<StickerView>("UI/StickerAlbum/StickerView", parent);
}

MultiplayerItemView* UIFactory::CreateMultiplayerItemView(Node* listContainer) {
    return TryMake<MultiplayerItemView>("UI/Multiplayer/MultiplayerItemView", listContainer);
}

MultiplayerItemView* UIFactory::CreateMultiplayerItemView(Node* listContainer, const MultiplayerDrawingConfig* config) {
    MultiplayerItemView* item = CreateMultiplayerItemView(listContainer);
    // New rows are filled by the same method as rows in reuse, so both look alike. If the template
    // was missing, `item` is null here and goes back to the caller as null.
    BindMultiplayerItemView(item, config);
    return item;
}

// Can be called again and again on the same row as a list scrolls. It therefore sets title and
// picture each time, even to empty ones, so that nothing is left out because the new drawing lacks
// it.
void UIFactory::BindMultiplayerItemView(MultiplayerItemView* item, const MultiplayerDrawingConfig* config) {
    // Rows come from TryMake and may be null.
    if (!item) return;
    std::string title = config ? config->title : "";
    if (config && !config->drawingId.empty()) {
        // The title from the config serves as the text in reserve if the battle has no
        // translation.
        title = _localization->Get(LocKeys::Content::Battle(config->drawingId), title);
    }
    item->BindVirtualized(config, title);
    item->Render(LoadSprite(MultiplayerPreviewPathHelper::GetSpritePath(config ? config->drawingId : "")));
}

PublicRoomItemView* UIFactory::CreatePublicRoomItemView(Node* listContainer, const PublicRoomInfoDTO& room,
                                                        const std::string& drawingId) {
    auto* row = TryMake<PublicRoomItemView>("UI/RealtimeMultiplayer/PublicRoomItemView", listContainer);
    if (!row) return nullptr;
    row->Construct(room, {});
    // Render is called only if there is a picture; otherwise the row keeps the look of its
    // template. This differs from BindMultiplayerItemView, which passes null on, because a row
    // made here is always new and has no former picture to replace.
    if (auto sprite = LoadSprite(MultiplayerPreviewPathHelper::GetSpritePath(drawingId)))
        row->Render(std::move(sprite));
    return row;
}

// --- over all screens ------------------------------------------------------------------------------------------------

DialogContainer* UIFactory::CreateDialogContainer() { return Make<DialogContainer>("UI/DialogContainer"); }

DialogView* UIFactory::CreateDialog(Node* parent, IDialogService* dialogService, Dialogs dialog) {
    // The path comes from the enumerator's name, so Dialogs::ExitDrawingDialog needs the template
    // UI/Dialogs/ExitDrawingDialog. Whoever renames an enumerator has to rename its template too,
    // or Make throws when the dialog is opened.
    auto* view = Make<DialogView>("UI/Dialogs/" + std::string(EnumName(dialog)), parent);
    view->Construct(_localization, dialogService, _textApplier);
    return view;
}

ToastPresenter* UIFactory::CreateToastLayer(Camera*, Node* parent) {
    return TryMake<ToastPresenter>("UI/Toasts/ToastLayer", parent);
}

ToastView* UIFactory::CreateToastView(Node* parent) {
    auto* view = TryMake<ToastView>("UI/Toasts/ToastView", parent);
    // Without its template a toast is left out and the caller gets null, so a missing reward
    // banner doesn't stop the game.
    if (view) view->Construct(_localization, _textApplier);
    return view;
}

NotificationOverlay* UIFactory::CreateNotificationOverlay() {
    return Make<NotificationOverlay>("UI/Notification/NotificationOverlay");
}

NotificationView* UIFactory::CreateNotificationView(Node* parent) {
    // Unlike a toast, a notification without its template throws, so the result is never null and
    // needs no check here.
    auto* view = Make<NotificationView>("UI/Notification/NotificationView", parent);
    view->Construct(_localization);
    return view;
}

}  // namespace quenrel
