/*
 * Ties component classes to their text names, which must stay as templates spell them.
 */
#include "Engine/Graphics/GraphicsTypes.h"

#include "Engine/Graphics/Camera.h"
#include "Engine/Graphics/WorldSprite.h"
#include "Engine/Scene/ComponentTypes.h"

namespace quenrel {

void AddGraphicsTypes() {
    ComponentTypes::Add<Camera>("Camera");
    ComponentTypes::Add<WorldSprite>("WorldSprite");
}

}  // namespace quenrel
