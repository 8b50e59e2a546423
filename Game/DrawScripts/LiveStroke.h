// The scene object of a stroke that is being drawn, and the record of it once it is finished.
#pragma once

#include <memory>

namespace quenrel {

class DrawnLine;
class LineMeshRenderer;
class Node;
struct LineRuntimeSettings;

LineMeshRenderer& MakeLiveStroke(Node& parent, const LineRuntimeSettings& settings, int sortingOrder);

// The stroke must have its final line. From here on its effect runs, if it has one. `startTime` is real time.
std::shared_ptr<DrawnLine> RecordStroke(LineMeshRenderer& stroke, const LineRuntimeSettings& settings,
                                        double startTime);

}  // namespace quenrel
