#include "Game/Tools/Program/ToolsTypes.h"

#include "Engine/Scene/ComponentTypes.h"

namespace quenrel {

void AddToolsTypes() {
    // For moderators

    // For authors
}

}  // namespace quenrel
