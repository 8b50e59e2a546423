#include "Engine/Graphics/GraphicsTypes.h"

#include "Engine/Graphics/Camera.h"
#include "Engine/Scene/ComponentTypes.h"

namespace quenrel {

void AddGraphicsTypes() { ComponentTypes::Add<Camera>("Camera"); }

}  // namespace quenrel
