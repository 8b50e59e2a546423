#pragma once

#include "Engine/UI/Graphic.h"
#include "Game/Avatar/Layers/IAvatarService.h"

namespace quenrel {

// A player's avatar on a screen: below this node is an image for each layer, named like it ("Hair_Back"). They lie over
// each other in the template's order. Without a choice of the player's own, "Body" shows what the template has there,
// and the other layers show nothing.
class AvatarLayeredPreviewView : public Component {
public:
    void Initialize();  // takes the images as they are now for the template's own
    void Clear();
    void ApplySprites(const std::vector<AvatarLayerSprite>& sprites);
    void SetLayerSprite(const std::string& alias, std::shared_ptr<Sprite> sprite, Color color);

    void OnCreated() override { Initialize(); }

private:
    struct Layer {
        Ref<Image> image;
        std::shared_ptr<Sprite> sprite;  // the template's
        Color color;
    };
    static void Show(Image& image, std::shared_ptr<Sprite> sprite, Color color);

    std::map<std::string, Layer, std::less<>> _layers;  // by alias
};

}  // namespace quenrel
