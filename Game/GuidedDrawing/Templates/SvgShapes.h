// The paths of a step as a drawing program leaves them: in groups, moved by transforms, painted by styles. Whatever
// would make the picture show something else than the game gets is a DrawingError.
#pragma once

#include <pugixml.hpp>
#include <vector>

#include "Engine/Base/Color.h"
#include "Engine/Spline/Spline.h"

namespace quenrel {

struct SvgShapes {
    std::vector<Spline> splines;
    Color color;  // of the first path
};

// Of a path with both paints, shapes to colour in take the fill and lines the stroke.
SvgShapes ReadSvgShapes(pugi::xml_node step, bool areFilled);

}  // namespace quenrel
