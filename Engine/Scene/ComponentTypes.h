// How a component type becomes known to templates:
//
//   ComponentTypes::Add<Image>("Image");
//
// Included only where types are added.
#pragma once

#include "Engine/Scene/Template.h"

namespace quenrel {

namespace detail {

// One of a component's FIELDS. It is either a value with a text form, or refers to another node.
struct ComponentField {
    std::string name;  // without its leading underscore
    ptrdiff_t offset;  // of the member, from the component
    bool (*read)(std::string_view text, void* member) = nullptr;
    void (*copy)(const void* from, void* member) = nullptr;
    bool (*refer)(Node& node, void* member) = nullptr;
    bool isTemplate = false;

    void* In(Component& component) const { return reinterpret_cast<char*>(&component) + offset; }
    const void* In(const Component& component) const { return reinterpret_cast<const char*>(&component) + offset; }
};

struct ComponentType {
    std::unique_ptr<Component> (*make)();  // on no node, to hold the values that a template gives
    Component& (*addAsleep)(Node& node);
    void (*listFields)(std::vector<ComponentField>& fields);
    std::vector<ComponentField> fields;
};
void AddComponentType(std::string name, ComponentType type);

template <class T>
bool Refer(Node& node, Ref<T>& member) {
    if constexpr (std::is_same_v<T, Node>) {
        member = node;
    } else {
        member = node.Get<T>();
    }
    return static_cast<bool>(member);
}
template <class T>
bool Refer(Node& node, std::vector<Ref<T>>& members) {
    for (Node* child : node.Children()) {
        if (Ref<T> member; Refer(*child, member)) members.push_back(member);
    }
    return !members.empty();
}

template <class Member>
ComponentField DescribeField(const char* name, ptrdiff_t offset) {
    ComponentField field{*name == '_' ? name + 1 : name, offset};
    if constexpr (requires(Node& node, Member& member) { Refer(node, member); }) {
        field.refer = [](Node& node, void* member) { return Refer(node, *static_cast<Member*>(member)); };
    } else {
        // A type that lacks FromText stops here: write one beside the type.
        field.read = [](std::string_view text, void* member) { return FromText(text, *static_cast<Member*>(member)); };
        field.copy = [](const void* from, void* to) { *static_cast<Member*>(to) = *static_cast<const Member*>(from); };
        field.isTemplate = std::is_same_v<Member, TemplateRef>;
    }
    return field;
}

}  // namespace detail

template <class T>
void ComponentTypes::Add(std::string name) {
    detail::ComponentType type{};
    type.make = []() -> std::unique_ptr<Component> { return std::make_unique<T>(); };
    type.addAsleep = [](Node& node) -> Component& { return node.AddAsleep<T>(); };
    type.listFields = [](std::vector<detail::ComponentField>& fields) {
        if constexpr (HasFields<T>) {
            T sample;
            const char* start = reinterpret_cast<char*>(static_cast<Component*>(&sample));
            ForEachField(sample, [&]<class Member>(const char* field, Member& member) {
                fields.push_back(detail::DescribeField<Member>(field, reinterpret_cast<char*>(&member) - start));
            });
        }
    };
    detail::AddComponentType(std::move(name), std::move(type));
}

}  // namespace quenrel
