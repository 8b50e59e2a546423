// Neighbours that move together, as one picture that moves in their place. To draw a part of a drawing anew in every
// frame while it is alive would take too long, once it has much paint on it.
#pragma once

#include "Engine/Graphics/Painting/Strips.h"

namespace quenrel {

class MovingPicture {
public:
    // Neighbours in the drawing order, back to front, below one node. Changed only by the painter, in every frame.
    std::vector<const Item*> items;

    // Brings the picture up to date with them and makes it as sharp as it should be, over several frames where that
    // takes more work than one has to spare.
    void Update(const View& view, bool halfFloat, float& spareWork);
    bool IsReady(const View& view) const;  // else the items have to be drawn themselves
    void Paint(const View& view, const Rect& part) const;

private:
    struct Sheet {
        std::unique_ptr<Surface> surface;
        // All of this is as it was when the sheet was begun.
        View view;
        Vec2 sharpness;  // pixels to a unit below the node
        Bounds content;  // in the world
        Mat4 fromPose;   // from the world to below the node
        std::vector<uint64_t> inks;
    };

    const Mat4& Pose() const;  // of the node that moves
    Vec2 SharpnessIn(const View& view) const;
    bool Shows(const Sheet& sheet, const View& view, float blur) const;
    void BeginNext(const View& view, bool halfFloat);

    Sheet _sheet;
    Sheet _next;     // will take its place
    Strips _strips;  // to be drawn on that
};

}  // namespace quenrel
