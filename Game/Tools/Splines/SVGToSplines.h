// Turns the paths of any SVG text into splines: a child with a container for each. A unit stays a unit, y turns up.
//
// The game's own reader (SvgPath.h) takes a path whole or not at all. This one logs what it can't read, and goes on.
#pragma once

#include <string>
#include <string_view>

#include "Game/GuidedDrawing/Hints/SplineContainer.h"

namespace quenrel {

class SVGToSplines : public Component {
public:
    std::string svgContent;

    void ParseAndGenerateSplines();  // in place of those of an earlier run

private:
    void RemoveAllSplineContainers();
    void ParseSvg(std::string_view svg);
};

}  // namespace quenrel
