// The drawing of a frame. Everything about OpenGL ES stays in this folder.
#pragma once

#include <span>

#include "Engine/Base/Math.h"
#include "Engine/Graphics/Bitmap.h"

namespace quenrel {

// Needs the window's context to be current. Without a device textures, meshes and cameras still work, unseen.
struct Graphics {
    // Some windows keep the picture from frame to frame: then it is drawn right there.
    static void Start(bool windowKeepsPicture = false);
    static void Stop();
    static bool IsSoftware();  // no graphics card: the processor draws. Known before the start.

    // Draws what the main camera sees and the Overlay over it, but only where the screen changed since the last call.
    // Gives the rectangles that were drawn, in whole pixels; none when nothing changed and nothing need be presented.
    static std::span<const Rect> Paint();

    // The window has lost what it showed: the next Paint draws and gives all of it.
    static void PaintAll();
    // Some graphics cards lose pictures that were drawn, though not those that were loaded, while the machine sleeps,
    // shows a text console or gets another display. This draws all of them anew in the next frames. Paint sees by
    // itself that it has slept.
    static void DrawAnew();
    // The desktop does something of that kind, and may go on: where there is a card, it draws anew now, and once more
    // when that is over.
    static void DoubtPictures();
    // Copies the picture into a window that doesn't keep it, before it is shown.
    static void CopyToWindow();

    // The picture so far; row 0 at the bottom.
    static Rgba8 ReadPixel(int x, int y);
    static Bitmap ReadPicture();
};

}  // namespace quenrel
