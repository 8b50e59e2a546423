// Where a recording of one part may draw. Each place on the page belongs to the part that is nearest, but for a little
// room around each: so nobody draws over the part of the child who plays, and no two recordings draw in one place.
#pragma once

#include <vector>

#include "Game/GuidedDrawing/Scoring/CellIndex.h"

namespace quenrel {

class DrawingTemplate;

class PartGround {
public:
    explicit PartGround(const DrawingTemplate& own) { _own.Add(own); }

    void AddOther(const DrawingTemplate& part) { _others.Add(part); }
    // This near to the own part everything is allowed, for hands that don't stop at an edge.
    bool MayDrawAt(Vec2 place, float room) const;

private:
    // What the lines and shapes of a part's steps enclose, and what lies near them.
    class Area {
    public:
        void Add(const DrawingTemplate& part);
        bool Has(Vec2 place, float reach) const;

    private:
        struct Edge {
            Vec2 from, to;
        };
        struct Shape {
            Rect box;
            std::vector<Vec2> corners;
        };
        CellIndex<Edge> _edges{1};
        std::vector<Shape> _shapes;
    };

    Area _own, _others;
};

}  // namespace quenrel
