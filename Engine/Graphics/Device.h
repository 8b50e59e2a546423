// The drawing of a frame. Everything about OpenGL ES stays in this folder.
#pragma once

#include "Engine/Graphics/Bitmap.h"

namespace quenrel {

// Needs the window's context to be current. Without a device textures, meshes and cameras still work, unseen.
struct Graphics {
    static void Start();
    static void Stop();
    static bool IsRunning();

    // Clears the screen's picture and draws the world through every active camera, in the order of their age.
    static void PaintWorld();
    // The picture so far; row 0 at the bottom.
    static Rgba8 ReadPixel(int x, int y);
    static Bitmap ReadPicture();
};

}  // namespace quenrel
