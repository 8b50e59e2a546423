// The drawing of a frame. Everything about OpenGL ES stays in this folder.
#pragma once

#include <span>

#include "Engine/Base/Math.h"
#include "Engine/Graphics/Bitmap.h"

namespace quenrel {

// Needs the window's context to be current. Without a device textures, meshes and cameras still work, unseen.
struct Graphics {
    static void Start();
    static void Stop();
    static bool IsRunning();

    // Draws what the main camera sees and the Overlay over it, but only where the screen changed since the last call.
    // Gives the rectangles that were drawn, in whole pixels; none when nothing changed and nothing need be presented.
    static std::span<const Rect> Paint();

    // The picture so far; row 0 at the bottom.
    static Rgba8 ReadPixel(int x, int y);
    static Bitmap ReadPicture();
};

}  // namespace quenrel
