#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

namespace quenrel {

class DrawnLine;
class Node;
class ReplayLineFactory;
struct LineDataForSave;

// Builds stored strokes once more, as finely as the device can, for a picture of them. They hang below a node of that
// name, which goes before the next frame is painted.
std::vector<std::shared_ptr<DrawnLine>> BuildLinesForPreview(std::span<const LineDataForSave> strokes,
                                                             const ReplayLineFactory& factory, const std::string& name);
// For the picture that is kept: equally fine on every device, and for as long as `parent` stays.
std::vector<std::shared_ptr<DrawnLine>> BuildLinesForSketchbook(std::span<const LineDataForSave> strokes,
                                                                const ReplayLineFactory& factory, Node& parent);

}  // namespace quenrel
