#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

namespace quenrel {

class DrawnLine;
class ReplayLineFactory;
struct LineDataForSave;

// Builds stored strokes once more, as finely as the device can, for a picture of them. They hang below a node of that
// name, which goes before the next frame is painted.
std::vector<std::shared_ptr<DrawnLine>> BuildLinesForPreview(std::span<const LineDataForSave> strokes,
                                                             const ReplayLineFactory& factory, const std::string& name);

}  // namespace quenrel
