// Holds the strokes of a drawing, those of each step below a node of their own: "Step_00", "Step_01" ...
#pragma once

#include <map>
#include <optional>
#include <string_view>
#include <vector>

#include "Engine/Scene/Node.h"

namespace quenrel {

class DrawnStepsContainer : public Component {
public:
    Node* GetOrCreateStepRoot(int stepIndex);
    Node* GetStepRoot(int stepIndex);  // none when there is no such step
    std::vector<Node*> GetOrderedStepRoots() const;
    int StepCount() const { return static_cast<int>(_stepRoots.size()); }
    void RebuildFromHierarchy();

    static std::optional<int> TryParseStepRootIndex(std::string_view name);

private:
    std::map<int, Ref<Node>> _stepRoots;
};

}  // namespace quenrel
