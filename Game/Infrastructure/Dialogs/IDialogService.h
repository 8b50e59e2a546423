#pragma once

#include <functional>

#include "Engine/Async/Cancel.h"

namespace quenrel {

class DialogView;

// Each is the template of that name in Resources/UI/Dialogs.
enum class Dialogs {
    DrawingDetailDialog = 0,
    ReportDialog = 3,
    DrawingIdeaAuthorDialog = 4,
    ExitDrawingDialog = 5,
    AgeInputDialog = 6,
    EmojiDialog = 7,
    ColorPickerDialog = 8,
    PublicRoomsConsent = 9,
    AdsConsentEntryDialog = 10,
    AddFriendDialog = 11,
    FriendInviteConfirmDialog = 12,
    BlockedUsersDialog = 13,
    FriendInviteDialog = 14,
    IncomingGameInviteDialog = 15,
    FriendActionsDialog = 16,
};

// One dialog at a time, over everything else.
class IDialogService {
public:
    virtual ~IDialogService() = default;
    // Opens it in place of the present one. The caller casts it to its class and fills it. Throws without its template.
    virtual DialogView* ShowDialog(Dialogs dialogType) = 0;
    virtual void HideCurrentDialog() = 0;
    virtual DialogView* CurrentDialog() const = 0;  // none from the moment it begins to close

    // A dialog that comes later than its tap, or without one, must not throw out what the player is busy with. `show`
    // opens it: at once, or when the open one has closed, or never, if its screen has been left by then.
    virtual Task<> WhenFree(CancelToken left, std::function<void()> show) = 0;
};

}  // namespace quenrel
