/*
 * Turns template keys into trees that can be copied, and copies them into the world. Load asks the
 * cache first and lets a TemplateReader read what isn't there. Instantiate then works in three
 * steps: it makes the nodes with sleeping components, links their references and wakes the root,
 * so that components don't start with half of their fields. The cache is emptied when the resource
 * folder changes, when a template is checked and when a scene starts.
 */
#include "Engine/Scene/Template.h"

#include <map>

#include "Engine/Base/Log.h"
#include "Engine/Data/Resources.h"
#include "Engine/Scene/TemplateReader.h"

namespace quenrel {

namespace {

// What was read for the present scene. Never freed at the end of the process: values may hold what others free before.
struct Cache {
    Path folder;
    std::map<std::string, TemplateRef> templates;

    static Cache& Current() {
        static Cache& cache = *new Cache;
        if (cache.folder != Resources::Folder()) cache.Clear();
        return cache;
    }
    void Clear() {
        folder = Resources::Folder();
        templates.clear();
        TemplateReader::ForgetStyles();
    }
};

}  // namespace

// One instance on its way.
struct Template::Copy {
    std::vector<Node*> nodes;  // by the index of their elements
    std::vector<std::pair<Component*, const TemplateElement::Part*>> toLink;

    Node& Make(const TemplateElement& element, Node* parent) {
        Node& node = Node::Create(element.name, parent);
        // ReadNode numbers its elements on entry, parents before children, and this list grows in
        // the same order, so nodes[element.index] is the node made from that element. Another
        // order here would link fields to the wrong nodes.
        nodes.push_back(&node);
        for (const auto& change : element.changes) change(node);
        for (const TemplateElement::Part& part : element.parts) {
            Component& component = part.type->addAsleep(node);
            for (const detail::ComponentField* field : part.given)
                field->copy(field->In(*part.values), field->In(component));
            if (!part.links.empty()) toLink.emplace_back(&component, &part);
        }
        for (const auto& child : element.children) Make(*child, &node);
        return node;
    }

    // Runs after the whole tree is made, as a field may refer to a node that comes later. The
    // field is filled even when emptyFields is null; just the message is left out then.
    void Link(std::vector<std::string>* emptyFields) {
        for (const auto& [component, part] : toLink) {
            for (const TemplateElement::Link& link : part->links) {
                if (link.field->refer(*nodes[link.to->index], link.field->In(*component)) || !emptyFields) continue;
                emptyFields->push_back(part->place + " finds nothing of the right kind on " + link.to->name +
                                       " for its field " + link.field->name);
            }
        }
    }
};

Template::Template(std::string key, std::unique_ptr<const TemplateElement> root)
    : _key(std::move(key)), _root(std::move(root)) {}
Template::~Template() = default;

bool FromText(std::string_view key, TemplateRef& value) {
    value = Template::Load(std::string(key));
    return value != nullptr;
}

TemplateRef Template::Load(const std::string& key) {
    Cache& cache = Cache::Current();
    // A null entry counts as known too, so a missing or damaged file is read and logged once.
    if (const auto known = cache.templates.find(key); known != cache.templates.end()) return known->second;
    cache.templates[key] = nullptr;  // for a template whose rows are made from itself
    TemplateReader reader;
    std::unique_ptr<const TemplateElement> root = reader.Read(key);
    for (const std::string& mistake : reader.mistakes) LogWarning(mistake);
    const TemplateRef loaded(root ? new Template(key, std::move(root)) : nullptr);
    return cache.templates[key] = loaded;
}

Node& Template::Instantiate(Node* parent) const {
    Copy copy;
    Node& root = copy.Make(*_root, parent);
    copy.Link(nullptr);
    root.Wake();
    return root;
}

std::vector<const Component*> Template::RootComponents() const {
    std::vector<const Component*> components;
    for (const TemplateElement::Part& part : _root->parts) components.push_back(part.values.get());
    return components;
}

std::vector<std::string> Template::Check(const std::string& key) {
    // Starts afresh, so that styles and nested templates are read from their files again.
    Cache::Current().Clear();
    TemplateReader reader;
    const std::unique_ptr<const TemplateElement> root = reader.Read(key);
    std::vector<std::string> problems = std::move(reader.mistakes);
    problems.insert(problems.end(), reader.emptyFields.begin(), reader.emptyFields.end());
    if (!root) return problems;
    // Which components a node has is known for sure once it is made: on a hidden parent, where nothing wakes.
    Node& hidden = Node::Create("Check");
    hidden.SetActive(false);
    Copy copy;
    copy.Make(*root, &hidden);
    copy.Link(&problems);
    hidden.Destroy();
    return problems;
}

std::function<void()> Template::FindScene(const std::string& name) {
    const TemplateRef scene = Load("Scenes/" + name);
    if (!scene) return nullptr;
    // The closure holds its own reference, so clearing the cache doesn't free the template that is
    // about to be made.
    return [scene] {
        Cache::Current().Clear();  // what the last scene needed is let go with it
        scene->Instantiate();
    };
}

}  // namespace quenrel
