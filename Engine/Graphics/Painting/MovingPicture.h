// Neighbours that move together, as one picture that moves in their place. To draw a part of a drawing anew in every
// frame while it is alive would take too long, once it has much paint on it.
#pragma once

#include "Engine/Graphics/Painting/Item.h"

namespace quenrel {

class MovingPicture {
public:
    // Neighbours in the drawing order, back to front, below one node. Changed only by the painter, in every frame.
    std::vector<const Item*> items;

    // Brings the picture up to date with them, and makes it as sharp as it should be. One that may wait is drawn over
    // several frames when this one has no work to spare. True when it is whole.
    bool Update(const View& view, bool halfFloat, bool mayWait, float& spareWork);
    void Paint(const View& view, const Rect& part) const;

private:
    bool IsOf(const View& view, bool halfFloat) const;
    void Begin(const View& view, bool halfFloat);
    const Mat4& Pose() const;  // of the node that moves
    Vec2 SharpnessIn(const View& view) const;

    std::unique_ptr<Surface> _surface;
    // All of this is as it was when the picture was drawn.
    View _view;
    Vec2 _sharpness;  // pixels to a unit below the node
    Bounds _content;  // in the world
    Mat4 _fromPose;   // from the world to below the node
    std::vector<uint64_t> _inks;
    size_t _drawn = 0;  // so many of them
};

}  // namespace quenrel
