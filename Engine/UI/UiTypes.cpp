/*
 * Makes the UI's components known by name and reads two attributes of nodes. A reader parses its
 * text once and returns a change that is applied to a node afterwards; null stands for text it
 * can't read. The names and attributes are known only once AddUiTypes has run.
 */
#include "Engine/UI/UiTypes.h"

#include "Engine/Scene/ComponentTypes.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Layout.h"
#include "Engine/UI/Placing.h"
#include "Engine/UI/Widgets.h"

namespace quenrel {

namespace {

// On a node that is being made: nothing there is awake yet.
Rectangle& RectangleOf(Node& node) {
    Rectangle* rectangle = Rectangle::Of(node);
    return rectangle ? *rectangle : node.AddAsleep<Rectangle>();
}

ComponentTypes::NodeChange ReadRect(std::string_view text) {
    if (text.empty()) {
        // An empty rect fills the parent, but only below a parent that has a place or a canvas;
        // elsewhere the node gets no rectangle from it.
        return [](Node& node) {
            const Node* parent = node.Parent();
            if (parent && (parent->Place() || parent->Get<Canvas>())) RectangleOf(node).FillParent();
        };
    }
    Placing placing;
    if (!FromText(text, placing)) return nullptr;
    // Captured by value, since the change outlives this call.
    return [placing](Node& node) { RectangleOf(node).SetPlace(placing); };
}

ComponentTypes::NodeChange ReadPivot(std::string_view text) {
    Vec2 pivot;
    // Unlike rect, an empty pivot has no meaning and is refused.
    if (text.empty() || !PivotFromText(text, pivot)) return nullptr;
    return [pivot](Node& node) { RectangleOf(node).MovePivot(pivot); };
}

}  // namespace

void AddUiTypes() {
    ComponentTypes::AddNodeAttribute("rect", ReadRect);
    ComponentTypes::AddNodeAttribute("pivot", ReadPivot);

    ComponentTypes::Add<Canvas>("Canvas");
    ComponentTypes::Add<Group>("Group");
    ComponentTypes::Add<Clip>("Clip");
    ComponentTypes::Add<Cover>("Cover");

    ComponentTypes::Add<Image>("Image");
    ComponentTypes::Add<Card>("Card");
    ComponentTypes::Add<Label>("Label");

    ComponentTypes::Add<Button>("Button");
    ComponentTypes::Add<Toggle>("Toggle");
    ComponentTypes::Add<Slider>("Slider");
    ComponentTypes::Add<InputField>("InputField");
    ComponentTypes::Add<Dropdown>("Dropdown");
    ComponentTypes::Add<ScrollView>("ScrollView");

    ComponentTypes::Add<LayoutElement>("LayoutElement");
    ComponentTypes::Add<RowLayout>("RowLayout");
    ComponentTypes::Add<GridLayout>("GridLayout");
    ComponentTypes::Add<FitContent>("FitContent");
}

}  // namespace quenrel
