// Makes every screen, tile, list row, toast and dialog from its template. What it makes belongs to the caller, who
// destroys it. Where a comment says so, a missing template is one log line and none; else it throws MissingTemplate.
#pragma once

#include <memory>
#include <stdexcept>
#include <string>

namespace quenrel {

// Names are enough here because the interface only passes these classes on as pointers or
// references. Callers that use what they get include the header of its type themselves.
class AvatarEditorMediator;
class Camera;
class DialogContainer;
class DialogView;
class DrawCompleteHUD;
class DrawHUD;
class DrawingReplay;
class EmojiRainSpawner;
class GroupContentMediator;
class IDialogService;
class MainMenuMediator;
class MultiplayerDrawCompleteHUD;
class MultiplayerDrawHUD;
class MultiplayerItemView;
class MultiplayerListMediator;
class MultiplayerRoomMediator;
class Node;
class NotificationOverlay;
class NotificationView;
class PreviewGroupView;
class PreviewItemView;
class ProfileMediator;
class PublicRoomItemView;
class SketchbookHUD;
class Sprite;
class StickerView;
class ToastPresenter;
class ToastView;
// A scoped enum without a stated type rests on int, so it is complete here and can be passed by
// value. Its definition has to keep int, or this line must change with it.
enum class Dialogs;
struct MultiplayerDrawingConfig;
struct PreviewGroupConfig;
struct PreviewItemConfig;
struct PublicRoomInfoDTO;

// A type of its own lets a caller catch a missing template apart from other failures, while a
// handler for std::runtime_error still gets it. The inherited constructors take the message.
struct MissingTemplate : std::runtime_error {
    using std::runtime_error::runtime_error;
};

class IUIFactory {
public:
    // Lets whoever owns a factory destroy it through this interface.
    virtual ~IUIFactory() = default;

    virtual MainMenuMediator* CreateMainMenu() = 0;
    virtual GroupContentMediator* CreateGroupContentMenu() = 0;
    // None is a null pointer, so the result has to be tested before use. The makers without such a
    // note throw and need no test.
    virtual MultiplayerListMediator* CreateMultiplayerListMediator() = 0;  // none without a template
    virtual MultiplayerRoomMediator* CreateMultiplayerRoomMediator() = 0;
    virtual SketchbookHUD* CreateSavedDrawingsHUD() = 0;
    virtual DrawingReplay* DrawingReplayHUD() = 0;
    virtual DrawHUD* CreateGameHUD() = 0;
    virtual MultiplayerDrawHUD* CreateMultiplayerHUD() = 0;
    virtual EmojiRainSpawner* CreateEmojiEffectsHud() = 0;
    virtual DrawCompleteHUD* CreateDrawCompleteHUD() = 0;
    virtual MultiplayerDrawCompleteHUD* CreateMultiplayerDrawCompleteHUD() = 0;
    virtual PreviewItemView* CreatePreview(Node* parent, const std::string& groupId,
                                           const PreviewItemConfig* config) = 0;
    // The sprite is passed as a shared pointer by value, so the call holds its own share and the
    // caller may let go of its one. The config is a reference and can't be left out.
    virtual PreviewGroupView* CreateGroupView(Node* parent, const PreviewGroupConfig& config,
                                              std::shared_ptr<Sprite> sprite, bool showCloudIcon) = 0;
    virtual DialogContainer* CreateDialogContainer() = 0;
    virtual MultiplayerItemView* CreateMultiplayerItemView(Node* listContainer) = 0;  // none without a template
    virtual DialogView* CreateDialog(Node* parent, IDialogService* dialogService, Dialogs dialog) = 0;
    virtual MultiplayerItemView* CreateMultiplayerItemView(Node* listContainer,
                                                           const MultiplayerDrawingConfig* config) = 0;  // likewise
    // Makes nothing and returns nothing: it works on a row that exists already, and which stays
    // with its owner.
    virtual void BindMultiplayerItemView(MultiplayerItemView* item, const MultiplayerDrawingConfig* config) = 0;
    virtual PreviewGroupView* CreateArtBattleGroupView(Node* parent) = 0;
    virtual ToastPresenter* CreateToastLayer(Camera* camera, Node* parent) = 0;  // none without a template
    virtual ToastView* CreateToastView(Node* parent) = 0;                        // likewise
    virtual ProfileMediator* CreateProfileView() = 0;                            // likewise
    virtual StickerView* CreateStickerView(Node* parent) = 0;                    // likewise
    virtual AvatarEditorMediator* CreateAvatarEditorView() = 0;                  // likewise
    // The notes of the lines above don't reach this one: without its template it throws.
    virtual PreviewGroupView* CreateDadiZazeEntryView(Node* parent) = 0;
    virtual PublicRoomItemView* CreatePublicRoomItemView(Node* listContainer, const PublicRoomInfoDTO& room,
                                                         const std::string& drawingId) = 0;  // none without a template
    // This and the next one throw again when the template is missing, unlike the row maker above.
    virtual NotificationOverlay* CreateNotificationOverlay() = 0;
    virtual NotificationView* CreateNotificationView(Node* parent) = 0;
};

}  // namespace quenrel
