// Looks at the world from the front: along +z, without perspective.
#pragma once

#include <memory>

#include "Engine/Base/Fields.h"
#include "Engine/Base/Math.h"
#include "Engine/Graphics/Bitmap.h"
#include "Engine/Scene/Component.h"

namespace quenrel {

class Surface;

// The picture that is shown, in real pixels; the origin is at the bottom left.
struct Screen {
    static int Width();
    static int Height();
    static Vec2 Size() { return {static_cast<float>(Width()), static_cast<float>(Height())}; }
    static Rect SafeArea();
    // What cameras and canvases fill from top to bottom: all of the screen's height from 4:3 on. On a narrower screen
    // it is that of 4:3, so that world and UI shrink together, and have room to spare above and below.
    static float FittedHeight();
    static void Set(int width, int height, Rect safeArea);  // the window's part; all cameras follow
};

class RenderTarget {
public:
    RenderTarget(int width, int height);
    ~RenderTarget();
    int Width() const { return _width; }
    int Height() const { return _height; }
    Bitmap Read() const;
    bool IsDoubtful() const;  // it may have lost what was drawn on it: see Graphics::DrawAnew

private:
    friend class Camera;
    int _width, _height;
    std::unique_ptr<Surface> _surface;  // none without a device
};

// The screen shows what the main camera sees. Others, switched off or on, are there to Render pictures.
class Camera : public Component {
public:
    float orthographicSize = 5;  // half of Screen::FittedHeight, or of a target's height, in world units
    Color background{1, 1, 1, 1};
    uint32_t cullingMask = ~0u;  // bits are render layers
    bool isMain = false;         // what Camera::Main finds
    bool glow = false;           // colours above 1 shine
    FIELDS(orthographicSize, background, cullingMask, isMain, glow)

    static Camera* Main();  // of the current scene; the youngest when a scene change leaves two

    void OnEnabled() override;
    void OnDisabled() override;

    float Aspect() const;  // of the screen's width to its fitted height: what a fit by orthographicSize reckons with
    Vec3 ScreenToWorld(Vec2 pixel, float z = 0) const;
    Vec2 WorldToScreen(Vec3 world) const;
    float WorldUnitsPerPixel() const { return 2 * orthographicSize / Screen::FittedHeight(); }
    // The view is -1 .. 1 on both axes: the screen's, or that of a picture of this shape.
    Mat4 ToClip() const;
    Mat4 ToClip(float aspect) const;

    // One picture of the world as it is now, without the UI, whatever the screen shows. It can go onto what the target
    // has already, from the same place and with the same glow.
    void Render(RenderTarget& target, bool isOnTop = false) const;
};

}  // namespace quenrel
