/*
 * Maps step indices to the nodes that hold the steps' strokes. A lookup tries the map first and
 * then the children by name, so a node that was made elsewhere is found too; a rebuild fills the
 * map from the names alone.
 */
#include "Game/GuidedDrawing/Session/DrawnStepsContainer.h"

#include <charconv>

#include <fmt/format.h>

#include "Engine/Base/Text.h"

namespace quenrel {

namespace {
constexpr std::string_view kRootName = "Step_";
}

Node* DrawnStepsContainer::GetStepRoot(int stepIndex) {
    Ref<Node>& root = _stepRoots[stepIndex];
    if (!root) root = GetNode().FindChild(fmt::format("{}{:02}", kRootName, stepIndex));
    if (root) return root.Get();
    // The [] above has put in an empty entry, which StepCount would count as a step.
    _stepRoots.erase(stepIndex);
    return nullptr;
}

Node* DrawnStepsContainer::GetOrCreateStepRoot(int stepIndex) {
    if (Node* root = GetStepRoot(stepIndex)) return root;
    Node& root = Node::Create(fmt::format("{}{:02}", kRootName, stepIndex), &GetNode());
    _stepRoots[stepIndex] = root;
    return &root;
}

// The map is sorted by index, so step 7 comes before step 12 even if it was made later. Entries
// without a node are left out.
std::vector<Node*> DrawnStepsContainer::GetOrderedStepRoots() const {
    std::vector<Node*> roots;
    for (const auto& [index, root] : _stepRoots) {
        if (root) roots.push_back(root.Get());
    }
    return roots;
}

void DrawnStepsContainer::RebuildFromHierarchy() {
    _stepRoots.clear();
    for (Node* child : GetNode().Children()) {
        if (const std::optional<int> index = TryParseStepRootIndex(child->Name())) _stepRoots[*index] = child;
    }
}

std::optional<int> DrawnStepsContainer::TryParseStepRootIndex(std::string_view name) {
    if (!StartsWith(name, kRootName)) return std::nullopt;
    int index = 0;
    const char* const end = name.data() + name.size();
    const auto [rest, error] = std::from_chars(name.data() + kRootName.size(), end, index);
    // The number must reach to the end of the name: "Step_005" gives 5, while "Step_" and
    // "Step_5x" give nothing.
    if (error != std::errc() || rest != end) return std::nullopt;
    return index;
}

}  // namespace quenrel
