#include "Game/Tools/Splines/DrawingFile.h"

#include <sstream>

#include <fmt/format.h>

#include "Engine/Base/Text.h"
#include "Game/GuidedDrawing/Templates/DrawingTemplate.h"
#include "Game/GuidedDrawing/Templates/SvgShapes.h"
#include "Game/Tools/Splines/Knots.h"

namespace quenrel {

namespace {

constexpr float kSame = 1e-4f;          // world units: the last digit that is written
constexpr size_t kStepsWithLayer = 17;  // later lines get no layer by themselves

void CheckLoads(const Path& path, const std::string& svg) {
    try {
        DrawingTemplate(path.string(), svg);
    } catch (const DrawingError& error) {
        throw DrawingError(fmt::format("{}: {}", path.string(), error.what()));
    }
}

// The game gives a straight piece tangents of a third of it. They would bend it once a knot has moved.
Spline WithoutTangentsOnLines(const Spline& spline) {
    std::vector<Knot> knots = GetSplineKnots(spline);
    for (size_t i = 0; i < knots.size() - !spline.IsClosed(); ++i) {
        Knot &from = knots[i], &to = knots[(i + 1) % knots.size()];
        const Vec3 third = (to.position - from.position) / 3;
        if (Distance(from.tangentOut, third) < kSame && Distance(to.tangentIn, -third) < kSame) {
            from.tangentOut = to.tangentIn = {};
        }
    }
    return Spline(std::move(knots), spline.IsClosed());
}

std::string PointText(Vec3 world) {
    const Vec2 point = WorldToDrawing(world);
    const auto rounded = [](float v) { return std::round(v * 100.0) / 100 + 0.0; };  // + 0: never "-0"
    return fmt::format("{} {}", rounded(point.x), rounded(point.y));
}

std::string PathText(const Spline& spline) {
    const std::span<const Knot> knots = spline.Knots();
    if (knots.empty()) return {};
    std::string text = "M" + PointText(knots[0].position);
    for (size_t i = 0; i < knots.size() - !spline.IsClosed(); ++i) {
        const Knot &from = knots[i], &to = knots[(i + 1) % knots.size()];
        if (from.tangentOut != Vec3() || to.tangentIn != Vec3()) {
            text += fmt::format(" C{} {} {}", PointText(from.position + from.tangentOut),
                                PointText(to.position + to.tangentIn), PointText(to.position));
        } else if (Distance(from.position, to.position) >= kSame) {
            text += " L" + PointText(to.position);
        }
    }
    return spline.IsClosed() ? text + " Z" : text;
}

void Set(pugi::xml_node element, const char* name, const std::string& value) {
    (element.attribute(name) ? element.attribute(name) : element.append_attribute(name)).set_value(value.c_str());
}

}  // namespace

DrawingFile::DrawingFile() {
    _document.load_string(R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 2000 1000"/>)");
}

DrawingFile::DrawingFile(const Path& path) {
    const std::string svg = Files::Read(path);
    CheckLoads(path, svg);
    _document.load_buffer(svg.data(), svg.size(), pugi::parse_full);
}

std::vector<std::string> DrawingFile::StepIds() const {
    std::vector<std::string> ids;
    for (const pugi::xml_node group : _document.child("svg").children("g"))
        ids.push_back(group.attribute("id").value());
    return ids;
}

SplineContainer& DrawingFile::Step(const std::string& id) const {
    if (!HasStep(id)) throw DrawingError(fmt::format("There is no step {} among {}", id, fmt::join(StepIds(), ", ")));
    auto& container = Node::Create(id).Add<SplineContainer>();
    for (const Spline& spline : ReadSvgShapes(Group(id), false).splines) {
        container.splines.push_back(WithoutTangentsOnLines(spline));
    }
    return container;
}

SplineContainer& DrawingFile::PlacedStep(const std::string& id) const {
    SplineContainer& container = Step(id);
    const Affine transform = ReadSvgTransform(Group(id).attribute("transform").value());
    container.GetNode().SetPosition(DrawingToWorld(transform.Point(WorldToDrawing({}))));
    TransformKnots(container.splines, container.GetNode().ToWorld().Inverse());
    return container;
}

void DrawingFile::Store(const std::string& id, const SplineContainer& container, const StepLook& look) {
    std::vector<Spline> splines = container.splines;
    TransformKnots(splines, container.GetNode().ToWorld());

    const pugi::xml_node group = HasStep(id) ? Group(id) : AddGroup(id, look);
    for (const pugi::xpath_node& moved : group.select_nodes("descendant-or-self::*[@transform]")) {
        moved.node().remove_attribute("transform");
    }
    // The paths that are there keep their paint, and further ones get that of the last.
    const pugi::xpath_node_set paths = group.select_nodes("descendant::path");
    pugi::xml_node path;
    for (size_t i = 0; i < splines.size(); ++i) {
        path = i < paths.size() ? paths[i].node() : path.parent().insert_copy_after(path, path);
        if (i >= paths.size()) path.remove_attribute("id");
        Set(path, "d", PathText(splines[i]));
    }
    for (size_t i = splines.size(); i < paths.size(); ++i) paths[i].parent().remove_child(paths[i].node());
}

void DrawingFile::Save(const Path& path) const {
    std::ostringstream svg;
    _document.save(svg, "  ", pugi::format_indent | pugi::format_no_declaration);
    CheckLoads(path, svg.str());
    // Closed as authors close them, so that lines without a change stay the same.
    Files::WriteAtomically(std::filesystem::absolute(path), ReplaceAll(svg.str(), " />", "/>"));
}

pugi::xml_node DrawingFile::Group(const std::string& id) const {
    return _document.child("svg").find_child_by_attribute("g", "id", id.c_str());
}

pugi::xml_node DrawingFile::AddGroup(const std::string& id, const StepLook& look) {
    const std::vector<std::string> earlier = StepIds();
    pugi::xml_node svg = _document.child("svg");
    pugi::xml_node group = earlier.empty() ? svg.append_child("g") : svg.insert_child_after("g", Group(earlier.back()));
    Set(group, "id", id);
    Set(group, "data-hint", look.isMesh ? "mesh" : "line");
    if (earlier.size() >= kStepsWithLayer) Set(group, "data-layer", look.isMesh ? "Layer18" : "Layer35");

    const pugi::xml_node path = group.append_child("path");
    Set(path, "d", "");
    Set(path, "fill", look.isMesh ? look.color : "none");
    if (look.isMesh) return group;
    Set(path, "stroke", look.color);
    Set(path, "stroke-width", "20");
    Set(path, "stroke-linecap", "round");
    Set(path, "stroke-linejoin", "round");
    return group;
}

}  // namespace quenrel
