/*
 * Walks the groups and paths of a step and gathers their splines, with the colour of the first
 * path. Collect goes down the tree, multiplies the transforms on the way and has CheckIsPlain turn
 * away what the game wouldn't show the same. Own and Inherited look up properties, the first on
 * one element, the second also on those around it. The first problem throws a DrawingError, and no
 * shapes come back.
 */
#include "Game/GuidedDrawing/Templates/SvgShapes.h"

#include <fmt/format.h>

#include "Engine/Base/Text.h"
#include "Engine/Scene/FromText.h"
#include "Game/GuidedDrawing/Templates/SvgPath.h"

namespace quenrel {

namespace {

constexpr int kDeepest = 16;

// What the element's style says, or else its attribute of that name.
std::string_view Own(pugi::xml_node element, const char* property) {
    std::string_view value = element.attribute(property).value();
    // Later rules overwrite earlier ones, and any rule overwrites the attribute. The last rule may
    // lack its semicolon, hence the min.
    for (std::string_view style = element.attribute("style").value(); !style.empty();) {
        const std::string_view rule = style.substr(0, style.find(';'));
        style.remove_prefix(std::min(rule.size() + 1, style.size()));
        const size_t colon = rule.find(':');
        if (colon != rule.npos && Trim(rule.substr(0, colon)) == property) value = rule.substr(colon + 1);
    }
    return Trim(value);
}

// Starts at the element itself and climbs to the top of the document, beyond the step too. Empty
// when nobody says anything.
std::string_view Inherited(pugi::xml_node element, const char* property) {
    for (; element; element = element.parent()) {
        const std::string_view value = Own(element, property);
        if (!value.empty() && value != "inherit") return value;
    }
    return {};
}

void CheckCovers(std::string_view property, std::string_view opacity) {
    float share = 0;
    // Not set counts as covering, and so does a share just below 1 such as 0.995; 0.9 throws.
    if (opacity.empty() || opacity == "100%" || (FromText(opacity, share) && share > 0.99f)) return;
    throw DrawingError(fmt::format("its paint has to cover, but its {} is {}", property, opacity));
}

// Collect calls this on each group and path as it goes down, so looking at the element's own
// values is enough within the step.
void CheckIsPlain(pugi::xml_node element) {
    CheckCovers("opacity", Own(element, "opacity"));
    if (Own(element, "display") == "none" || Own(element, "visibility") == "hidden") {
        throw DrawingError("it is hidden, or a part of it is");
    }
    for (const char* property : {"clip-path", "mask"}) {
        const std::string_view value = Own(element, property);
        if (!value.empty() && value != "none") throw DrawingError(fmt::format("a brush knows no {}", property));
    }
    // Own prefers the style, so a difference means that a style sets another transform. Collect
    // reads only the attribute and would miss it.
    if (Own(element, "transform") != Trim(element.attribute("transform").value())) {
        throw DrawingError("a transform is an attribute, not a style");
    }
}

Color ReadPaint(pugi::xml_node path, bool isFilled) {
    // The other paint is the second choice: a shape to colour in with fill "none" and a stroke of
    // #FFA23F gets the stroke's colour.
    for (const std::string name : {isFilled ? "fill" : "stroke", isFilled ? "stroke" : "fill"}) {
        const std::string_view paint = Inherited(path, name.c_str());
        if (paint.empty() || paint == "none") continue;
        const std::optional<Color> color = ParseColor(paint);
        if (!color) throw DrawingError(fmt::format("its paint has to be one colour like #FFA23F, not {}", paint));
        const std::string opacity = name + "-opacity";
        CheckCovers(opacity, Inherited(path, opacity.c_str()));
        return *color;
    }
    throw DrawingError("its first path has no paint");
}

void Collect(pugi::xml_node element, const Affine& outer, int depth, bool areFilled, SvgShapes& shapes) {
    const std::string_view kind = element.name();
    if (kind == "title" || kind == "desc") return;
    if (kind != "g" && kind != "path") {
        throw DrawingError(fmt::format("a step has paths, and nothing else: turn its <{}> into one", kind));
    }
    // The step itself is at depth 0. The limit also bounds the recursion.
    if (depth > kDeepest) throw DrawingError("it has too many groups within each other");
    CheckIsPlain(element);
    const Affine transform = outer * ReadSvgTransform(element.attribute("transform").value());
    if (kind == "g") {
        for (const pugi::xml_node child : element.children()) Collect(child, transform, depth + 1, areFilled, shapes);
        return;
    }
    shapes.splines.push_back(SplineFromSvgPath(element.attribute("d").value(), transform));
    if (areFilled && !shapes.splines.back().IsClosed())
        throw DrawingError("a shape to colour in has to be closed with Z");
    // True only right after the first path in document order; the paints of later paths aren't
    // read.
    if (shapes.splines.size() == 1) shapes.color = ReadPaint(element, areFilled);
}

}  // namespace

SvgShapes ReadSvgShapes(pugi::xml_node step, bool areFilled) {
    SvgShapes shapes;
    Collect(step, {}, 0, areFilled, shapes);
    // Past this check the colour is set as well, since the first spline brings it.
    if (shapes.splines.empty()) throw DrawingError("it has no path");
    return shapes;
}

}  // namespace quenrel
