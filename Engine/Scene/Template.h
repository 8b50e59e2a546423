// Screens and scenes are data: XML files below Resources/, from which nodes with their components are made.
//
//   <node name="DrawingHUD" style="FullScreen">
//       <DrawingHUD holdSeconds="0.99"/>
//       <node name="NextButton" style="RoundButton SunButton" rect="right bottom 152 152 -32 32">
//           <node name="Icon" style="Icon"><Image sprite="UI/Icons/Next"/></node>
//       </node>
//   </node>
//
// One rule: `node` makes a node, every other element is a component of the node it stands in. Attributes are the
// component's FIELDS, written without a leading underscore. A field that refers to a node or component is filled with
// the node of that name below the component's node (`_nextButton` with "NextButton"), or above and beside it when there
// is none below, and stays none when there is no such node at all.
//
// `style` names entries of Resources/UI/Styles.xml, which hold the same kind of elements; several are laid over each
// other, and what the node itself says comes last. `template="UI/Parts/Slider"` puts another template's root in place of
// the node. <template name="Row"> inside a screen isn't made with it: the component's field `_row` (a TemplateRef)
// gets it, to be made as often as needed.
//
// Attributes of a node: name, active, position, rotation, scale, renderLayer. `rect` and what else belongs to the UI are
// attributes that higher folders add (see NodeAttributes).
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Base/Color.h"
#include "Engine/Base/Fields.h"
#include "Engine/Base/Math.h"
#include "Engine/Scene/Node.h"

namespace quenrel {

// Reads a value from an attribute's text; false when it makes no sense. Folders add overloads for their own types
// (a sprite by its key, an enumeration by its names), found by the type's namespace.
bool FromText(std::string_view text, bool& value);
bool FromText(std::string_view text, int& value);
bool FromText(std::string_view text, float& value);
bool FromText(std::string_view text, std::string& value);
bool FromText(std::string_view text, Vec2& value);  // "1 2", or "1" for both
bool FromText(std::string_view text, Vec3& value);
bool FromText(std::string_view text, Color& value);  // "#FFC933", or a name from Resources/UI/Colors.json

class Template;
using TemplateRef = std::shared_ptr<const Template>;

// The component types that templates may name. Each folder has a function that adds its own, called at start.
struct ComponentTypes {
    template <class T>
    static void Add(std::string name);  // defined in ComponentTypes.h

    // A further attribute of <node>, such as the UI's `rect`.
    static void AddNodeAttribute(std::string name, std::function<bool(Node&, std::string_view text)> apply);
};

class Template {
public:
    // By key; none when there is no such file. A damaged one is one log line that names the file and line, and none.
    static TemplateRef Load(const std::string& key);

    // A fresh copy, at the scene's root or below a parent with the template's local layout. All its components are
    // created and enabled when this returns, if it is visible there.
    Node& Instantiate(Node* parent = nullptr) const;
    // The same, giving the component of the root that the caller works with; none when the root has no such component.
    template <class T>
    T* Instantiate(Node* parent = nullptr) const {
        return Instantiate(parent).template Get<T>();
    }
    // Whether the root has this component (or one derived from it), without making anything.
    template <class T>
    bool Has() const;

    const std::string& Key() const;

    // For the test that reads every template: unknown words, values that make no sense, and fields left without a node.
    static std::vector<std::string> Check(const std::string& key);

    ~Template();

private:
    struct Element;
    Template();
    std::unique_ptr<Element> _root;
    std::string _key;
};

}  // namespace quenrel
