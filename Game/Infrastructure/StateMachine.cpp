/*
 * Tells the player that a state can't be entered yet. Each refusal queues the same notice under
 * one DedupKey and leaves the active state alone.
 */
#include "Game/Infrastructure/StateMachine.h"

#include "Game/Infrastructure/IAppNotificationService.h"
#include "Game/Infrastructure/LocKeys.h"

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
