// Screens and scenes are data: XML files below Resources/, from which nodes with their components are made.
//
//   <node name="GroupPreviewHUD" style="FullScreen">
//       <GroupContentMediator/>
//       <node name="BackButton" style="RoundButton" rect="left top 112 112 44 -36">
//           <node name="Icon" style="Icon"><Image sprite="UI/Icons/Back"/></node>
//       </node>
//   </node>
//
// One rule: `node` makes a node, every other element is a component of the node it stands in. Attributes are the
// component's FIELDS, written without a leading underscore; enumerations by name, lists with commas.
//
// A field that refers to a node or component is filled with the node of that name below the component's node
// (`_backButton` with "BackButton"), or above and beside it when there is none below, and stays none when there is no
// such node in the template. backButton="Home" names another node, backButton="" none on purpose. A list of such
// references (`_tabs`) gets the children of the node of that name ("Tabs") that have the component, in order.
//
// `style` names entries of Resources/UI/Styles.xml, which hold the same kind of elements:
//
//   <styles>
//       <style name="RoundButton" rect="112 112"><Card radius="-1"/><Button/></style>
//       <style name="SunButton" style="PaperButton"><Card paint="Sun"/></style>
//   </styles>
//
// template="UI/Parts/Slider" puts another template's root in place of the node. All these are laid over each other: the
// other template, then the styles in their order, then what the node itself says. Components of one type become one,
// child nodes of one name too.
//
// <template name="Row"> inside a screen isn't made with it: the component's field `_row` (a TemplateRef) gets it, to be
// made as often as needed. row="UI/Parts/Row" gives it a template with a file of its own.
//
// Attributes of a node: name, active, position, rotation ("45" turns about z), scale, renderLayer. `rect` and what else
// belongs to the UI are attributes that higher folders add.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Base/Fields.h"
#include "Engine/Scene/FromText.h"
#include "Engine/Scene/Node.h"

namespace quenrel {

class Template;
struct TemplateElement;
using TemplateRef = std::shared_ptr<const Template>;
bool FromText(std::string_view key, TemplateRef& value);

// What templates may say. Each folder has a function that adds its own, called at start; adding again changes nothing.
struct ComponentTypes {
    template <class T>
    static void Add(std::string name);  // defined in ComponentTypes.h

    // A further attribute of <node>, such as the UI's `rect`. `read` turns its text into what is done to each new node
    // before its components are added (those it adds itself are best added asleep); none when the text makes no sense.
    // Nodes without the attribute are read too, with an empty text. Applied in the order in which they were added here.
    using NodeChange = std::function<void(Node&)>;
    static void AddNodeAttribute(std::string name, std::function<NodeChange(std::string_view text)> read);
};

class Template {
public:
    // By key; none when there is no such file. A damaged one is one log line that names the file and line, and none;
    // unknown words and values that make no sense are one log line each. Kept until the next scene is loaded.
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
    bool Has() const {
        for (const Component* component : RootComponents()) {
            if (dynamic_cast<const T*>(component)) return true;
        }
        return false;
    }

    const std::string& Key() const { return _key; }

    // For the test that reads every template: unknown words, values that make no sense, and fields left without a node.
    // Makes one copy on a hidden node.
    static std::vector<std::string> Check(const std::string& key);

    // What World::LoadScene makes scenes from: the templates below Resources/Scenes/.
    static std::function<void()> FindScene(const std::string& name);

    ~Template();

private:
    friend class TemplateReader;
    struct Copy;

    Template(std::string key, std::unique_ptr<const TemplateElement> root);
    std::vector<const Component*> RootComponents() const;
    Node& Make(Node* parent, std::vector<std::string>* emptyFields) const;

    std::string _key;
    std::unique_ptr<const TemplateElement> _root;
};

}  // namespace quenrel
