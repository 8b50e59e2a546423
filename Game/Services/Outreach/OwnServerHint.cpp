/*
 * Tells a player whose server has no public address that friends cannot join yet, and does nothing
 * where there is one. The fixed DedupKey marks repeated hints as the same banner, and the text
 * gets seven seconds because it is long.
 */
#include "Game/Services/Outreach/OwnServerHint.h"

#include "Game/Infrastructure/Banners/IAppNotificationService.h"
#include "Game/Infrastructure/Localization/LocKeys.h"
#include "Game/Social/Cloud/IGameServer.h"

namespace quenrel {

void OwnServerHint::ShowIfAlone() const {
    constexpr float kSecondsToRead = 7;
    if (!_server->PublicAddress().empty()) return;
    _banners->Enqueue({.DedupKey = "own_server",
                       .TitleKey = LocKeys::Share::OwnServer,
                       .TitleFallback = "This game is still on its own. A grown-up can connect it with friends: "
                                        "the README says how.",
                       .ShowTimeOverride = kSecondsToRead});
}

}  // namespace quenrel
