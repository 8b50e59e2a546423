// A player's avatar on a screen. Two templates have all it takes; each fills its parent, which should be square:
//
//   <node rect="600 600"><node name="AvatarPreviewView" template="UI/Parts/Avatar"/></node>          the whole child
//   <node rect="124 124"><node name="AvatarPreviewView" template="UI/Parts/AvatarPortrait"/></node>  head and shoulders
#pragma once

#include "Engine/UI/Graphic.h"
#include "Game/Avatar/Layers/AvatarLayerSprite.h"

namespace quenrel {

// Below its node is an image for each layer, named like it ("Hair_Back"); they lie over each other in the template's
// order. Without a sprite "Body" shows what the template has there, and every other image below the node is hidden.
class AvatarLayeredPreviewView : public Component {
public:
    struct LayerBinding {
        std::string Alias;
        Ref<quenrel::Image> Image;
    };
    std::vector<LayerBinding> layers;  // found by their names, unless that is switched off
    bool autoBindChildrenByName = true;
    bool portrait = false;  // only the head and shoulders, cut round

    void Initialize();  // takes the images as they are now for the template's own
    void Clear();
    void ApplySprites(const std::vector<AvatarLayerSprite>& sprites);
    void SetLayerSprite(const std::string& alias, std::shared_ptr<Sprite> sprite, Color color);
    float PreviewScale() const { return std::max(_previewScale, 0.01f); }
    void SetPreviewScale(float scale);
    void SetPreviewOffset(Vec2 offset);

    // Whether workers have drawn all the pictures of its first avatar. Until then the layers show nothing: nobody is to
    // be seen half dressed.
    bool HasArrived(float pixelsPerUnit);
    // Has workers draw parts that may be put on next, and keeps them while it is called in every frame. True when all
    // of them are ready.
    bool Prepare(const std::vector<AvatarLayerSprite>& sprites, float pixelsPerUnit) const;

    void OnCreated() override {
        if (!_cacheBuilt) Initialize();  // one that was dressed while still hidden keeps its clothes
    }
    FIELDS(autoBindChildrenByName, portrait, _forceFullStretch, _preserveAspect, _disableRaycastTarget,
           _alwaysVisibleLayerAliases, _previewScale, _previewOffset)

private:
    struct Child {
        Ref<Image> image;
        std::string alias;                      // empty when it is no layer
        std::shared_ptr<Sprite> defaultSprite;  // the template's
        Color defaultColor;
    };
    void ApplyTransformSettings();
    void Show(const Child& child, std::shared_ptr<Sprite> sprite, Color color);

    bool _forceFullStretch = true;
    bool _preserveAspect = true;
    bool _disableRaycastTarget = true;
    std::vector<std::string> _alwaysVisibleLayerAliases = {"Body"};
    float _previewScale = 1;
    Vec2 _previewOffset{0, -170};

    std::vector<Child> _children;
    bool _cacheBuilt = false;
    bool _hasArrived = false;
};

}  // namespace quenrel
