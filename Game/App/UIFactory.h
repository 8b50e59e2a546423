/*
 * Builds the game's screens, list tiles and overlays from templates, so that callers ask for a
 * view through IUIFactory and never handle a template path. Two private helpers do the building:
 * one throws MissingTemplate, the other logs an error and gives back null, and callers of the
 * public methods see the difference. The service pointers are kept for the factory's whole life,
 * and so is the tile counter, which lets one shared factory carry the left and right order across
 * screens.
 */
#pragma once

#include "Engine/Scene/Template.h"
#include "Game/Infrastructure/Assets/IAssetProvider.h"
#include "Game/Infrastructure/Localization/ILocalizedTextApplier.h"
#include "Game/Infrastructure/Widgets/IUIFactory.h"

namespace quenrel {

class UIFactory : public IUIFactory {
public:
    // Only the pointers are stored and nothing here deletes them, so all three services must
    // outlive the factory.
    UIFactory(IAssetProvider* assets, ILocalizationService* localization, ILocalizedTextApplier* textApplier)
        : _assets(assets), _localization(localization), _textApplier(textApplier) {}

    MainMenuMediator* CreateMainMenu() override;
    GroupContentMediator* CreateGroupContentMenu() override;
    MultiplayerListMediator* CreateMultiplayerListMediator() override;
    MultiplayerRoomMediator* CreateMultiplayerRoomMediator() override;
    SketchbookHUD* CreateSavedDrawingsHUD() override;
    DrawingReplay* DrawingReplayHUD() override;
    DrawHUD* CreateGameHUD() override;
    MultiplayerDrawHUD* CreateMultiplayerHUD() override;
    EmojiRainSpawner* CreateEmojiEffectsHud() override;
    DrawCompleteHUD* CreateDrawCompleteHUD() override;
    MultiplayerDrawCompleteHUD* CreateMultiplayerDrawCompleteHUD() override;
    // A null parent is accepted. The text comes from the string table when it knows the drawing,
    // and otherwise from the config's own title.
    PreviewItemView* CreatePreview(Node* parent, const std::string& groupId, const PreviewItemConfig* config) override;
    PreviewGroupView* CreateGroupView(Node* parent, const PreviewGroupConfig& config, std::shared_ptr<Sprite> sprite,
                                      bool showCloudIcon) override;
    DialogContainer* CreateDialogContainer() override;
    MultiplayerItemView* CreateMultiplayerItemView(Node* listContainer) override;
    DialogView* CreateDialog(Node* parent, IDialogService* dialogService, Dialogs dialog) override;
    // Gives null when its template is missing, so the result has to be checked, unlike that of
    // CreateDialogContainer, which throws.
    MultiplayerItemView* CreateMultiplayerItemView(Node* listContainer,
                                                   const MultiplayerDrawingConfig* config) override;
    void BindMultiplayerItemView(MultiplayerItemView* item, const MultiplayerDrawingConfig* config) override;
    PreviewGroupView* CreateArtBattleGroupView(Node* parent) override;
    ToastPresenter* CreateToastLayer(Camera* camera, Node* parent) override;
    ToastView* CreateToastView(Node* parent) override;
    ProfileMediator* CreateProfileView() override;
    StickerView* CreateStickerView(Node* parent) override;
    AvatarEditorMediator* CreateAvatarEditorView() override;
    PreviewGroupView* CreateDadiZazeEntryView(Node* parent) override;
    PublicRoomItemView* CreatePublicRoomItemView(Node* listContainer, const PublicRoomInfoDTO& room,
                                                 const std::string& drawingId) override;
    NotificationOverlay* CreateNotificationOverlay() override;
    NotificationView* CreateNotificationView(Node* parent) override;

private:
    template <class T>
    T* Make(const std::string& path, Node* parent = nullptr);  // throws MissingTemplate
    template <class T>
    T* TryMake(const std::string& path, Node* parent = nullptr);  // logs an error and gives none
    std::shared_ptr<Sprite> LoadSprite(const std::string& path);

    IAssetProvider* _assets;
    ILocalizationService* _localization;
    ILocalizedTextApplier* _textApplier;
    int _previewItemCount = 0;  // tiles alternate, from screen to screen too
};

}  // namespace quenrel
