#include "Game/Avatar/AvatarTypes.h"

#include "Engine/Scene/ComponentTypes.h"
#include "Game/Avatar/Layers/AvatarLayeredPreviewView.h"

namespace quenrel {

void AddAvatarTypes() { ComponentTypes::Add<AvatarLayeredPreviewView>("AvatarLayeredPreviewView"); }

}  // namespace quenrel
