#pragma once

#include "Engine/UI/Graphic.h"

namespace quenrel {

class AvatarLayeredPreviewView;
class Cutout;

// The image of one layer of an avatar. A cutout is shown at its place in the avatar's box, and only its paint takes the
// colour; any other sprite is shown as by a plain image.
class AvatarLayerImage : public Image {
public:
    // Asks the workers for its picture; true when there is nothing to wait for.
    bool Ask(float pixelsPerUnit) const { return AskFor(GetSprite().get(), pixelsPerUnit); }
    bool AskFor(const Sprite* sprite, float pixelsPerUnit) const;  // the same for one that it may show next

    void OnCreated() override;

protected:
    void Fill(UiMesh& mesh, float pixelsPerUnit) override;
    bool LooksDifferent() const override;
    Color Tint() const override;

private:
    const Cutout* AsCutout() const;
    bool IsPortrait() const;
    Rect Box() const;  // where the avatar's whole box would be
    Vec2 PixelsOf(const Cutout& cutout, float pixelsPerUnit) const;
    Sprite::View ViewOf(const Cutout& cutout) const;

    Ref<AvatarLayeredPreviewView> _preview;
    float _canvasScale = 1;
    Sprite::View _filledView;
    Color _filledColor;
};

}  // namespace quenrel
