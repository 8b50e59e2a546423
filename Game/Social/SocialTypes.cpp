#include "Game/Social/SocialTypes.h"

#include "Engine/Scene/ComponentTypes.h"
#include "Game/Social/Dialogs/IncomingGameInviteDialogView.h"
#include "Game/Social/Dialogs/ReportOpponentDialog.h"

namespace quenrel {

void AddSocialTypes() {
    ComponentTypes::Add<IncomingGameInviteDialogView>("IncomingGameInviteDialogView");
    ComponentTypes::Add<ReportOpponentDialog>("ReportOpponentDialog");
    ComponentTypes::Add<ReportOpponentItemView>("ReportOpponentItemView");
}

}  // namespace quenrel
