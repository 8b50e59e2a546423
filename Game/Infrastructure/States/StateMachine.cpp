/*
 * Queues the notice that drawings are still in development; the active state is neither left nor
 * changed here, so whatever screen was on stays on.
 */
#include "Game/Infrastructure/States/StateMachine.h"

#include "Game/Infrastructure/Banners/IAppNotificationService.h"
#include "Game/Infrastructure/Localization/LocKeys.h"

namespace quenrel {

void StateMachine::Refuse() {
    _container.Get<IAppNotificationService>().Enqueue({
        .DedupKey = "state_in_development",
        .Priority = AppNotificationPriority::Normal,
        .TitleKey = LocKeys::MainMenu::DrawingsInDevelopment,
        .TitleFallback = "Drawings are in development and will be available soon.",
    });
}

}  // namespace quenrel
