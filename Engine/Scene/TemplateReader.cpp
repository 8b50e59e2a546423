/*
 * Turns a template's XML into a tree of TemplateElements. For each node, ReadNode collects the
 * layers that describe it, from the weakest to the strongest, reads attributes and components from
 * them and goes down into the merged children. Once the tree stands, Connect looks up the nodes
 * and nested templates that fields want. XML handles are valid only as long as their documents,
 * which _files and gStyles hold. Mistakes are collected with file and line while reading goes on.
 */
#include "Engine/Scene/TemplateReader.h"

#include <algorithm>

#include "Engine/Data/Resources.h"

namespace quenrel {

namespace {

using ReadChange = std::function<ComponentTypes::NodeChange(std::string_view text)>;

// Nobody nests that deep; templates or styles that contain themselves do.
constexpr int kDeepest = 10;

// Shared by all readers until ForgetStyles. Null means that the file wasn't tried yet, not that
// there are no styles.
std::shared_ptr<const XmlFile> gStyles;

template <class T>
ReadChange Changes(void (Node::*set)(T)) {
    return [set](std::string_view text) -> ComponentTypes::NodeChange {
        T value{};
        if (!FromText(text, value)) return nullptr;
        return [set, value](Node& node) { (node.*set)(value); };
    };
}

ComponentTypes::NodeChange ReadRotation(std::string_view text) {
    float n[3] = {};
    const size_t count = NumbersFromText(text, n);
    if (count == 0) return nullptr;
    const Quat rotation = count == 1 ? Quat::AboutZ(n[0]) : Quat::FromEuler({n[0], n[1], n[2]});
    return [rotation](Node& node) { node.SetLocalRotation(rotation); };
}

ComponentTypes::NodeChange ReadScale(std::string_view text) {
    float n[3] = {1, 1, 1};
    const size_t count = NumbersFromText(text, n);
    if (count == 0) return nullptr;
    const Vec3 scale = count == 1 ? Vec3(n[0], n[0], n[0]) : Vec3(n[0], n[1], n[2]);
    return [scale](Node& node) { node.SetLocalScale(scale); };
}

// In the order in which they are applied.
std::vector<std::pair<std::string, ReadChange>>& NodeAttributes() {
    static std::vector<std::pair<std::string, ReadChange>> attributes = {
        {"active", Changes(&Node::SetActive)},
        {"position", Changes(&Node::SetLocalPosition)},
        {"rotation", ReadRotation},
        {"scale", ReadScale},
        {"renderLayer", Changes(&Node::SetRenderLayer)},
    };
    return attributes;
}

bool IsNodeAttribute(std::string_view name) {
    const auto& known = NodeAttributes();
    return std::any_of(known.begin(), known.end(), [&](const auto& attribute) { return attribute.first == name; });
}

std::map<std::string, detail::ComponentType, std::less<>>& Types() {
    // Map entries stay where they are when others are added, so the pointers that FindType gives
    // away remain valid; std::less<> lets it search by string_view without making a string.
    static std::map<std::string, detail::ComponentType, std::less<>> types;
    return types;
}

const detail::ComponentType* FindType(std::string_view name) {
    const auto found = Types().find(name);
    if (found == Types().end()) return nullptr;
    detail::ComponentType& type = found->second;
    // Fields are listed at the first use of a type and just once, as the exchange takes the
    // function away before it is called. Parts keep pointers into this list, so it must not grow
    // afterwards.
    if (type.listFields) std::exchange(type.listFields, nullptr)(type.fields);
    return &type;
}

// `_nextButton` looks for "NextButton".
std::string NodeNameOf(const detail::ComponentField& field) {
    std::string name = field.name;
    if (name[0] >= 'a' && name[0] <= 'z') name[0] = static_cast<char>(name[0] - 'a' + 'A');
    return name;
}

template <class T>
bool Contains(const std::vector<T>& list, const T& item) {
    return std::find(list.begin(), list.end(), item) != list.end();
}

// The nearest element for which `match` gives something: below this one, level by level, then the element itself, then
// the same from its parent.
template <class Match>
auto FindNearest(const TemplateElement* from, Match match) -> decltype(match(*from)) {
    // Say a field on Plain wants Box: first everything below Plain is tried, then Plain itself,
    // then everything below its parent, nearest level first. Climbing searches the part it came
    // from again, which costs time but can't change the result, as nothing matched there.
    for (; from; from = from->parent) {
        std::vector<const TemplateElement*> level = {from};
        while (!level.empty()) {
            std::vector<const TemplateElement*> next;
            for (const TemplateElement* element : level) {
                for (const auto& child : element->children) {
                    if (auto found = match(*child)) return found;
                    next.push_back(child.get());
                }
            }
            level = std::move(next);
        }
        if (auto found = match(*from)) return found;
    }
    return {};
}

}  // namespace

void detail::AddComponentType(std::string name, ComponentType type) {
    Types().emplace(std::move(name), std::move(type));
}

void ComponentTypes::AddNodeAttribute(std::string name, ReadChange read) {
    if (!IsNodeAttribute(name)) NodeAttributes().emplace_back(std::move(name), std::move(read));
}

std::string XmlFile::Place(ptrdiff_t offset) const {
    const auto end = text.begin() + std::clamp<ptrdiff_t>(offset, 0, std::ssize(text));
    return name + ":" + std::to_string(std::count(text.begin(), end, '\n') + 1);
}

void TemplateReader::Mistake(const Source& source, const std::string& text) {
    mistakes.push_back(source.file->Place(source.element.offset_debug()) + ": " + text);
}

void TemplateReader::ForgetStyles() { gStyles = nullptr; }

std::shared_ptr<const XmlFile> TemplateReader::Load(const std::string& key) {
    std::optional<std::string> text = Resources::ReadText(key, {".xml"});
    if (!text) return nullptr;
    const auto file = std::make_shared<XmlFile>();
    file->name = "Resources/" + key + ".xml";
    file->text = std::move(*text);
    // load_buffer parses a copy of its own, so file->text stays as it was and Place can count its
    // lines.
    const pugi::xml_parse_result result = file->document.load_buffer(file->text.data(), file->text.size());
    if (!result) {
        mistakes.push_back(file->Place(result.offset) + ": " + result.description());
        return nullptr;
    }
    // Sources hold bare handles into the document and a bare pointer to the file, so the reader
    // keeps each file it parsed for as long as it lives itself.
    _files.push_back(file);
    return file;
}

std::unique_ptr<const TemplateElement> TemplateReader::Read(const std::string& key) {
    const std::shared_ptr<const XmlFile> file = Load(key);
    if (!file) return nullptr;
    const Source root{file->document.document_element(), file.get()};
    if (root.element.name() == std::string_view("node")) return ReadTree({root});
    Mistake(root, "a template begins with <node>");
    return nullptr;
}

std::unique_ptr<const TemplateElement> TemplateReader::ReadTree(const Sources& sources) {
    // A nested template is read in the middle of its screen but numbered from 0, since it is
    // copied by itself. The screen's own count is put back afterwards, or its indices would no
    // longer fit the nodes of a copy.
    const size_t outerNodes = std::exchange(_nodes, 0);
    std::unique_ptr<TemplateElement> root = ReadNode(sources, nullptr);
    Connect(*root);
    _nodes = outerNodes;
    return root;
}

std::unique_ptr<TemplateElement> TemplateReader::ReadNode(const Sources& sources, const TemplateElement* parent) {
    auto element = std::make_unique<TemplateElement>();
    element->parent = parent;
    element->index = _nodes++;
    Sources layers;
    for (const Source& source : sources) AddLayers(source, layers);
    ReadNodeAttributes(layers, *element);

    // Children of one name in different layers are one child. Within a layer there may be several of a name.
    struct Child {
        std::string_view kind, name;
        size_t layer;
        Sources sources;
    };
    std::vector<Child> children;
    for (size_t layer = 0; layer < layers.size(); ++layer) {
        for (const pugi::xml_node child : layers[layer].element.children()) {
            if (child.type() != pugi::node_element) continue;
            // Children take over the depth of their layer, so a template that contains itself
            // through a child node reaches the limit too, not just one that names itself at its
            // root.
            const Source source{child, layers[layer].file, layers[layer].depth};
            const std::string_view kind = child.name(), name = child.attribute("name").value();
            if (kind != "node" && kind != "template") {
                ReadPart(source, *element);
                continue;
            }
            auto same = std::find_if(children.begin(), children.end(), [&](const Child& other) {
                // Comparing layers keeps two of a name in one layer apart. A match raises the
                // child's layer, so with two Dots in each of two layers the second Dot goes to the
                // second, not to the first again.
                return !name.empty() && other.name == name && other.kind == kind && other.layer < layer;
            });
            if (same == children.end()) same = children.insert(same, {kind, name, layer, {}});
            same->layer = layer;
            same->sources.push_back(source);
        }
    }
    // Children wait until all layers are sorted, for ReadNode needs all sources of a child at
    // once.
    for (const Child& child : children) {
        if (child.kind == "node") {
            element->children.push_back(ReadNode(child.sources, element.get()));
        } else {
            // ReadTree gives the nested root no parent, so its fields can't find nodes of the
            // screen around it.
            element->templates.push_back(TemplateRef(new Template(std::string(child.name), ReadTree(child.sources))));
        }
    }
    return element;
}

// Puts the weakest first: the other template with its own layers, then each style with its own,
// then the element itself. Take a node with style Red, made from a Slider whose root has style
// Strong, which builds on Base: the layers are Base, Strong, Slider, Red, node.
void TemplateReader::AddLayers(const Source& source, Sources& layers) {
    if (source.depth > kDeepest) {
        Mistake(source, "too many templates and styles within each other: does one contain itself?");
        return;
    }
    if (const pugi::xml_attribute key = source.element.attribute("template")) {
        if (const std::shared_ptr<const XmlFile> file = Load(key.value())) {
            AddLayers({file->document.document_element(), file.get(), source.depth + 1}, layers);
        } else {
            Mistake(source, "there is no template " + std::string(key.value()));
        }
    }
    std::string_view styles = source.element.attribute("style").value();
    while (!styles.empty()) {
        const std::string_view name = styles.substr(0, styles.find(' '));
        // Takes the space along with the word; the min is for the last word, which has none. "Base
        // Red" leaves "Red", then nothing. Two spaces in a row give an empty name, which is
        // skipped.
        styles.remove_prefix(std::min(styles.size(), name.size() + 1));
        if (name.empty()) continue;
        if (const pugi::xml_node style = FindStyle(name)) {
            AddLayers({style, gStyles.get(), source.depth + 1}, layers);
        } else {
            Mistake(source, "there is no style " + std::string(name));
        }
    }
    layers.push_back(source);
}

pugi::xml_node TemplateReader::FindStyle(std::string_view name) {
    if (!gStyles) gStyles = Load("UI/Styles");
    // An empty file takes the place of a missing or damaged one, so that it is looked for and
    // complained about once, not for each style.
    if (!gStyles) gStyles = std::make_shared<XmlFile>();
    return gStyles->document.document_element().find_child(
        [&](pugi::xml_node style) { return style.attribute("name").value() == name; });
}

void TemplateReader::ReadNodeAttributes(const Sources& layers, TemplateElement& element) {
    for (const Source& layer : layers) {
        for (const pugi::xml_attribute attribute : layer.element.attributes()) {
            const std::string_view name = attribute.name();
            if (name == "name") {
                // A style's name is what others call it by, not a name for the node.
                if (layer.element.name() != std::string_view("style")) element.name = attribute.value();
            } else if (name != "style" && name != "template" && !IsNodeAttribute(name)) {
                Mistake(layer, "a node has no attribute " + std::string(name));
            }
        }
    }
    for (const auto& [name, read] : NodeAttributes()) {
        // Searched from the back, so the strongest layer that has the attribute decides alone: if
        // its text makes no sense, weaker layers aren't asked.
        const auto said = std::find_if(layers.rbegin(), layers.rend(), [&](const Source& layer) {
            return !layer.element.attribute(name.c_str()).empty();
        });
        const std::string_view text = said != layers.rend() ? said->element.attribute(name.c_str()).value() : "";
        if (ComponentTypes::NodeChange change = read(text)) {
            element.changes.push_back(std::move(change));
        } else if (!text.empty()) {
            Mistake(*said, name + " can't be \"" + std::string(text) + "\"");
        }
    }
}

void TemplateReader::ReadPart(const Source& source, TemplateElement& element) {
    const std::string_view typeName = source.element.name();
    const detail::ComponentType* type = FindType(typeName);
    if (!type) {
        Mistake(source, "there is no component " + std::string(typeName));
        return;
    }
    // Types are compared exactly, so a Lamp and a BrightLamp on one node stay two components,
    // while the Lamp of a later layer goes over the earlier one.
    auto part = std::find_if(element.parts.begin(), element.parts.end(), [&](const auto& p) { return p.type == type; });
    if (part == element.parts.end()) part = element.parts.insert(part, {type, "", type->make(), {}, {}, {}});
    part->place = source.file->Place(source.element.offset_debug()) + ": " + std::string(typeName);

    for (const pugi::xml_attribute attribute : source.element.attributes()) {
        const std::string_view name = attribute.name();
        const auto field =
            std::find_if(type->fields.begin(), type->fields.end(), [&](const auto& f) { return f.name == name; });
        if (field == type->fields.end()) {
            Mistake(source, std::string(typeName) + " has no field " + std::string(name));
        } else if (field->refer) {
            // Just the name is noted, as the node may not have been read yet. A later layer's name
            // replaces an earlier one.
            part->wantedNodes[&*field] = attribute.value();
        } else if (field->read(attribute.value(), field->In(*part->values))) {
            if (!Contains(part->given, &*field)) part->given.push_back(&*field);
        } else {
            Mistake(source,
                    std::string(typeName) + ": " + std::string(name) + " can't be \"" + attribute.value() + "\"");
        }
    }
}

// Finds the nodes and nested templates that fields look for, once the whole tree is read.
void TemplateReader::Connect(TemplateElement& element) {
    // Fields without an attribute are searched for too, under the name made from their own. Links
    // point to elements, not to nodes, because each copy has other nodes; the element's index
    // leads to the right one.
    for (TemplateElement::Part& part : element.parts) {
        for (const detail::ComponentField& field : part.type->fields) {
            const auto wanted = part.wantedNodes.find(&field);
            const std::string name = wanted != part.wantedNodes.end() ? wanted->second : NodeNameOf(field);
            bool found = true;
            if (field.refer && !name.empty()) {  // an empty one: none on purpose
                const TemplateElement* node = FindNearest(
                    &element, [&](const TemplateElement& other) { return other.name == name ? &other : nullptr; });
                if (node) part.links.push_back({&field, node});
                found = node;
            } else if (field.isTemplate && !Contains(part.given, &field)) {
                const TemplateRef nested = FindNearest(&element, [&](const TemplateElement& other) {
                    for (const TemplateRef& candidate : other.templates) {
                        if (candidate->Key() == name) return candidate;
                    }
                    return TemplateRef();
                });
                field.copy(&nested, field.In(*part.values));
                part.given.push_back(&field);
                found = nested != nullptr;
            }
            if (!found) emptyFields.push_back(part.place + " finds no " + name + " for its field " + field.name);
        }
    }
    for (const auto& child : element.children) Connect(*child);
}

}  // namespace quenrel
