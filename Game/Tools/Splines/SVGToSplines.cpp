/*
 * Looks for path tags by plain text search, without an XML parser, and makes a child node with one
 * spline for each that has path data. A run first removes the direct children that hold a
 * container, then walks through svgContent from tag to tag. PathData takes the data out of a tag
 * and ExtractCurvesFromPath makes the spline.
 */
#include "Game/Tools/Splines/SVGToSplines.h"

#include <fmt/format.h>

#include "Engine/Base/Log.h"
#include "Engine/Scene/Node.h"
#include "Game/Tools/Splines/PathImport.h"

namespace quenrel {

namespace {

constexpr size_t kNowhere = std::string_view::npos;

size_t Find(std::string_view text, std::string_view lowerCase, size_t from) {
    // Only the text is lowered, so what is searched for has to be in lower case already. The
    // result counts from the start of the whole text, not from where the search began.
    const auto found =
        std::ranges::search(text.substr(from), lowerCase, {}, [](unsigned char c) { return std::tolower(c); });
    return found.empty() ? kNowhere : static_cast<size_t>(found.begin() - text.begin());
}

std::optional<std::string_view> PathData(std::string_view tag) {
    for (size_t at = 0; (at = Find(tag, "d=", at)) != kNowhere; ++at) {
        // The tag starts with "<path", so a match has at least that before it and at - 1 is in
        // range.
        if (!std::isspace(static_cast<unsigned char>(tag[at - 1]))) continue;  // the end of id=
        const std::string_view quoted = tag.substr(at + 2);
        if (!quoted.starts_with('"') && !quoted.starts_with('\'')) continue;
        // The value ends at the same kind of quote that opened it; the other kind may stand
        // inside.
        const size_t end = quoted.find(quoted[0], 1);
        if (end != kNowhere) return quoted.substr(1, end - 1);
    }
    return std::nullopt;
}

}  // namespace

void SVGToSplines::ParseAndGenerateSplines() {
    RemoveAllSplineContainers();
    ParseSvg(svgContent);
    LogInfo("Spline generation completed.");
}

void SVGToSplines::RemoveAllSplineContainers() {
    // A copy, as destroying a child changes the list that is walked.
    const std::vector<Node*> children(GetNode().Children().begin(), GetNode().Children().end());
    for (Node* child : children) {
        if (child->Get<SplineContainer>()) child->Destroy();
    }
}

void SVGToSplines::ParseSvg(std::string_view svg) {
    bool hasPaths = false;
    for (size_t at = 0; (at = Find(svg, "<path", at)) != kNowhere; ++at) {
        // For a tag that is never closed the length is huge, and substr cuts it to the rest of the
        // text.
        const std::optional<std::string_view> data = PathData(svg.substr(at, svg.find('>', at) - at));
        if (!data) continue;
        hasPaths = true;
        LogInfo(fmt::format("Processing path: {}", *data));
        // The tag's offset in the text makes the name unique within one SVG.
        Node& child = Node::Create(fmt::format("SplineContainer_{}", at), &GetNode());
        child.Add<SplineContainer>().splines = {ExtractCurvesFromPath(*data)};
    }
    if (!hasPaths) LogError("No <path> tags found in the SVG content.");
}

}  // namespace quenrel
