#include "Engine/Platform/RobotSight.h"

#include "Engine/Base/Text.h"
#include "Engine/Scene/World.h"
#include "Engine/UI/Widgets.h"

namespace quenrel {

namespace {

using Nodes = std::span<Node* const>;

template <class IsMeant>
Node* YoungestVisible(Nodes nodes, const IsMeant& isMeant) {
    Node* found = nullptr;
    for (Node* node : nodes) {
        if (!node->IsActive()) continue;
        for (Node* candidate : {isMeant(*node) ? node : nullptr, YoungestVisible(node->Children(), isMeant)}) {
            if (candidate && (!found || candidate->InstanceId() > found->InstanceId())) found = candidate;
        }
    }
    return found;
}

// As it is read: without the marks that keep numbers in order between words from right to left.
std::string Read(const Label& label) { return ReplaceAll(label.GetText(), "\u200E", ""); }

bool Shows(const Node& node, const std::string& text, bool isExact) {
    const Label* label = node.Get<Label>();
    return label && (isExact ? Read(*label) == text : Read(*label).find(text) != std::string::npos);
}

// Rows stand directly in a list, or beside others that were made from the same template.
bool IsRow(const Node& node) {
    const Node* parent = node.Parent();
    if (!parent) return false;
    const ScrollView* list = parent->GetAbove<ScrollView>();
    if (list && list->Content() && &list->Content()->GetNode() == parent) return true;
    return node.Children().size() > 1 && std::ranges::any_of(parent->Children(), [&](const Node* other) {
               return other != &node &&
                      std::ranges::equal(node.Children(), other->Children(), {}, &Node::Name, &Node::Name);
           });
}

Node* NamedBelow(Node* root, const std::string& name) {
    return YoungestVisible(Nodes(&root, 1), [&](const Node& node) { return node.Name() == name; });
}

Node* RowAround(Node& node) {
    Node* row = &node;
    while (row && !IsRow(*row)) row = row->Parent();
    return row;
}

// The nearest of that name that is in the label's row. A row that stands alone in no list doesn't look like one, so
// there it is the nearest that is in no row at all.
Node* NamedBeside(Node& label, const std::string& name) {
    Node* row = RowAround(label);
    if (name.empty()) return row;
    for (Node* around = &label; around; around = around == row ? nullptr : around->Parent()) {
        if (Node* found = NamedBelow(around, name)) return row || !RowAround(*found) ? found : nullptr;
    }
    return nullptr;
}

}  // namespace

Node* RobotSight::Find(const std::string& name) {
    const auto& roots = World::Current().Roots();
    constexpr std::string_view kRow = "Row[";
    const size_t end = name.rfind(']');
    if (!name.starts_with(kRow) || end == std::string::npos) {
        return YoungestVisible(roots, [&](const Node& node) { return node.Name() == name; });
    }
    const std::string text = name.substr(kRow.size(), end - kRow.size());
    const std::string below = name.substr(std::min(end + 2, name.size()));
    // A banner or a field may show the same text as the row, and another row one that contains it.
    const auto isItsRow = [&](Node& node) { return Shows(node, text, true) && RowAround(node); };
    const bool isExact = YoungestVisible(roots, isItsRow) != nullptr;
    Node* label = YoungestVisible(roots, [&](Node& node) {
        return (isExact ? isItsRow(node) : Shows(node, text, false)) && NamedBeside(node, below);
    });
    return label ? NamedBeside(*label, below) : nullptr;
}

Node* RobotSight::FindText(Node& root, const std::string& text) {
    Node* exact = YoungestVisible(root.Children(), [&](const Node& node) { return Shows(node, text, true); });
    return exact ? exact : YoungestVisible(root.Children(), [&](const Node& node) { return Shows(node, text, false); });
}

std::optional<std::string> RobotSight::TextOf(const Node& node) {
    if (const InputField* field = node.Get<InputField>()) return field->GetText();
    if (const Label* label = node.GetBelow<Label>(false)) return Read(*label);
    return std::nullopt;
}

std::optional<double> RobotSight::ValueOf(const Node& node) {
    if (const Slider* slider = node.GetBelow<Slider>(false)) return slider->Value();
    if (const Toggle* toggle = node.GetBelow<Toggle>(false)) return toggle->IsOn();
    if (const Image* image = node.GetBelow<Image>(false)) return image->FillAmount();
    return std::nullopt;
}

}  // namespace quenrel
