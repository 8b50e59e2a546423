// A picture in the world that a template can describe, with any number of poses of which one is shown:
//
//   <WorldSprite poses="DadiZaze/Art/RivalMage/Shot, DadiZaze/Art/RivalMage/Splash" layer="Layer01" order="2"/>
//
// All poses are kept ready at their natural size. So another one is there in the very frame in which it is asked for,
// and the node may squash, stretch and grow from nothing without a picture being made for each size.
#pragma once

#include "Engine/Base/Fields.h"
#include "Engine/Graphics/Renderer.h"
#include "Engine/Scene/FromText.h"

namespace quenrel {

class WorldSprite : public SpriteRenderer {
public:
    void ShowPose(size_t index);  // one that it doesn't have changes nothing

    FIELDS(_poses, _layer, _order)
    void OnCreated() override;
    const Mesh* GetMesh(float pixelsPerUnit) override;

protected:
    Vec2 ScaleOfPicture() const override { return {1, 1}; }

private:
    std::vector<std::shared_ptr<Sprite>> _poses;
    std::string _layer = "Default";
    int _order = 0;
};

}  // namespace quenrel
