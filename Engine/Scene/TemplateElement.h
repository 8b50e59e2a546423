// A node of a template, ready to be made: every text is read, every reference knows its node. Used by Template alone.
#pragma once

#include <map>

#include "Engine/Scene/ComponentTypes.h"

namespace quenrel {

struct TemplateElement {
    struct Link {
        const detail::ComponentField* field;
        const TemplateElement* to;
    };
    struct Part {  // a component
        const detail::ComponentType* type;
        std::string place;  // "Resources/UI/GameHUD.xml:12: Button"
        std::unique_ptr<Component> values;
        std::vector<const detail::ComponentField*> given;                  // the fields whose values count
        std::map<const detail::ComponentField*, std::string> wantedNodes;  // the names that attributes gave
        std::vector<Link> links;
    };

    std::string name;
    std::vector<ComponentTypes::NodeChange> changes;
    std::vector<Part> parts;
    std::vector<std::unique_ptr<TemplateElement>> children;
    std::vector<TemplateRef> templates;  // known by the names of their roots
    const TemplateElement* parent = nullptr;
    size_t index = 0;  // of its node in a copy
};

}  // namespace quenrel
