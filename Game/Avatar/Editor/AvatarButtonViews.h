// What the editor's three rows are made of. A button may be given something else to stand for at any time.
#pragma once

#include "Engine/UI/Widgets.h"
#include "Game/Avatar/Layers/AvatarCompositeThumbnailView.h"
#include "Game/Avatar/Layers/AvatarThumbnailGraphic.h"
#include "Game/Avatar/Layers/IAvatarService.h"

namespace quenrel {

class AvatarCategoryButtonView : public Component {
public:
    std::string Alias;

    void Init(const std::string& alias, const std::string& title, std::shared_ptr<Sprite> icon,
              std::function<void()> onClick);
    void SetSelected(bool selected);

    FIELDS(_titleText, _iconGraphic, _defaultIconColor, _hairIconColor, _clothesIconColor)

private:
    Color IconColor() const;

    Ref<Label> _titleText;
    Ref<AvatarThumbnailGraphic> _iconGraphic;
    Color _defaultIconColor = kWhite;
    Color _hairIconColor = FromHex(0x463026);
    Color _clothesIconColor = FromHex(0xE54940);
};

// Shows its part alone, or all parts of a group together. "None" is an empty tile.
class AvatarOptionButtonView : public Component {
public:
    std::vector<AvatarLayerSprite> PreviewLayers;

    void Init(const AvatarOptionInfo& option, std::function<void()> onClick);
    void SetSelected(bool selected);

    FIELDS(_thumbnailGraphic, _compositeThumbnailView, _outline)

private:
    Ref<AvatarThumbnailGraphic> _thumbnailGraphic;
    Ref<AvatarCompositeThumbnailView> _compositeThumbnailView;
    Ref<Node> _outline;  // shown while it is selected
};

// A colour of the open category, be that hair or clothes.
class AvatarHairColorButtonView : public Component {
public:
    void Init(Color color, std::function<void()> onClick);
    void SetSelected(bool selected);

    FIELDS(_colorImage, _outline, _normalScale, _selectedScale)

private:
    Ref<Card> _colorImage;
    Ref<Node> _outline;
    Vec3 _normalScale{1, 1, 1};
    Vec3 _selectedScale{1.08f, 1.08f, 1};
};

}  // namespace quenrel
