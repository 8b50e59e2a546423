/*
 * Registers the avatar components under the names by which templates refer to them. It has to be
 * called before such a template is built, and a new component needs its own line here. The first
 * group draws avatars; the second is the editor with its tab row and buttons.
 */
#include "Game/Avatar/AvatarTypes.h"

#include "Engine/Scene/ComponentTypes.h"
#include "Game/Avatar/Editor/AvatarEditorMediator.h"
#include "Game/Avatar/Layers/AvatarCompositeThumbnailView.h"
#include "Game/Avatar/Layers/AvatarLayerImage.h"
#include "Game/Avatar/Layers/AvatarLayeredPreviewView.h"

namespace quenrel {

void AddAvatarTypes() {
    ComponentTypes::Add<AvatarLayeredPreviewView>("AvatarLayeredPreviewView");
    ComponentTypes::Add<AvatarLayerImage>("AvatarLayerImage");
    ComponentTypes::Add<AvatarThumbnailGraphic>("AvatarThumbnailGraphic");
    ComponentTypes::Add<AvatarCompositeThumbnailView>("AvatarCompositeThumbnailView");

    ComponentTypes::Add<AvatarEditorMediator>("AvatarEditorMediator");
    ComponentTypes::Add<TabRow>("TabRow");
    ComponentTypes::Add<AvatarCategoryButtonView>("AvatarCategoryButtonView");
    ComponentTypes::Add<AvatarOptionButtonView>("AvatarOptionButtonView");
    ComponentTypes::Add<AvatarHairColorButtonView>("AvatarHairColorButtonView");
}

}  // namespace quenrel
