// Draws what a camera sees of the world, and keeps what has dried as pictures.
//
// A renderer that changes is wet: it is drawn in every frame that touches it. One that hasn't changed for a moment is
// dry. Neighbours in the drawing order that are dry become one picture, so there is one picture below and one above a
// live stroke. A picture stays where it was split: the next stroke begins at the same place. It is mended where
// something left it or came in between, and grows by whatever dries on top. While the camera moves, the pictures move,
// turn and scale with it; once it rests, they are drawn sharp. So do the parts of a drawing that is alive, when they
// have so much paint on them that it would take too long to draw them in every frame.
//
// Pictures are made as far as each frame has time for it. Where one isn't ready, the strokes themselves are drawn, and
// coarser if that would take too long: they get sharp once they rest.
#pragma once

#include "Engine/Graphics/Painting/Damage.h"

namespace quenrel {

class Camera;
class Renderer;
class Surface;
struct View;

class WorldPainter {
public:
    static void Add(Renderer& renderer);
    static void Remove(Renderer& renderer);
    static void Stop();          // forgets everything that lives on the device
    static void DropPictures();  // their strokes themselves are drawn until there are new ones

    // The screen's part. Looks for changes once a frame, then paints any part into the present target.
    static void AddChanges(Damage& damage);
    // With all parts that are about to be painted, before they are. Adds some that can be sharp by now.
    static void Prepare(Damage& damage);
    static void Paint(const Rect& part);
    static bool WillBeSharper();  // in the next frames, if nothing moves
    static bool Glows();          // the main camera does
    static const View& GetView();

    // One picture of the strokes themselves.
    static void Capture(const Camera& camera, Surface& surface, bool isOnTop);
};

}  // namespace quenrel
